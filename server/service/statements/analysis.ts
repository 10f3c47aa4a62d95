import { decimal, roundMoney, sum, sumOf, toNumber } from '@common/decimal'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
import { approvedReturns } from '../credits/records'
import { lineKind } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import { soldLineById, type SoldLine } from '../sales-orders/records'
import { NOT_ANALYSED, statementLines, statements, type StoredStatement } from './records'

/**
 * What the delivered goods of a sold line cost: their share of what is owed for the purchase's line, where
 * an approved return counts as in its credits.
 */
function costOf(context: Context, { purchaseOrderId, purchaseLineId, actualWeight }: SoldLine) {
  const bought = lineKind<OrderLine>().get(context, purchaseLineId)
  // An order that was set to be sold by hand does not know its delivered weight.
  const arrived = bought.actualWeight || bought.preWeight || actualWeight
  const returned = approvedReturns
    .first(context, { purchaseOrderId })
    ?.lines.find(({ lineId }) => lineId === purchaseLineId)
  const weight = returned?.weight ?? arrived
  // It is given back with a return, and paid with a replenishment.
  const agreed = toNumber(returned?.adjustment) * (weight > toNumber(bought.preWeight) ? 1 : -1)
  const price = sum([bought.unitPrice, bought.freight, bought.sundryCharges])
  const owed = decimal(weight)
    .times(price)
    .plus(sum([bought.sdjustPrice, agreed]))
  return roundMoney(owed.times(actualWeight).div(arrived))
}

/** The statement's lines as they were sold. */
const linesAsSold = (context: Context, statement: StoredStatement) =>
  statementLines.of(context, statement).map((line) => soldLineById(context, line.salesLineId))

const purchasePriceOf = (context: Context, sold: SoldLine[]) =>
  sumOf(sold, (line) => costOf(context, line))

/** Traces the statement's lines back to what they were sold for, and bought for. */
export function analyse(call: Call) {
  const statement = statements.own(call, call.path.id)
  insist([[statement.sysUserId === call.user.id, '仅经办人可执行此操作']])
  const sold = linesAsSold(call, statement)
  const totalPurchasePrice = purchasePriceOf(call, sold)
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
    !totalPurchasePrice ||
    totalPurchasePrice === purchasePriceOf(context, linesAsSold(context, statement))
  return isCurrent ? statement : { ...statement, ...NOT_ANALYSED }
}
