import { toNumber } from '@common/decimal'
import { PURCHASE_ORDER, PURCHASE_ORDER_DELIVERED } from '@common/purchase-order'
import { isBilled, salesLineName } from '@common/sales-line'
import { SALES_ORDER } from '@common/sales-order'
import {
  FINISH_DISPATCH,
  isDispatchLeftOpen,
  WAYBILL_UNLOADED,
  type WaybillAccitem,
} from '@common/waybill'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { lineKind, type StoredLine } from '../goods-lines/lines'
import { orderLines, type OrderLine } from '../purchase/lines'
import { purchaseOrderFlow, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { weightOnOffer } from '../waybills/lines'
import { waybills, type WaybillRecord } from '../waybills/records'
import {
  billedName,
  salesOrders,
  soldLinesOf,
  type SalesOrderRecord,
  type SoldLine,
} from './records'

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
  const awaitsDispatchOnly =
    order.status === PURCHASE_ORDER.awaitsDelivery && isDispatchLeftOpen(order, trips)
  const wayOn = awaitsDispatchOnly ? `（${FINISH_DISPATCH}）` : ''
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

/** What was signed for before its steel mill was corrected is sold under the right one all the same. */
export function offersToSell(context: Context, order: { id: number }): Offer[] {
  const ordered = orderLines.of(context, order)
  return offersOf(context, order).map(({ waybill, line }) => {
    const { goodsSteelmill } = ordered.find(({ id }) => id === line.externalCode) ?? line
    return { waybill, line: { ...line, goodsSteelmill } }
  })
}

/** What is sold follows a corrected steel mill until it is billed, or no bill could name the right one. */
export function keepOrigin(
  context: Context,
  { id, bissinessId, goodsSteelmill }: StoredLine<OrderLine>,
  before?: OrderLine,
) {
  if (!before || before.goodsSteelmill === goodsSteelmill) return
  const soldLines = lineKind<SoldLine>()
  for (const sold of soldLines.all(context, { purchaseOrderId: bissinessId, purchaseLineId: id })) {
    if (!isBilled(sold)) soldLines.update(context, sold, { goodsSteelmill })
  }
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

/** What must come before a line can be deleted from its sales order, unless that is open to edits. */
const WAY_TO_DELETE: Record<number, string> = {
  [SALES_ORDER.inApproval]: '由经办人撤回审批，再',
  [SALES_ORDER.approved]: '提交修改审核，通过后',
  [SALES_ORDER.inModificationApproval]: '等待修改审批通过，再',
}

/**
 * Refuses what sold goods forbid. Those that are billed too are the hardest to free, so they go first. All
 * that one record holds are counted, so that it need not be reopened for each of them.
 */
function refuseSold(context: Context, sold: StoredLine<SoldLine>[], deed: string) {
  const billed = sold.filter(isBilled)
  const [held, holder] = billed.length
    ? ([billed, 'billId'] as const)
    : ([sold, 'bissinessId'] as const)
  const [line] = held
  if (!line) return
  const count = held.filter((other) => other[holder] === line[holder]).length
  const name = salesLineName(line) + (count > 1 ? `等${count}个产品` : '')
  if (isBilled(line)) {
    const way = '须先从该对账单或其结算单中删除（开票完成后不能删除）'
    refuse(`${billedName(line, name)}，${way}，才能${deed}`)
  }
  const { id, status } = salesOrders.get(context, line.bissinessId)
  const way = `${WAY_TO_DELETE[status] ?? ''}删除上述产品`
  refuse(`${name}已在销售单${id}中销售，不能${deed}，请先在该单中${way}`)
}

export function followPurchaseOrder(context: Context, order: PurchaseOrderRecord) {
  if (order.status === PURCHASE_ORDER.returned) {
    refuseSold(context, soldLinesOf(context, order.id), '退款退货')
  }
  keepSaleState(context, order.id)
}

/** What is sold keeps the weight that its truck has unloaded. */
export function checkSoldWeights(context: Context, purchaseOrderId: number) {
  const unloaded = waybills
    .all(context, { purchaseOrderId, status: WAYBILL_UNLOADED })
    .flatMap(({ itemList }) => itemList)
  const isKept = (sold: SoldLine) =>
    unloaded.some(
      ({ id, dischargeWeight }) =>
        id === sold.waybillLineId && toNumber(dischargeWeight) === sold.actualWeight,
    )
  const changed = soldLinesOf(context, purchaseOrderId).filter((sold) => !isKept(sold))
  refuseSold(context, changed, '修改卸车重量或撤销卸货')
}

export function followWaybill(context: Context, { purchaseOrderId }: WaybillRecord) {
  checkSoldWeights(context, purchaseOrderId)
  keepSaleState(context, purchaseOrderId)
}
