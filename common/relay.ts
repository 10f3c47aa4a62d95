import type { Check } from './check'
import { decimal, sumOf, toNumber, type Figure } from './decimal'
import type { DeliveryProject } from './delivery-project'
import type { GoodsNames } from './goods-line'

/** What the supplier answers for a line. Prices are in yuan a tonne. */
interface Quote {
  goodsSteelmill: string
  selfLiftPrice: Figure
  freightPrice: Figure
}

export interface RelayLine extends GoodsNames, Quote {
  /** That of the plan's line. */
  id: number
  weight: number
  planProject: Pick<DeliveryProject, 'province' | 'city' | 'district' | 'receiveAddress'> | null
  /** 1 on a line that was taken out: it is shown, and needs no quote. */
  removed?: number
}

/** A plan's goods as they were sent to a supplier, for a quote. */
export interface RelayRow {
  relayId: number
  status: number
  createTenantName: string
  receiveTenantName: string
  createBy: string
  createUserTel: string
  createTime: string
  preWeight: number
}

export interface Relay extends RelayRow {
  itemList: RelayLine[]
}

/** The dictionary "ksn_relay_status". A quote is the supplier's own until it is sent. */
export const RELAY = { open: 1, quoted: 2, sent: 3 } as const

export const quoteChecks = ({ goodsSteelmill, selfLiftPrice, freightPrice }: Quote): Check[] => [
  [goodsSteelmill, '请选择产地'],
  [toNumber(selfLiftPrice), '自提价格不能为空或者为0'],
  [freightPrice != null && freightPrice !== '', '请输入运费'],
  [toNumber(selfLiftPrice) > 0 && toNumber(freightPrice) >= 0, '价格不能小于0'],
]

/** Unrounded; a price that is missing counts 0. */
export const relayTotals = (lines: RelayLine[]) => ({
  totalWeight: sumOf(lines, (line) => line.weight),
  totalPrice: sumOf(lines, (line) =>
    decimal(line.weight).times(decimal(line.selfLiftPrice).plus(decimal(line.freightPrice))),
  ),
})
