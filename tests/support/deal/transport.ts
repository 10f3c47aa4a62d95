import { expect } from '@playwright/test'
import { TRUCKS, type DemoTruck } from '@server/service/fleet/seed'
import type { Phone } from '../phone'
import { chooseAction, fillIn } from '../steps'
import { openDelivery } from './order'

// The steps of a deal from an order that waits for its delivery to trucks that wait for loading.

export const REQUIREMENT_LIST = '/pages/express/orderneeds/orderneeds'
export const REQUIREMENT_PAGE = '/pages/express/orderneeds-detail/orderneeds-detail'

export const cardOf = (phone: Phone, text: string) =>
  phone.screen.locator('.card', { hasText: text }).first()

/** Fills in what the order does not bring: the delivery note and the loading side. */
export async function fillDelivery(phone: Phone) {
  await phone.tap('请选择送货单位')
  await phone.screen.locator('.sheet-row').first().tap()
  await phone.type('报价截至时间', '2027-03-01', phone.screen)
  await phone.chooseRegion('装货地址', '河北省', '唐山市', '丰南区')
  const loading = cardOf(phone, '装货地址')
  const fields = {
    详细地址: '钢城路1号成品库',
    装货时间: '2027-03-02',
    经办人: '刘库管',
    手机号: '13500000009',
  }
  await fillIn(phone, fields, loading)
}

/** From the order's page to the list of requirements, where the new ones stand first. */
export async function publishDelivery(phone: Phone) {
  await openDelivery(phone)
  await fillDelivery(phone)
  await phone.tap('保存提交', phone.screen)
  await phone.isTold('发布成功')
  await phone.isAt(REQUIREMENT_LIST)
}

/** From the list of requirements; 0 is the newest. */
export async function openRequirement(phone: Phone, position = 0) {
  await phone.screen.locator('.list-card').nth(position).tap()
  await phone.isAt(REQUIREMENT_PAGE)
}

/** On a requirement's page: one more truck, with its first driver. */
export async function dispatchTruck(phone: Phone, truck: DemoTruck = TRUCKS.usual) {
  await chooseAction(phone, '操作', '指派')
  const sheet = phone.screen.locator('.bottom-sheet')
  for (const name of [truck.carrier, truck.truckNum, truck.drivers[0]]) await phone.tap(name, sheet)
  await phone.isTold('派单成功')
  await expect(sheet).toBeHidden()
}

/** On a requirement's page: no more trucks will follow. */
export async function finishDispatching(phone: Phone) {
  await chooseAction(phone, '操作', '完成派单')
  await phone.tap('确定', phone.page.locator('.van-dialog'))
  await phone.isTold('确认成功')
  await expect(phone.screen.getByRole('button', { name: '操作' })).toBeHidden()
}
