import { decimal, roundMoney, sum, sumOf } from '@common/decimal'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
import { lineKind } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import { soldLineById, type SoldLine } from '../sales-orders/records'
import { statementLines, statements } from './records'

/** What the delivered goods of a sold line cost, with their share of the purchase's adjustment. */
function costOf(context: Context, { purchaseLineId, actualWeight }: SoldLine) {
  const bought = lineKind<OrderLine>().get(context, purchaseLineId)
  const price = sum([bought.unitPrice, bought.freight, bought.sundryCharges])
  // An order that was set to be sold by hand does not know its delivered weight.
  const adjustment = decimal(bought.sdjustPrice)
    .times(actualWeight)
    .div(bought.actualWeight || bought.preWeight || actualWeight)
  return roundMoney(adjustment.plus(decimal(actualWeight).times(price)))
}

/** Traces the statement's lines back to what they were sold for, and bought for. */
export function analyse(call: Call) {
  const statement = statements.own(call, call.path.id)
  insist([[statement.sysUserId === call.user.id, '仅经办人可执行此操作']])
  const sold = statementLines.of(call, statement).map((it) => soldLineById(call, it.salesLineId))
  const totalPurchasePrice = sumOf(sold, (line) => costOf(call, line))
  statements.update(call, statement, {
    totalPurchasePrice,
    totalSalesPrice: sumOf(sold, (line) => line.statementTotalPrice),
    totalProfitPrice: sum([statement.totalPrice, -totalPurchasePrice]),
  })
}
