import { namedChecks, type Check } from './check'
import { decimal, roundMoney, roundWeight, sum, sumOf, toNumber, type Figure } from './decimal'
import { goodsName } from './goods-line'
import { MOST_ON_A_TRUCK } from './limits'
import { joined } from './loose'

/** What is typed on a line of a sales order, a bill or a statement: tonnes, and yuan a tonne. */
export interface SalesTerms {
  statementWeight?: Figure
  /** The parts of the price. Each may be negative; sales orders have no interest. */
  statementBasicprice?: Figure
  statementTrimprice?: Figure
  statementInterest?: Figure
  statementFreight?: Figure
}

export interface SalesFigures {
  statementPrice?: Figure
  statementTotalPrice?: Figure
}

/** One goods of one truck, as it is sold, billed and settled. */
export interface SalesLine extends SalesTerms, SalesFigures {
  id: number
  /** The record that owns the line, and its kind: 3 sales order, 9 bill, 5 statement. */
  bissinessId?: number
  bissinessType?: number
  goodsCate: string
  goodsMaterial: string
  goodsSpec: string
  goodsSteelmill: string
  truckNum?: string | null
  /** When the goods arrived. */
  receiveTime?: string | null
  /** `LINE_BILLED` on a sales order's line that a bill or a statement holds. */
  statementStatus?: number | null
  remark?: string | null
}

export const LINE_UNBILLED = 1
export const LINE_BILLED = 2

export const isBilled = (line: Pick<SalesLine, 'statementStatus'>) =>
  line.statementStatus === LINE_BILLED

export const PRICE_PARTS = [
  'statementBasicprice',
  'statementTrimprice',
  'statementInterest',
  'statementFreight',
] as const

/**
 * A line's price and amount, an empty term counting 0. Every page and the service work them out
 * here.
 */
export function salesFigures(terms: SalesTerms, { roundPrice = false } = {}) {
  const parts = sum(PRICE_PARTS.map((part) => terms[part]))
  const price = roundPrice ? roundMoney(parts) : parts
  const amount = decimal(terms.statementWeight).times(price)
  return { statementPrice: price, statementTotalPrice: roundMoney(amount) }
}

/** The line of a bill or a statement as it is shown and stored. */
export const withSalesFigures = <Line extends SalesTerms>(line: Line) => ({
  ...line,
  ...salesFigures(line),
})

/** Sums of the rounded amounts, so that a document adds up as it is printed. */
export const salesTotals = (lines: readonly (SalesTerms & SalesFigures)[]) => ({
  totalWeight: roundWeight(sumOf(lines, (line) => line.statementWeight)),
  totalPrice: sumOf(lines, (line) => line.statementTotalPrice),
})

/** How a refusal names a line: by its truck and its goods. */
export const salesLineName = (line: Pick<SalesLine, 'truckNum' | 'goodsCate' | 'goodsSpec'>) =>
  joined([line.truckNum, goodsName(line)], '的')

/** A sold line is the goods of one truck. */
export const soldWeightChecks = (tonnes: Figure, what: string): Check[] => [
  [toNumber(tonnes) >= 0, `${what}不能小于0`],
  [toNumber(tonnes) <= MOST_ON_A_TRUCK, `${what}不能超过${MOST_ON_A_TRUCK}吨`],
]

/**
 * What holds for a line of a bill or a statement, on its form and in the service. One of several is
 * told apart by its `name`.
 */
export function salesLineChecks(line: SalesTerms, name?: string) {
  const checks: Check[] = [
    [line.statementWeight != null && line.statementWeight !== '', '请输入结算重量'],
    ...soldWeightChecks(line.statementWeight, '结算重量'),
    [salesFigures(line).statementPrice >= 0, '结算价不能小于0'],
  ]
  return namedChecks(checks, name)
}
