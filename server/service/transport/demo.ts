import { today } from '@common/days'
import type { PurchaseOrder } from '@common/purchase-order'
import type { Delivery } from '@common/requirement'
import type { Actor } from '../core/demo'
import { driversOf } from '../fleet/records'
import { TRUCKS, type DemoTruck } from '../fleet/seed'
import { demoPartner } from '../partners/demo'
import { ORDER_PATH } from '../purchase/records'
import { REQUIREMENT_PATH } from './records'

// The steps of a delivery for seeds and tests, through the service's own operations.

/** What the publishing page would send for the whole order. */
export function deliveryForm(order: PurchaseOrder): Delivery {
  const { name, contacts, tel } = order.deliveryList[0]
  const { province, city, district, address, contactsList } = order.supplier!

  return {
    externalCode: order.id,
    pushCompany: name,
    pushName: contacts,
    pushMobile: tel,
    publishEndTime: today(),
    deliverProvince: province,
    deliverCity: city,
    deliverDistrict: district,
    deliverAddress: address,
    deliverTime: today(),
    deliverName: contactsList[0].name,
    deliverMobile: contactsList[0].tel,
    steelItemList: order.itemList,
    receiveAddressList: order.receiveAddressList,
    remark: '',
  }
}

/** Answers the ids of the requirements. */
export async function demoPublish(actor: Actor, order: PurchaseOrder, changes?: Partial<Delivery>) {
  const form = { ...deliveryForm(order), ...changes }
  return (await actor.post<{ ids: number[] }>(`${ORDER_PATH}/deliver`, form)).ids
}

/** Answers the id of the waybill. */
export async function demoDispatch(
  actor: Actor,
  requireId: number,
  { carrier, truckNum }: DemoTruck = TRUCKS.usual,
) {
  const carrierTenantId = demoPartner(actor, carrier).id
  const driverId = driversOf(actor.call, carrierTenantId, truckNum)[0]?.id
  const body = { requireId, carrierTenantId, truckNum, driverId }
  return (await actor.post<{ id: number }>(`${REQUIREMENT_PATH}/dispatchCarrierAndTruck`, body)).id
}

export const demoFinish = (actor: Actor, requireId: number) =>
  actor.post(`${REQUIREMENT_PATH}/finishDispatch/${requireId}`)
