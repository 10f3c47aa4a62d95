/*
 * Builds orders and delivery forms for the demo data and the tests, and posts them to the
 * service's own routes, so the checks of those routes run here too. The usual path goes from an
 * order through demoPublish, which yields requirement ids, to demoDispatch with one of those ids,
 * and then to demoFinish. The sequence matters, because a finished requirement refuses further
 * trucks.
 */
import { today } from '@common/days'
import { PURCHASE_ORDER, type PurchaseOrder } from '@common/purchase-order'
import type { Delivery } from '@common/requirement'
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { driversOf } from '../fleet/records'
import { TRUCKS, type DemoTruck } from '../fleet/seed'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { DEMO_ADDRESS, demoOrder, demoOrderLine } from '../purchase/demo'
import { prepareOrder } from '../purchase/drafts'
import { ORDER_PATH } from '../purchase/records'
import { REQUIREMENT_PATH } from './records'

// The steps of a delivery for seeds and tests, through the service's own operations.

/** An order whose first and last line go to 东区, and the other one to 西区. */
export function orderForTwoSites(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  // These ids tie the goods to the addresses: a line goes to the receiving address with the same
  // projectId.
  const projects = [
    { id: 1, projectName: '东区' },
    { id: 2, projectName: '西区' },
  ]
  // The two weights for 东区 do not add up exactly as floats: 0.7 + 0.1 gives 0.7999999999999999,
  // where its requirement has to show 0.8.
  const itemList = [
    demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 0.7, 3680, { projectId: 1 }),
    demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 20, 3680, { projectId: 2 }),
    demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 0.1, 3895, { projectId: 1 }),
  ]
  const sellerId = demoPartner(trader, PARTNERS.settledSupplier).id
  return demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, {
    uuid: prepareOrder(trader.call, { sellerId, projects, itemList }),
    itemList,
    receiveAddressList: projects.map(({ id, projectName }) => ({
      ...DEMO_ADDRESS,
      projectId: id,
      receiveAddress: `${projectName}工地`,
    })),
  })
}

/** What the publishing page would send for the whole order. */
export function deliveryForm(order: PurchaseOrder): Delivery {
  // The order needs at least one entry in deliveryList, a supplier and a contact of that supplier;
  // without them this throws before anything is sent.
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
  // The merge is shallow, so a steelItemList in the changes replaces the whole list of the order.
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
  // A truck without drivers leaves driverId undefined, and the request is sent all the same, so
  // that the service gives the refusal.
  const driverId = driversOf(actor.call, carrierTenantId, truckNum)[0]?.id
  const body = { requireId, carrierTenantId, truckNum, driverId }
  return (await actor.post<{ id: number }>(`${REQUIREMENT_PATH}/dispatchCarrierAndTruck`, body)).id
}

export const demoFinish = (actor: Actor, requireId: number) =>
  actor.post(`${REQUIREMENT_PATH}/finishDispatch/${requireId}`)
