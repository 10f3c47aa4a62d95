import type { Sku } from '@common/catalogue'
import { Kind, type Stamps } from '../core/kind'

// The catalogue belongs to no firm: all of them read the same one.
export const breeds = new Kind<{ name: string; parentName: string }>('breed', { label: '品名' })
export const materials = new Kind<{ name: string }>('material', { label: '材质' })
export const models = new Kind<{ name: string }>('specmodel', { label: '规格' })
export const mills = new Kind<{ name: string }>('steelmill', { label: '产地' })
export const skus = new Kind<Omit<Sku, keyof Stamps>>('sku', { label: '产品' })
