import { lineDifference } from './credit'
import { myFixed, sum, sumOf, toNumber, type Figure } from './decimal'
import type { GoodsItem, GoodsNames, LineTerms } from './goods-line'
import type { Reviewed } from './review'

export interface ReturnTotals {
  totalReturnWeight: number
  totalReplenishWeight: number
  /** The goods alone. */
  totalReturnPrice: number
  totalReplenishPrice: number
  /** With freight, sundry charges and adjustments. The service spells the first so. */
  totalRetrunTotalPrice: number
  totalReplenishTotalPrice: number
}

/** The return and replenishment that settles the difference between an order and its delivery. */
export interface PurchaseRetrieve extends Reviewed, ReturnTotals {
  purchaseOrderId: number
  sellerFullName: string
}

/** The difference on one line of the order. Its amounts are those of the difference alone. */
export interface ReturnLine extends GoodsNames {
  /** That of the order's line. */
  id: number
  goodsSteelmill: string
  preWeight: number
  actualWeight: number
  ruturnWeight: number
  replenishWeight: number
  unitPrice: number
  totalPrice: number
  freightTotal: number
  sundryTotalCharges: number
  /** Typed by the handler; may be negative. */
  sdjustPrice: Figure
}

/** The returned lines of a `PurchaseRetrieve`, or the replenished ones. */
export interface ReturnPart {
  id: number
  steelItemList: ReturnLine[]
}

export const returnLineTotal = (line: ReturnLine) =>
  sum([line.totalPrice, line.freightTotal, line.sundryTotalCharges, line.sdjustPrice])

/** An order's line on the pages that settle it by hand. */
export interface EntryLine extends Omit<GoodsItem, 'actualWeight'> {
  actualWeight?: Figure
  ruturnWeight?: Figure
  replenishWeight?: Figure
}

/** A 0 from the service means that nothing is known yet; a typed one is text, and counts. */
export const isWeighed = (line: EntryLine) => !!toNumber(line.preWeight) && !!line.actualWeight

/** The difference on an order's line when `weight` tonnes count, valued just as its credits are. */
export function returnFigures(line: LineTerms, weight: number) {
  const { preWeight, freight, sundryCharges } = line
  const surplus = sum([weight, -toNumber(preWeight)])
  function amountOn(terms: LineTerms) {
    const { returnPrice, replenishPrice } = lineDifference({ ...terms, preWeight }, weight)
    return sum([returnPrice, replenishPrice])
  }
  return {
    ruturnWeight: Math.max(-surplus, 0),
    replenishWeight: Math.max(surplus, 0),
    totalPrice: amountOn(line),
    freightTotal: amountOn({ unitPrice: freight }),
    sundryTotalCharges: amountOn({ unitPrice: sundryCharges }),
  }
}

/** The line with the difference that the service will store, if need be with its charges. */
export function withDifference(line: EntryLine, { withCharges = false } = {}): EntryLine {
  if (!isWeighed(line)) return line
  const { totalPrice, freightTotal, sundryTotalCharges, ...weights } = returnFigures(
    line,
    toNumber(line.actualWeight),
  )
  const charges = withCharges ? [freightTotal, sundryTotalCharges] : []
  return { ...line, ...weights, totalPrice: myFixed(sum([totalPrice, ...charges]), 2) }
}

/** Weight and money of one side, over lines that have been through `withDifference`. */
export function entryTotals(lines: EntryLine[], side: 'ruturnWeight' | 'replenishWeight') {
  const counted = lines.filter((line) => isWeighed(line) && line[side])
  return {
    weight: sumOf(counted, (line) => line[side]),
    money: sumOf(counted, (line) => line.totalPrice),
  }
}
