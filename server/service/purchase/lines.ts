/*
 * Defines the lines of a purchase order, adds them up to the totals that the order stores, and
 * guards their removal. Sums are kept both as ordered and as delivered, the latter on the same
 * terms but with the weight that arrived.
 */
import { APPROVAL } from '@common/approval'
import { decimal } from '@common/decimal'
import { documentTotals, goodsName, withFigures } from '@common/goods-line'
import { field } from '../core/fields'
import { refuse } from '../core/reply'
import { chargedLine, type LineOf } from '../goods-lines/fields'
import { defineLines } from '../goods-lines/lines'
import { dropAgreement } from './agreement'
import { purchaseOrderFlow, purchaseOrders, type OrderTotals } from './records'

export const orderLine = chargedLine.extend({ projectId: field.id })

export type OrderLine = LineOf<typeof orderLine> & {
  publishedWeight?: number
  actualWeight?: number
  actualTotalPrice?: number
}

/** A discount takes no more than what arrived is worth: nothing owed is ever negative. */
const asDelivered = (line: OrderLine) => ({
  ...line,
  preWeight: line.actualWeight,
  sdjustPrice: Math.max(
    line.sdjustPrice ?? 0,
    -decimal(line.actualWeight).times(line.unitPrice).toNumber(),
  ),
})

/** The line with what was delivered of it, valued on its own terms. */
export const withActuals = (line: OrderLine, actualWeight: number): OrderLine => ({
  ...line,
  actualWeight,
  actualTotalPrice: withFigures(asDelivered({ ...line, actualWeight })).totalPrice,
})

export function orderTotals(lines: OrderLine[]): OrderTotals {
  const ordered = documentTotals(lines)
  // With a price of 100, a discount of 300 and 2 arrived, the goods are worth 200, so
  // `asDelivered` cuts the discount to 200.
  const delivered = documentTotals(lines.map(asDelivered))
  // `goodsValue` follows the order until some weight has arrived, then only what was delivered:
  // with 18 of 50 there, it is the sum for the 18.
  return {
    totalWeight: ordered.totalWeight,
    totalPrice: ordered.totalMoney,
    carrierPrice: ordered.carrierPrice,
    sunderyPrice: ordered.sunderyPrice,
    actualWeight: delivered.totalWeight,
    actualTotalPrice: delivered.totalMoney,
    carrierActualPrice: delivered.carrierPrice,
    sunderyActualPrice: delivered.sunderyPrice,
    goodsValue: (delivered.totalWeight ? delivered : ordered).totalMoney,
  }
}

/**
 * An actual weight of 0 does not prevent removal, but a published weight of 0 does, since that is
 * compared with undefined.
 */
export function checkRemovable(line: OrderLine) {
  if (line.actualWeight) refuse(`${goodsName(line)}已有到货，不能删除`)
  // What arrives of it will need its prices.
  if (line.publishedWeight !== undefined) refuse(`${goodsName(line)}已发布运输需求，不能删除`)
}

export const orderLines = defineLines(purchaseOrders, {
  type: APPROVAL.purchaseOrder,
  totals: orderTotals,
  checkEditable(call, order, line: OrderLine) {
    purchaseOrderFlow.check(call, order, 'edit')
    checkRemovable(line)
  },
  // A line removed this way does not pass through `editPurchaseOrder`, so the agreement to the
  // former terms has to be dropped here.
  onRemoved(call, { bissinessId }) {
    dropAgreement(call, purchaseOrders.get(call, bissinessId))
  },
})
