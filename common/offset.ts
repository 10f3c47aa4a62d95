import { sum, sumOf, toNumber, type Figure } from './decimal'
import type { GoodsNames } from './goods-line'
import type { Reviewed } from './review'

/** What one truck delivered of one line of the order. Weights are in tonnes. */
export interface OffsetLine extends GoodsNames {
  /** That of the waybill's line. */
  id: number
  purchaseOrderId: number
  goodsSteelmill: string
  /** As loaded. The editor reads the same weight as `preWeight`. */
  purchaseWeight: number
  preWeight?: number
  ruturnWeight: Figure
  replenishWeight: Figure
  /** What is left to sell. */
  salesWeightNew?: Figure
  unitPrice: Figure
  truckNum: string
  receiveTime?: string | null
}

export interface OffsetGroup {
  steelItemList: OffsetLine[]
  totalWeight: number
}

export interface OffsetTotals {
  /** As loaded, and as left to sell. */
  actualWeight: number
  salesWeight?: number | null
  totalReturnWeight: number
  totalReplenishWeight: number
}

export interface OffsetRow extends Reviewed, OffsetTotals {
  purchaseOrderId: number
  sellerFullName: string
}

/** Sets the weights at which the deliveries of an order are sold on. It moves no money. */
export interface Offset extends OffsetRow {
  receiveAddressList: { receiveCompany: string; removed?: number }[] | null
  returnList: OffsetGroup[] | null
  replenishList: OffsetGroup[] | null
}

export const weightToSell = (line: OffsetLine) =>
  sum([line.purchaseWeight, line.replenishWeight, -toNumber(line.ruturnWeight)])

export const offsetTotals = (lines: OffsetLine[]) => ({
  actualWeight: sumOf(lines, (line) => line.purchaseWeight),
  salesWeight: sumOf(lines, weightToSell),
  totalReturnWeight: sumOf(lines, (line) => line.ruturnWeight),
  totalReplenishWeight: sumOf(lines, (line) => line.replenishWeight),
})
