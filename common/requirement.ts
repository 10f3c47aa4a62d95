import type { LoadingSide, UnloadingSide } from '@/api/express/require'
import type { GoodsItem } from '@/api/goodsitem'
import { fullAddress } from './address'
import { sum } from './decimal'

/** The states of a transport requirement. */
export const REQUIREMENT = { published: 1, dispatched: 2, finished: 8 } as const

/** The tonnes of an order's line that no requirement carries yet. */
export const unpublishedWeight = (line: Pick<GoodsItem, 'preWeight' | 'publishedWeight'>) =>
  sum([line.preWeight, -(line.publishedWeight ?? 0)])

/** Every field of the loading side must be filled: in this order, and refused in these words. */
export const LOADING_FAULTS = {
  pushCompany: '请填写送货单位',
  pushName: '请填写送货经办人',
  pushTel: '请填写送货经办人手机号',
  publishEndTime: '请选择报价截至时间',
  publishDeliverProvince: '请选择装货地址省份',
  publishDeliverCity: '请选择装货地址市/区/县',
  publishDeliverDistrict: '请选择装货地址区/县',
  publishDeliverAddress: '请输入装货详细地址',
  publishDeliverTime: '请选择装货时间',
  shipperName: '请填写装货联系人',
  shipperTel: '请填写装货联系人电话',
}

/** The fields of the loading side, each holding what `value` makes of its name. */
export function perLoadingField<Value>(value: (name: keyof typeof LOADING_FAULTS) => Value) {
  const names = Object.keys(LOADING_FAULTS) as (keyof typeof LOADING_FAULTS)[]
  const entries = names.map((name) => [name, value(name)])
  return Object.fromEntries(entries) as Record<keyof typeof LOADING_FAULTS, Value>
}

export const loadingAddress = (side: LoadingSide) =>
  fullAddress(
    side.publishDeliverProvince,
    side.publishDeliverCity,
    side.publishDeliverDistrict,
    side.publishDeliverAddress,
  )

export const unloadingAddress = (side: UnloadingSide) =>
  fullAddress(
    side.publishReceiveProvince,
    side.publishReceiveCity,
    side.publishReceiveDistrict,
    side.publishReceiveAddress,
  )
