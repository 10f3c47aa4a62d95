import { decimal, roundMoney, roundWeight, sum, sumOf, toNumber, type Figure } from './decimal'
import { joined } from './loose'

/** A goods line keeps its goods as names; the catalogue may change without touching it. */
export interface GoodsNames {
  goodsCate: string
  goodsMaterial: string
  goodsSpec: string
}

export const KEEP_A_LINE = '请至少保留一条货物明细'

/** How a refusal names goods. */
export const goodsName = ({ goodsCate, goodsSpec }: Pick<GoodsNames, 'goodsCate' | 'goodsSpec'>) =>
  joined([goodsCate, goodsSpec])

/** What the goods picker answers; `id` is the catalogue item's. */
export interface PickedGoods extends GoodsNames {
  id: number
  projectId: number | null
  createTime: string
}

/** A goods line of a contract or an order. Weights are in tonnes, prices in yuan a tonne. */
export interface GoodsItem extends GoodsNames {
  /**
   * null on a line that was added by hand. The lines of a new plan or order come with the ids of the lines that
   * they were made from, and are stored under new ones.
   */
  id: number | null
  /** The record that owns the line, and its kind: 1 contract, 2 purchase order, 3 sales order. */
  bissinessId?: number
  bissinessType?: number
  goodsSkuId: number | null
  /** The origin's name. */
  goodsSteelmill: string
  preWeight: Figure
  unitPrice: Figure
  freight?: Figure
  sundryCharges?: Figure
  /** An amount added to the whole line; may be negative. */
  sdjustPrice?: Figure
  /** Without freight and sundry charges. */
  totalPrice: Figure
  /** The unit price with freight and sundry charges. */
  fsuunitPrice?: Figure
  freightTotal?: Figure
  sundryTotalCharges?: Figure
  /** What transport requirements carry of the line, once one does; set by the service. */
  publishedWeight?: number
  /** What was delivered; set by the service. */
  actualWeight?: number | null
  actualTotalPrice?: number | null
  projectId?: number | null
  projectName?: string | null
  remark: string | null
  createTime?: string
  /** The line's card is folded. */
  brand?: boolean
}

/** What is typed on a goods line. Contracts know only the first two. */
export interface LineTerms {
  preWeight?: Figure
  unitPrice?: Figure
  freight?: Figure
  sundryCharges?: Figure
  sdjustPrice?: Figure
}

/** What follows from a line's terms, an empty one counting 0. */
export function lineFigures(line: LineTerms) {
  const weight = decimal(line.preWeight)
  const [price, freight, sundry] = [line.unitPrice, line.freight, line.sundryCharges].map(decimal)
  return {
    totalPrice: roundMoney(weight.times(price).plus(decimal(line.sdjustPrice))),
    fsuunitPrice: roundMoney(price.plus(freight).plus(sundry)),
    freightTotal: roundMoney(weight.times(freight)),
    sundryTotalCharges: roundMoney(weight.times(sundry)),
  }
}

/** A line counts in its document once it has both a weight and a price. */
const counts = (line: LineTerms) => !!toNumber(line.preWeight) && !!toNumber(line.unitPrice)

const NO_FIGURES = {
  totalPrice: 0,
  fsuunitPrice: null,
  freightTotal: null,
  sundryTotalCharges: null,
}

/** The line as its document shows and stores it. */
export const withFigures = <Line extends LineTerms>(line: Line) => ({
  ...line,
  ...(counts(line) ? lineFigures(line) : NO_FIGURES),
})

export const weightOfLines = (lines: readonly LineTerms[]) =>
  roundWeight(sumOf(lines, (line) => line.preWeight))

/** Goods can be given for free: that is a price of 0, not an empty one. */
export const isPriced = ({ unitPrice }: LineTerms) => unitPrice != null && unitPrice !== ''

/** The line of a contract, which knows no charges. */
export const withTotal = <Line extends LineTerms>(line: Line) => ({
  ...line,
  totalPrice: withFigures(line).totalPrice,
})

/** Sums of the rounded line figures, so that a document adds up as it is printed. */
export function documentTotals(lines: readonly LineTerms[]) {
  const counted = lines.filter(counts)
  const figures = counted.map(lineFigures)
  const totalMoney = sumOf(figures, (line) => line.totalPrice)
  const carrierPrice = sumOf(figures, (line) => line.freightTotal)
  const sunderyPrice = sumOf(figures, (line) => line.sundryTotalCharges)
  return {
    totalWeight: weightOfLines(counted),
    /** The goods alone. */
    totalMoney,
    carrierPrice,
    sunderyPrice,
    /** Goods, freight and sundry charges. */
    totalTotalPrice: sum([totalMoney, carrierPrice, sunderyPrice]),
  }
}
