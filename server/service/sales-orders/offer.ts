import { toNumber } from '@common/decimal'
import { PURCHASE_ORDER, PURCHASE_ORDER_DELIVERED } from '@common/purchase-order'
import { awaitsDispatchOnly, FINISH_DISPATCH } from '@common/requirement'
import { salesLineName } from '@common/sales-line'
import { WAYBILL_UNLOADED, type WaybillAccitem } from '@common/waybill'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { purchaseOrderFlow, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { weightOnOffer } from '../waybills/lines'
import { waybills, type WaybillRecord } from '../waybills/records'
import { soldLinesOf, type SalesOrderRecord } from './records'

// What purchase orders have to sell, and how a sale binds them and their waybills.

export interface Offer {
  waybill: WaybillRecord
  line: WaybillAccitem
}

const NOT_FOR_SALE: Record<number, string> = {
  [PURCHASE_ORDER.sold]: '已售完',
  [PURCHASE_ORDER.returned]: '已退款退货',
}

/** Why nothing of an order can be sold just now; undefined where it can. */
export function saleObstacle(context: Context, order: PurchaseOrderRecord) {
  if (purchaseOrderFlow.allows(order, 'sell')) return undefined
  const trips = waybills.all(context, { purchaseOrderId: order.id })
  const wayOn = awaitsDispatchOnly(order, trips) ? `（${FINISH_DISPATCH}）` : ''
  return NOT_FOR_SALE[order.status] ?? `正在修改或发货${wayOn}`
}

/** The lines of a purchase order's waybills that are unloaded, have a weight and are not sold. */
export function offersOf(context: Context, { id }: { id: number }): Offer[] {
  const sold = new Set(soldLinesOf(context, id).map((line) => line.waybillLineId))
  return waybills
    .all(context, { purchaseOrderId: id, status: WAYBILL_UNLOADED })
    .flatMap((waybill) => waybill.itemList.map((line) => ({ waybill, line })))
    .filter(({ line }) => weightOnOffer(line) > 0 && !sold.has(line.id))
}

/** A delivered purchase order's state tells how much of it is sold, unless its sale was closed by hand. */
function keepSaleState(context: Context, id: number) {
  const { status, isSaleClosed } = purchaseOrders.get(context, id)
  if (isSaleClosed || !PURCHASE_ORDER_DELIVERED.includes(status)) return
  const hasSold = soldLinesOf(context, id).length > 0
  const hasLeft = offersOf(context, { id }).length > 0
  // An order without delivered goods was set to its state by hand, and stays in it.
  if (!hasSold && !hasLeft) return
  purchaseOrderFlow.advance(context, { id }, hasSold ? (hasLeft ? 'partlySold' : 'sold') : 'unsold')
}

export function followSalesOrder(context: Context, order: SalesOrderRecord) {
  for (const id of order.purchaseOrderIds) keepSaleState(context, id)
}

export function followPurchaseOrder(context: Context, order: PurchaseOrderRecord) {
  if (order.status === PURCHASE_ORDER.returned) {
    const [line] = soldLinesOf(context, order.id)
    if (line) refuse(`该采购单的产品已在销售单${line.bissinessId}中销售，不能退款退货`)
  }
  keepSaleState(context, order.id)
}

export function followWaybill(context: Context, waybill: WaybillRecord) {
  for (const sold of soldLinesOf(context, waybill.purchaseOrderId)) {
    if (sold.waybillId !== waybill.id) continue
    const line = waybill.itemList.find(({ id }) => id === sold.waybillLineId)
    const isKept =
      WAYBILL_UNLOADED.includes(waybill.status) &&
      toNumber(line?.dischargeWeight) === sold.actualWeight
    if (!isKept)
      refuse(
        `${salesLineName(sold)}已在销售单${sold.bissinessId}中销售，不能修改卸车重量或撤销卸货`,
      )
  }
  keepSaleState(context, waybill.purchaseOrderId)
}
