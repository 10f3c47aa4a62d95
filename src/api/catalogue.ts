import type { Breed, Goodssku, Material, Named, Sku, Specmodel } from '@common/catalogue'
import type { ListQuery } from '@common/protocol'
import { list } from './request'

export const getlistBreed = (query?: ListQuery) => list<Breed>('/system/sku/breed/list', query)
export const listMaterial = (query?: ListQuery) =>
  list<Material>('/system/sku/material/list', query)
export const listSpecmodel = () => list<Specmodel>('/system/sku/specmodel/list')
export const listSku = (query: ListQuery) => list<Sku>('/system/sku/sku/list', query)
export const listGoodssteelmill = (query: ListQuery) =>
  list<Named>('/system/product/goodssteelmill/list', query)

// The older catalogue shares its materials with the current one.
export const listGoodsmaterial = listMaterial
export const listGoodscate = (query?: ListQuery) =>
  list<Named & { parentName: string }>('/system/product/goodscate/list', query)
export const listGoodsspec = () => list<Named>('/system/product/goodsspec/list')
export const listGoodssku = (query: ListQuery) =>
  list<Goodssku>('/system/product/goodssku/list', query)

export const getGoodsCateList = listGoodscate
export const getGoodsSteelmillList = listGoodssteelmill
export const getGoodsSkuList = listGoodssku
export const getGoodsMaterialList = (query: ListQuery) =>
  list<Named>('/system/product/goodsmaterial/list', query)
