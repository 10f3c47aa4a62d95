import { decimal, roundMoney, sum, sumOf, toNumber } from '@common/decimal'
import type { BillLine } from '../bills/records'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
import { approvedReturns } from '../credits/records'
import { lineKind } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import { soldLineById } from '../sales-orders/records'
import { NOT_ANALYSED, statementLines, statements, type StoredStatement } from './records'

/**
 * What the delivered goods of a line cost, with their share of the purchase's adjustment and of what was
 * agreed on its approved return. Weights that were typed there take off only what was not sold.
 */
function costOf(context: Context, { salesLineId, statementWeight }: BillLine) {
  const { purchaseOrderId, purchaseLineId, actualWeight } = soldLineById(context, salesLineId)
  const bought = lineKind<OrderLine>().get(context, purchaseLineId)
  const price = sum([bought.unitPrice, bought.freight, bought.sundryCharges])
  const returned = approvedReturns
    .first(context, { purchaseOrderId })
    ?.lines.find(({ lineId }) => lineId === purchaseLineId)
  // It is given back with a return, and paid with a replenishment.
  const isPaid = toNumber(returned?.weight) > toNumber(bought.preWeight)
  const agreed = toNumber(returned?.adjustment) * (isPaid ? 1 : -1)
  // An order that was set to be sold by hand does not know its delivered weight.
  const arrived = bought.actualWeight || bought.preWeight || actualWeight
  const shareOf = (figure: number) => decimal(figure).times(actualWeight).div(arrived)
  const kept = shareOf(returned?.weight ?? arrived).toNumber()
  const weight = Math.min(actualWeight, Math.max(statementWeight, kept))
  return roundMoney(shareOf(sum([bought.sdjustPrice, agreed])).plus(decimal(weight).times(price)))
}

const purchasePriceOf = (context: Context, statement: StoredStatement) =>
  sumOf(statementLines.of(context, statement), (line) => costOf(context, line))

/** Traces the statement's lines back to what they were sold for, and bought for. */
export function analyse(call: Call) {
  const statement = statements.own(call, call.path.id)
  insist([[statement.sysUserId === call.user.id, '仅经办人可执行此操作']])
  const sold = statementLines
    .of(call, statement)
    .map((line) => soldLineById(call, line.salesLineId))
  const totalPurchasePrice = purchasePriceOf(call, statement)
  statements.update(call, statement, {
    totalPurchasePrice,
    totalSalesPrice: sumOf(sold, (line) => line.statementTotalPrice),
    totalProfitPrice: sum([statement.totalPrice, -totalPurchasePrice]),
  })
}

/**
 * The statement as it is read. Where its goods cost something else by now, it shows as not analysed.
 * That is judged here and not when purchases are stored, because a cost that changes while a delivery
 * is under way is often the same again afterwards.
 */
export function withCurrentAnalysis(context: Context, statement: StoredStatement) {
  const { totalPurchasePrice } = statement
  const isCurrent =
    !totalPurchasePrice || totalPurchasePrice === purchasePriceOf(context, statement)
  return isCurrent ? statement : { ...statement, ...NOT_ANALYSED }
}
