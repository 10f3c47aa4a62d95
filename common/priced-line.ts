import type { Period } from './contract'
import { addDate, filterTime, getDistanceDays, today } from './days'
import { decimal, myFixed, sum, sumOf, toNumber, type Decimal, type Figure } from './decimal'
import type { GoodsNames } from './goods-line'
import { pick } from './loose'

/** A payment term of the sales contract, with what it collects of one line and what that costs. */
export interface CollectionPeriod extends Omit<Period, 'contractNumber'> {
  contractNumber: Figure
  collectionTime: string
  collectionMoney: Figure
  collectionCost: Figure
}

/** The periods of a sales contract, as a line that is bought on a day begins with them. */
export const agreedPeriods = (periods: Period[], purchaseTime: string): CollectionPeriod[] =>
  periods.map(({ contractNumber, contractDays, contractProportion }) => ({
    contractNumber,
    // A contract may leave them blank, and a line's checks may not.
    contractDays: toNumber(contractDays),
    // As text, the way it is typed: that is how a share of 0 passes those checks.
    contractProportion: String(toNumber(contractProportion)),
    collectionTime: addDate(purchaseTime, toNumber(contractDays)),
    collectionMoney: '',
    collectionCost: '',
  }))

/** One plan line at one supplier's prices. */
export interface PricingLine extends GoodsNames {
  /** Absent until the line is stored. */
  id?: number
  planItemId: number
  projectId: number
  projectName: string
  goodsSteelmill: string
  /** 1 where the line is supplied from stock. */
  warehouse: number
  weight: Figure
  /** Yuan a tonne: the plan's price, the supplier's, the freight, the market's and its adjustment. */
  unitPrice: Figure
  selfLiftPrice: Figure
  freightPrice: Figure
  netPrice: Figure
  floatPrice: Figure
  /** The interest on money that is yet to be collected, in percent a year. */
  rate: Figure
  /** Yuan for the whole weight. The profits are absent until the line is first computed. */
  purchasePrice: Figure
  statementPrice: Figure
  profitPrice?: Figure
  costPrice: Figure
  netProfitPrice?: Figure
  /** The net profit of a tonne. */
  averageNetProfit: Figure
  purchaseTime: string
  /** Who priced the line. */
  sysUserName: string
  remark: string
  steelContractPricing: CollectionPeriod[]
  /** One of `PRICED_LINE`. */
  status?: number
  /** 1 once its plan line is decided, be it for this supplier or for another. */
  gray?: number
  /** On a page: unfolded. */
  showDetail?: boolean
}

// What a purchase costs, what its sale settles for, and what is left once the money that the
// customer pays late has been financed. The operations change the line that they are given. Those
// that follow an entry answer what the user must be told, if a value was refused and reset.

export const MAX_RATE = 50

const TOO_EARLY = '回款时间不能小于采购时间'

const cents = (value: Figure | Decimal) => myFixed(decimal(value), 2)
const purchaseDay = (line: PricingLine) => filterTime(line.purchaseTime) || today()

const isTooEarly = (line: PricingLine, { collectionTime }: CollectionPeriod) =>
  !!collectionTime && filterTime(collectionTime) < filterTime(line.purchaseTime)

function guard(line: PricingLine) {
  const refusals: string[] = []
  if (toNumber(line.rate) > MAX_RATE) {
    refusals.push('年利率过大')
    line.rate = 0
  }
  for (const period of line.steelContractPricing) {
    if (Number(period.contractProportion) > 100) {
      refusals.push('回款比例不能大于100')
      period.contractProportion = period.collectionMoney = 0
    }
    if (!period.collectionTime) period.contractDays = ''
    else if (isTooEarly(line, period)) {
      refusals.push(TOO_EARLY)
      period.collectionTime = addDate(purchaseDay(line), toNumber(period.contractDays))
    }
  }
  return refusals.at(0)
}

const moneyOfShare = (line: PricingLine, { contractProportion }: CollectionPeriod) =>
  cents(decimal(line.statementPrice).times(decimal(contractProportion)).div(100))

/** There is no share of a settlement of 0. */
const shareOfMoney = (line: PricingLine, { collectionMoney }: CollectionPeriod) =>
  toNumber(line.statementPrice)
    ? cents(decimal(collectionMoney).times(100).div(decimal(line.statementPrice)))
    : undefined

const perTonne = (money: Figure, weight: Figure) =>
  toNumber(weight) ? decimal(money).div(decimal(weight)).toNumber() : null

function computeAmounts(line: PricingLine) {
  const valueAt = (...prices: Figure[]) => decimal(line.weight).times(sum(prices)).toNumber()
  line.purchasePrice = valueAt(line.selfLiftPrice, line.freightPrice)
  line.statementPrice = valueAt(line.netPrice, line.floatPrice)
  line.profitPrice = sum([line.statementPrice, -line.purchasePrice])
}

/** From the amounts that the periods hold. A year of interest has 12 months of 30 days. */
function computeCosts(line: PricingLine) {
  for (const period of line.steelContractPricing) {
    const { collectionMoney, contractDays } = period
    const cost = decimal(collectionMoney).times(decimal(line.rate)).times(decimal(contractDays))
    period.collectionCost = cents(cost.div(100 * 360))
  }
  line.costPrice = sumOf(line.steelContractPricing, (period) => period.collectionCost)
  line.netProfitPrice = cents(sum([line.profitPrice, -line.costPrice]))
  line.averageNetProfit = cents(perTonne(line.netProfitPrice, line.weight))
}

