import type { Check } from './check'
import { sharesAreWhole, type Period } from './contract'
import { today } from './days'
import { decimal, roundWeight, toNumber, type Figure } from './decimal'
import { isYes } from './flag'
import { goodsName } from './goods-line'
import { LARGEST_FIGURE, MOST_DAYS, MOST_TONNES, TOO_HEAVY, TOO_LONG, TOO_MUCH } from './limits'
import { joined, pick } from './loose'
import type { PlanLine, PurchasePlan, PurchasePricing } from './plan'
import { agreedPeriods, MAX_RATE, type PricingLine } from './priced-line'
import type { Id } from './protocol'

/** One supplier's part of a price check, as the form holds it. */
export interface BlockDraft {
  id?: number
  planId: number
  pricingId?: Id
  supplierId: number | null
  memberFullname?: string
  itemList: PricingLine[]
  remark: string
  /** Added to a stored price check. */
  newsAdd?: boolean
  /** 1 asks the service to delete a stored block. */
  removed?: number
}

export interface SupplierBlock extends BlockDraft {
  id: number
  pricingId: number
  supplierId: number
  memberFullname: string
  itemList: (PricingLine & { id: number })[]
  sysUserName: string
  createTime: string
  /** One of `SUPPLIER_BLOCK`. */
  status: number
  /** 1 where lines may be taken into and out of use. */
  pricingStatus: number
  /** 1 where all that could be taken into use is. */
  pricingTotalStatus: number
  /** 1 where the lines in use may be bought. */
  purchaseStatus: number
}

/** A block's `status`: lines of it can still be taken into use; those that could be are; none can. */
export const SUPPLIER_BLOCK = { open: 0, inUse: 1, lost: 4 }

/** Names a price check on its detail page and in its approval. */
export const pricingKey = ({ planId, id }: { planId: number | string; id: number | string }) =>
  `${planId},${id}`

/** A supplier's quote holds only its prices until the buyer has added the rest. */
export const isIncompleteQuote = ({ isOffer, isUpdate }: PurchasePricing) =>
  isYes(isOffer) && isYes(isUpdate)

/** A plan line before any supplier's price, to be collected on the sales contract's terms. */
export const blankLine = (
  { sysUserName }: Pick<PurchasePlan, 'sysUserName'>,
  line: PlanLine,
  periods: Period[],
): PricingLine => ({
  ...pick(line, ['projectId', 'projectName', 'warehouse', 'unitPrice']),
  ...pick(line, ['goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill']),
  planItemId: line.id,
  weight: line.preWeight,
  netPrice: line.unitPrice,
  statementPrice: decimal(line.unitPrice).times(decimal(line.preWeight)).toNumber(),
  selfLiftPrice: 0,
  freightPrice: 0,
  floatPrice: 0,
  purchasePrice: 0,
  rate: 0,
  costPrice: 0,
  averageNetProfit: 0,
  purchaseTime: today(),
  sysUserName,
  remark: '',
  steelContractPricing: agreedPeriods(periods, today()),
})

/** How a refusal names a line: the same goods may go to several sites. */
export const pricedLineName = (
  line: Pick<PricingLine, 'projectName' | 'goodsCate' | 'goodsSpec'>,
) => joined([line.projectName, goodsName(line)], '的')

const isFilled = (value: Figure) => value != null && value !== ''

/** What may be asked of a line, by name: the editor and the form each ask some, in their order. */
const RULES = {
  weight: (line) => [roundWeight(line.weight), '采购重量不能为空或者为0'],
  origin: (line) => [line.goodsSteelmill, '请选择产地'],
  price: (line) => [toNumber(line.selfLiftPrice), '自提价格不能为空或者为0'],
  freight: (line) => [isFilled(line.freightPrice), '请输入运费'],
  netPrice: (line) => [toNumber(line.netPrice), '当日网价不能为空或者为0'],
  rate: (line) => [isFilled(line.rate), '请输入年利率'],
  rateLimit: (line) => [toNumber(line.rate) <= MAX_RATE, '年利率过大'],
  day: (line) => [line.purchaseTime, '请选择采购时间'],
  handler: (line) => [line.sysUserName, '请选择核价经办人'],
} satisfies Record<string, (line: PricingLine) => Check>

export const pricingChecks = (line: PricingLine, ...rules: (keyof typeof RULES)[]): Check[] =>
  rules.map((rule) => RULES[rule](line))

/** Only the adjustment of the market price may lie below 0. */
function signChecks(line: PricingLine): Check[] {
  const figures: [string, Figure][] = [
    ['采购重量', line.weight],
    ['自提价格', line.selfLiftPrice],
    ['运费', line.freightPrice],
    ['当日网价', line.netPrice],
    ['年利率', line.rate],
    ...line.steelContractPricing.map((period): [string, Figure] => [
      '回款比例',
      period.contractProportion,
    ]),
  ]
  return figures.map(([label, value]) => [toNumber(value) >= 0, `${label}不能小于0`])
}

const isWholeCount = (days: Figure) => Number.isInteger(toNumber(days)) && toNumber(days) >= 0

/** All that must hold of a line that has been priced, with its figures worked out. */
export const pricedLineChecks = (line: PricingLine): Check[] => [
  ...pricingChecks(
    line,
    'weight',
    'origin',
    'price',
    'netPrice',
    'rate',
    'rateLimit',
    'day',
    'handler',
  ),
  [line.steelContractPricing.length, '账期不能为空'],
  ...line.steelContractPricing.flatMap((period): Check[] => [
    [isFilled(period.contractDays), '账期天数不能为空'],
    [isWholeCount(period.contractDays), '账期天数须为整数'],
    [toNumber(period.contractDays) <= MOST_DAYS, TOO_LONG],
    // A typed "0" is text and passes; the number 0 is what a refused share leaves behind.
    [period.contractProportion, '回款比例不能为空'],
    [period.collectionTime, '回款时间不能为空'],
  ]),
  [sharesAreWhole(line.steelContractPricing), '回款比例总和必须等于100%'],
  ...signChecks(line),
  [toNumber(line.weight) <= MOST_TONNES, TOO_HEAVY],
  ...[line.purchasePrice, line.statementPrice, line.costPrice].map((amount): Check => [
    Math.abs(toNumber(amount)) <= LARGEST_FIGURE,
    TOO_MUCH,
  ]),
]

export const blockChecks = (
  block: Pick<BlockDraft, 'supplierId'> & { itemList: unknown[] },
): Check[] => [
  [block.supplierId, '请选择供应商'],
  [block.itemList.length, '产品列表不能为空'],
]

export const isLive = (block: Pick<BlockDraft, 'removed'>) => !isYes(block.removed)
