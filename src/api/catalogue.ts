import { list, type ListQuery } from './request'

/** A goods name, such as 螺纹钢. */
export interface Breed {
  breedId: number
  breedName: string
}

export interface Material {
  materialId: number
  materialName: string
}

export interface Specmodel {
  modelId: number
  modelName: string
}

/** A catalogue item: a breed in a material and a model. */
export interface Sku extends Breed, Material, Specmodel {
  id: number
  /** The item's display name. */
  cateTwoName: string
  projectId: number | null
  createTime: string
}

/** An origin, or an entry of the older catalogue. */
export interface Named {
  id: number
  name: string
}

/** An item as the older catalogue names its parts. */
export interface Goodssku {
  id: number
  cateName: string
  materialName: string
  specName: string
  createTime: string
}

export const getlistBreed = (query?: ListQuery) => list<Breed>('/system/sku/breed/list', query)
export const listMaterial = (query?: ListQuery) =>
  list<Material>('/system/sku/material/list', query)
export const listSpecmodel = () => list<Specmodel>('/system/sku/specmodel/list')
export const listSku = (query: ListQuery) => list<Sku>('/system/sku/sku/list', query)
export const listGoodssteelmill = (query: ListQuery) =>
  list<Named>('/system/product/goodssteelmill/list', query)

// The older catalogue shares its materials with the current one.
export const listGoodsmaterial = listMaterial
export const listGoodscate = () =>
  list<Named & { parentName: string }>('/system/product/goodscate/list')
export const listGoodsspec = () => list<Named>('/system/product/goodsspec/list')
export const listGoodssku = (query: ListQuery) =>
  list<Goodssku>('/system/product/goodssku/list', query)
