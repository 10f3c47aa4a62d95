import { expect } from '@playwright/test'
import { TRUCKS } from '@server/service/fleet/seed'
import type { Phone } from '../phone'
import { openFromWorkbench } from '../steps'
import { dispatchTruck, finishDispatching, openRequirement, publishDelivery } from './transport'

// The steps of a deal from trucks that wait for loading to an order that waits to be sold.

export const WAYBILL_LIST = '/pages/express/express-list/express-list'
export const WAYBILL_PAGE = '/pages/express/express-detail/express-detail'

/** From the waybill list: the first card with this plate or state. */
export async function openWaybill(phone: Phone, text: string) {
  await phone.card(text).first().tap()
  await phone.isAt(WAYBILL_PAGE)
}

/** Types into the goods lines, in their order. */
export async function typeWeights(phone: Phone, verb: '装车' | '卸车', weights: string[]) {
  const fields = phone.screen.getByPlaceholder(`请输入${verb}重量`)
  for (const [at, tonnes] of weights.entries()) await fields.nth(at).fill(tonnes)
}

async function confirmStep(phone: Phone, verb: '装车' | '卸车', weights: string[]) {
  await phone.tap(`上传${verb}凭证`)
  await phone.sees(`确认${verb}`)
  await typeWeights(phone, verb, weights)
  await phone.attach()
  await phone.tap(`确认${verb}`, phone.screen)
  await phone.isAt(WAYBILL_PAGE)
  await expect(phone.screen.getByRole('button', { name: `上传${verb}凭证` })).toBeHidden()
}

/** From a waybill's page and back to it, with a weight for each goods line and a proof. */
export const loadTruck = (phone: Phone, weights: string[]) => confirmStep(phone, '装车', weights)

/** Likewise; lines without a weight here are unloaded as they were loaded. */
export const unloadTruck = (phone: Phone, weights: string[] = []) =>
  confirmStep(phone, '卸车', weights)

/** From the order's page: all its goods travel on one truck. The weights are those of its lines. */
export async function deliver(
  phone: Phone,
  loaded: string[],
  unloaded: string[],
  truck = TRUCKS.usual,
) {
  await publishDelivery(phone)
  await openRequirement(phone)
  await dispatchTruck(phone, truck)
  await finishDispatching(phone)
  await openFromWorkbench(phone, '运单列表')
  await openWaybill(phone, truck.truckNum)
  await loadTruck(phone, loaded)
  await unloadTruck(phone, unloaded)
}
