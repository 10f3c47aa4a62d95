import { ORDER_PAYMENT } from '@common/purchase-order'
import type { Context } from '../core/call'
import { orderLines } from '../purchase/lines'
import { purchaseOrderFlow, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { netPaidOf } from './balance'
import { creditOf } from './records'

// Both moves read the order anew: what follows its credits may have stored it meanwhile.

/** The order asks for a prepayment, and its supplier holds that, or else all that it is owed. */
export function isPrepaid(context: Context, order: PurchaseOrderRecord) {
  const credit = order.paymentStatus === ORDER_PAYMENT.prepaid && creditOf(context, order, 'seller')
  return !!credit && netPaidOf(credit) >= Math.min(order.paymentPrice, credit.actualPrice)
}

export function releaseIfPrepaid(context: Context, { id }: PurchaseOrderRecord) {
  const order = purchaseOrders.get(context, id)
  if (purchaseOrderFlow.allows(order, 'prepaid') && isPrepaid(context, order)) {
    purchaseOrderFlow.advance(context, order, 'prepaid')
  }
}

/** An order that has lost its prepayment waits for it again, unless its goods are on their way. */
export function awaitPrepayment(context: Context, { id }: PurchaseOrderRecord) {
  const order = purchaseOrders.get(context, id)
  const isOnItsWay = orderLines.of(context, order).some((line) => line.publishedWeight)
  if (isOnItsWay || isPrepaid(context, order)) return
  purchaseOrderFlow.advance(context, order, 'losePrepayment')
}
