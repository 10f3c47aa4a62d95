import { lineValue } from '@common/credit'
import { roundMoney, sum, sumOf, toNumber } from '@common/decimal'
import { goodsName } from '@common/goods-line'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import { pick } from '@common/loose'
import { returnFigures, returnLineTotal } from '@common/purchase-return'
import { insist } from '../core/fields'
import type { StoredLine } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import type { ReturnFields, StoredReturnLine } from './records'

export type ReturnLineSide = 'returned' | 'replenished'

/** A line without a difference stands among the returned ones, where it can still be adjusted. */
export const linesOn = (side: ReturnLineSide, lines: StoredReturnLine[]) =>
  lines.filter((line) => side === (line.replenishWeight ? 'replenished' : 'returned'))

/** An order's line on its return when `weight` tonnes count. */
export function returnLine(line: StoredLine<OrderLine>, weight: number): StoredReturnLine {
  const valued = {
    ...pick(line, ['id', 'goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill', 'unitPrice']),
    preWeight: toNumber(line.preWeight),
    actualWeight: weight,
    ...returnFigures(line, weight),
    sdjustPrice: 0,
    orderedValue: lineValue(line),
  }
  insist([
    [weight >= 0, `${goodsName(line)}的退货重量不能大于合同重量`],
    [returnLineTotal(valued) <= LARGEST_FIGURE, TOO_MUCH],
  ])
  return valued
}

/** An adjustment is the supplier's alone, so it is bounded by the goods, without the charges. */
function boundsOf(line: StoredReturnLine) {
  const least = 0 - line.totalPrice
  const most = line.replenishWeight ? LARGEST_FIGURE : sum([line.orderedValue, least])
  return { least, most }
}

export function adjusted(line: StoredReturnLine, typed: number | null): StoredReturnLine {
  const sdjustPrice = roundMoney(typed)
  const { least, most } = boundsOf(line)
  insist([
    [sdjustPrice >= least, `${goodsName(line)}的调整金额不能小于${least.toFixed(2)}元`],
    [sdjustPrice <= most, `${goodsName(line)}的调整金额不能大于${most.toFixed(2)}元`],
  ])
  return { ...line, sdjustPrice }
}

/** Keeps what was agreed on a line before its weight or price was corrected, as far as it has room. */
export function withAgreed(line: StoredReturnLine, before?: StoredReturnLine): StoredReturnLine {
  if (!before) return line
  const agreed = toNumber(before.sdjustPrice)
  // What the supplier gives back more for a return, it charges less for a replenishment.
  const isTurned = !line.replenishWeight !== !before.replenishWeight
  const { least, most } = boundsOf(line)
  const sdjustPrice = Math.min(Math.max(isTurned ? 0 - agreed : agreed, least), most)
  return { ...line, sdjustPrice }
}

export function withTotals(lines: StoredReturnLine[]): ReturnFields {
  const [returned, replenished] = [linesOn('returned', lines), linesOn('replenished', lines)]
  return {
    lines,
    totalReturnWeight: sumOf(returned, (line) => line.ruturnWeight),
    totalReplenishWeight: sumOf(replenished, (line) => line.replenishWeight),
    totalReturnPrice: sumOf(returned, (line) => line.totalPrice),
    totalReplenishPrice: sumOf(replenished, (line) => line.totalPrice),
    totalRetrunTotalPrice: sumOf(returned, returnLineTotal),
    totalReplenishTotalPrice: sumOf(replenished, returnLineTotal),
  }
}
