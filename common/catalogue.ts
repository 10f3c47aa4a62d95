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
  steelmillName?: string | null
  createTime: string
}
