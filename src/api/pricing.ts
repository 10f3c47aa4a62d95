import type { BlockDraft, SupplierBlock } from '@common/price-check'
import type { PricingLine } from '@common/priced-line'
import type { Id } from '@common/protocol'
import { del, get, path, post } from './request'
import { withLists } from './with-lists'

const PLAN = '/steel/purchase/purchaseplan'

export const getPricingByPlanId = (pricingKey: string) =>
  withLists(
    get<{ pricingSupplierList: SupplierBlock[] }>(PLAN + path`/getPricingByPlanId/${pricingKey}`),
    { pricingSupplierList: [{ itemList: [{ steelContractPricing: [] }] }] },
  )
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
