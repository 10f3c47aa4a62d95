import type { Figure } from '@common/decimal'
import { del, list, path, type Id } from './request'

/** A goods line keeps its goods as names; the catalogue may change without touching it. */
export interface GoodsNames {
  goodsCate: string
  goodsMaterial: string
  goodsSpec: string
}

/** What the goods picker answers; `id` is the catalogue item's. */
export interface PickedGoods extends GoodsNames {
  id: number
  projectId: number | null
  createTime: string
}

/** A goods line of a contract or an order. Weights are in tonnes, prices in yuan a tonne. */
export interface GoodsItem extends GoodsNames {
  /** null until the line is stored. */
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
  /** The line's card is folded. */
  brand?: boolean
}

export const listGoodsitem = (query: { bissinessId: Id; bissinessType: number }) =>
  list<GoodsItem>('/steel/steel/goodsitem/list', query)
export const delGoodsitem = (id: Id) => del(path`/steel/steel/goodsitem/${id}`)