function getCostPrice(line: PricingLine) {
  for (const period of line.steelContractPricing) {
    period.collectionMoney = moneyOfShare(line, period)
  }
  computeCosts(line)
}

/** After the weight, a price or the rate. */
export function changePurchasePrice(line: PricingLine) {
  const refusal = guard(line)
  computeAmounts(line)
  getCostPrice(line)
  return refusal
}

/** Collection dates that the user has chosen hold for every purchase that is not after them. */
const chosenDates = new WeakMap<CollectionPeriod, string>()

export function changePurchaseTime(line: PricingLine) {
  for (const period of line.steelContractPricing) {
    if (!period.collectionTime) continue
    const chosen = chosenDates.get(period) ?? ''
    const isKept = chosen >= purchaseDay(line)
    if (isKept) period.contractDays = getDistanceDays(purchaseDay(line), chosen)
    period.collectionTime = isKept
      ? chosen
      : addDate(purchaseDay(line), toNumber(period.contractDays))
  }
  return changePurchasePrice(line)
}

export function changeContractProportion(line: PricingLine, period: CollectionPeriod) {
  period.collectionMoney = moneyOfShare(line, period)
  const refusal = guard(line)
  computeCosts(line)
  return refusal
}

export function changeCollectionMoney(line: PricingLine, period: CollectionPeriod) {
  period.contractProportion = shareOfMoney(line, period) ?? ''
  const refusal = guard(line)
  computeCosts(line)
  return refusal
}

/** The date is set first: the guard takes the days from a period that has none. */
export function changeContractDays(line: PricingLine, period: CollectionPeriod) {
  period.collectionTime = addDate(purchaseDay(line), toNumber(period.contractDays))
  chosenDates.delete(period)
  return changePurchasePrice(line)
}

export function changeCollectionTime(line: PricingLine, period: CollectionPeriod) {
  const tooEarly = isTooEarly(line, period)
  if (tooEarly) period.collectionTime = purchaseDay(line) > today() ? purchaseDay(line) : today()
  chosenDates.set(period, period.collectionTime)
  if (period.collectionTime) {
    period.contractDays = getDistanceDays(purchaseDay(line), period.collectionTime)
  }
  const refusal = changePurchasePrice(line)
  return tooEarly ? TOO_EARLY : refusal
}

export function periodAdd({ steelContractPricing: periods }: PricingLine) {
  periods.push({
    contractNumber: periods.length + 1,
    contractDays: '',
    contractProportion: '',
    collectionTime: '',
    collectionMoney: '',
    collectionCost: '',
  })
}

export function deleteRow(line: PricingLine, period: CollectionPeriod) {
  line.steelContractPricing = line.steelContractPricing.filter((other) => other !== period)
  computeCosts(line)
}

/**
 * Works out all figures of a line that comes from outside. A share has only two decimals, so an
 * amount that was typed in its place stays, provided that it gives that share.
 */
export function recompute(line: PricingLine) {
  computeAmounts(line)
  for (const period of line.steelContractPricing) {
    const agrees = Number(shareOfMoney(line, period)) === Number(period.contractProportion)
    period.collectionMoney = agrees
      ? cents(toNumber(period.collectionMoney))
      : moneyOfShare(line, period)
  }
  computeCosts(line)
}

export const PRICED_LINE = { unused: 0, inUse: 1 } as const

export const isInUse = (line: Pick<PricingLine, 'status'>) => line.status === PRICED_LINE.inUse

/** The totals of one supplier's lines, unrounded. A figure that is missing counts 0. */
export function blockTotals(lines: PricingLine[]) {
  const totalWeight = sumOf(lines, (line) => line.weight)
  const totalProfit = sumOf(lines, (line) => line.netProfitPrice)
  return {
    totalWeight,
    totalProfit,
    /** What the lines in use cost to buy. */
    totalbid: sumOf(lines.filter(isInUse), (line) => line.purchasePrice),
    totalaverageNetProfit: perTonne(totalProfit, totalWeight),
  }
}

/** The totals on the form. There is no profit while a line has not been through the editor. */
export function draftTotals(lines: PricingLine[]) {
  const { totalWeight, totalProfit } = blockTotals(lines)
  const computed = lines.every((line) => line.id || line.netProfitPrice != null)
  return { totalWeight, totalProfit: computed ? cents(totalProfit) : null }
}

const PERIOD_FIELDS = [
  'contractNumber',
  'contractDays',
  'contractProportion',
  'collectionTime',
  'collectionMoney',
  'collectionCost',
] as const

// prettier-ignore
const LINE_FIELDS = [
  'planItemId', 'projectId', 'projectName', 'goodsCate', 'goodsMaterial', 'goodsSpec',
  'goodsSteelmill', 'warehouse', 'weight', 'unitPrice', 'selfLiftPrice', 'freightPrice', 'netPrice',
  'floatPrice', 'rate', 'purchasePrice', 'statementPrice', 'profitPrice', 'costPrice',
  'netProfitPrice', 'averageNetProfit', 'purchaseTime', 'sysUserName', 'remark',
] as const

/** A copy of what was priced, without the ids and marks that a service keeps on line and periods. */
export const pricedContent = (line: PricingLine): PricingLine => ({
  ...pick(line, LINE_FIELDS),
  steelContractPricing:
    line.steelContractPricing?.map((period) => pick(period, PERIOD_FIELDS)) ?? [],
})
