import { salesLineName } from '@common/sales-line'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { weightOnOffer } from '../waybills/lines'
import { waybills, type WaybillRecord } from '../waybills/records'
import { customersOf } from './drafts'
import { offersOf, saleObstacle } from './offer'
import { soldLinesOf } from './records'

// The form of a sale takes a while to fill in, and colleagues work on its purchase orders meanwhile.

/** What has been priced, as the form shows it. */
interface PricedForm {
  buyerId: number | null
  /** The tonnes of each waybill line with a price. */
  weights: Map<number | null, number>
}

const listed = (names: unknown[]) => [...new Set(names)].join('、')

function hasCustomer(call: Call, order: PurchaseOrderRecord, buyerId: number | null) {
  const buyer = buyerId === null ? undefined : partnerOf(call, buyerId, ROLE.customer)
  return customersOf(call, [order]).every(({ customer, taxNumber }) =>
    buyer ? taxNumber === buyer.qualificationNum : !customer,
  )
}

/** What keeps an order's goods on these trucks from being sold as the form shows them, and the way on. */
function changeOf(
  call: Call,
  order: PurchaseOrderRecord,
  trucks: WaybillRecord[],
  { buyerId, weights }: PricedForm,
) {
  const clear = (these: WaybillRecord[]) => `请清空运单${listed(these.map(({ id }) => id))}的网价`
  const obstacle = saleObstacle(call, order)
  if (obstacle) return `${obstacle}，${clear(trucks)}`
  const sold = soldLinesOf(call, order.id).filter((line) => weights.has(line.waybillLineId))
  if (sold.length) return `的${listed(sold.map(salesLineName))}已被销售，请清空其网价`

  const offered = new Map(offersOf(call, order).map(({ line }) => [line.id, weightOnOffer(line)]))
  const reweighed = trucks.filter(({ itemList }) =>
    itemList.some(({ id }) => weights.has(id) && weights.get(id) !== offered.get(id)),
  )
  if (reweighed.length) return `的重量已有变动，${clear(reweighed)}，或返回后重新发起`
  if (!hasCustomer(call, order, buyerId))
    return `的客户已有变动，${clear(trucks)}，或返回后重新发起`
}

/**
 * Those of the purchase orders `ids` whose goods are priced. They alone are judged, so whatever has become
 * of another one, the rest can be sold without it.
 */
export function pricedOrders(call: Call, ids: unknown[], form: PricedForm) {
  const priced = [...new Set(ids)]
    .map((id) => purchaseOrders.own(call, id))
    .map((order) => ({
      order,
      trucks: waybills
        .all(call, { purchaseOrderId: order.id })
        .filter(({ itemList }) => itemList.some(({ id }) => form.weights.has(id))),
    }))
    .filter(({ trucks }) => trucks.length)
  const changes = priced.flatMap(({ order, trucks }) => {
    const change = changeOf(call, order, trucks, form)
    return change ? `采购单${order.id}${change}` : []
  })
  if (changes.length) refuse(changes.join('；'))
  return priced.map(({ order }) => order.id)
}
