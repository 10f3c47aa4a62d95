import { CREDIT_TYPE, lineDifference, lineValue } from '@common/credit'
import { sum, sumOf, toNumber } from '@common/decimal'
import type { Payee } from '@common/purchase-order'
import { WAYBILL_UNLOADED } from '@common/waybill'
import type { Context } from '../core/call'
import { orderLines } from '../purchase/lines'
import type { PurchaseOrderRecord } from '../purchase/records'
import { waybills } from '../waybills/records'
import { approvedReturns, type AgreedLine, type ReturnedLine, type StoredCredit } from './records'

/** The field of an order line that holds what a payee gets for a tonne. */
const RATE = { seller: 'unitPrice', carrier: 'freight', sundery: 'sundryCharges' } as const

/** The lines of the order as it is now, for which the payee charges anything. */
export const agreedLinesOf = (
  context: Context,
  order: PurchaseOrderRecord,
  payee: Payee,
): AgreedLine[] =>
  orderLines
    .of(context, order)
    .map((line) => ({
      lineId: line.id,
      preWeight: toNumber(line.preWeight),
      unitPrice: toNumber(line[RATE[payee]]),
      sdjustPrice: payee === 'seller' ? toNumber(line.sdjustPrice) : 0,
    }))
    .filter((line) => line.unitPrice > 0)

/** What has arrived; undefined while more may come, and so the ordered weights count. */
function arrivedLines(
  context: Context,
  order: PurchaseOrderRecord,
  woundUp: boolean,
): ReturnedLine[] | undefined {
  if (order.actualWeight > 0) {
    return orderLines
      .of(context, order)
      .map((line) => ({ lineId: line.id, weight: toNumber(line.actualWeight) }))
  }
  if (!woundUp) return undefined
  // Its delivery will never be complete, but the trucks that did unload have done their work.
  return waybills
    .all(context, { purchaseOrderId: order.id, status: WAYBILL_UNLOADED })
    .flatMap((waybill) => waybill.itemList)
    .map((line) => ({ lineId: Number(line.externalCode), weight: toNumber(line.dischargeWeight) }))
}

type Terms = Pick<StoredCredit, 'type' | 'agreedLines' | 'woundUp'>

function differences(
  context: Context,
  order: PurchaseOrderRecord,
  { type, agreedLines, woundUp }: Terms,
) {
  const isGoods = type === CREDIT_TYPE.seller
  if (isGoods && woundUp) return agreedLines.map((line) => lineDifference(line, 0))

  const returnedLines = approvedReturns.first(context, { purchaseOrderId: order.id })?.lines
  const arrived = arrivedLines(context, order, woundUp)
  return agreedLines.map((line) => {
    const isSame = ({ lineId }: ReturnedLine) => lineId === line.lineId
    const returned = returnedLines?.find(isSame)
    if (returned) return lineDifference(line, returned.weight, isGoods ? returned.adjustment : 0)
    const weight = arrived ? sumOf(arrived.filter(isSame), (part) => part.weight) : line.preWeight
    return lineDifference(line, weight)
  })
}

/** What a credit is worth: its agreed lines, at the weights that count now. */
export function valueFields(context: Context, order: PurchaseOrderRecord, terms: Terms) {
  const lines = differences(context, order, terms)
  const totalPrice = sumOf(terms.agreedLines, lineValue)
  const returnPrice = sumOf(lines, (line) => line.returnPrice)
  const replenishPrice = sumOf(lines, (line) => line.replenishPrice)
  const actualPrice = sum([totalPrice, -returnPrice, replenishPrice])
  return { totalPrice, returnPrice, replenishPrice, actualPrice }
}
