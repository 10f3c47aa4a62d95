import type { Figure } from '@common/decimal'
import type { Period } from './contract'
import type { GoodsNames } from './goodsitem'
import { del, get, path, post, type Id } from './request'

/** A payment term of the sales contract, with what it collects of one line and what that costs. */
export interface CollectionPeriod extends Omit<Period, 'contractNumber'> {
  contractNumber: Figure
  collectionTime: string
  collectionMoney: Figure
  collectionCost: Figure
}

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
  /** 1 while the line is in use. */
  status?: number
  /** 1 once its plan line is decided, be it for this supplier or for another. */
  gray?: number
  /** On a page: unfolded. */
  showDetail?: boolean
}

/** One supplier's part of a price check, as the form holds it. */
export interface BlockDraft {
  id?: number
  planId: number
  pricingId?: number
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
  /** One of `BLOCK_STATUS`. */
  status: number
  /** 1 where lines may be taken into and out of use. */
  pricingStatus: number
  /** 1 where all that could be taken into use is. */
  pricingTotalStatus: number
  /** 1 where the lines in use may be bought. */
  purchaseStatus: number
}

const PLAN = '/steel/purchase/purchaseplan'

export const getPricingByPlanId = (pricingKey: string) =>
  get<{ pricingSupplierList: SupplierBlock[] }>(PLAN + path`/getPricingByPlanId/${pricingKey}`)
export const addPurchasePricing = (blocks: BlockDraft[]) =>
  post(`${PLAN}/addPurchasePricing`, blocks)
export const updatePurchasePricing = (blocks: BlockDraft[], planStatus: number) =>
  post(PLAN + path`/updatePurchasePricing/${planStatus}`, blocks)
export const deletePricingByIds = (id: Id) => del(PLAN + path`/deletePricingByIds/${id}`)
export const copyRowPricing = (id: Id) => post(PLAN + path`/copyRowPricing/${id}`)

export const pricingItemSure = (id: Id) => post(PLAN + path`/pricingItemSure/${id}`)
export const pricingItemCancel = (id: Id) => post(PLAN + path`/pricingItemCancel/${id}`)
export const pricingSupplierSure = (id: Id) => post(PLAN + path`/pricingSupplierSure/${id}`)
export const pricingSupplierCancel = (id: Id) => post(PLAN + path`/pricingSupplierCancel/${id}`)

/** Answers the `uuid` of a prepared purchase order. */
export const pricingToPurchase = (block: SupplierBlock & { selectedItemList: PricingLine[] }) =>
  post<{ uuid?: string }>(`${PLAN}/pricingToPurchase`, block)

export const delPricingItem = (id: Id) => del(path`/steel/purchase/pricingitem/${id}`)
export const getNoPricingItem = (data: object) =>
  post('/steel/purchase/pricingsupplier/noPricingItem', data)
