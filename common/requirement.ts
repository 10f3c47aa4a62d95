import { fullAddress } from './address'
import { sum, type Figure } from './decimal'
import type { GoodsItem, GoodsNames } from './goods-line'
import type { Id } from './protocol'
import {
  PURCHASE_ORDER,
  PURCHASE_ORDER_DELIVERED,
  type DeliveryUnit,
  type ReceiveAddress,
} from './purchase-order'

/** Who sends the goods, and where and when they are loaded. */
export interface LoadingSide {
  pushCompany: string
  pushName: string
  pushTel: string
  /** The last day for carriers' quotations. */
  publishEndTime: string
  publishDeliverProvince: string
  publishDeliverCity: string
  publishDeliverDistrict: string
  publishDeliverAddress: string
  publishDeliverTime: string
  shipperName: string
  shipperTel: string
}

/** Who gets the goods, and where they are unloaded. */
export interface UnloadingSide {
  publishReceiveCompany: string
  publishReceiveProvince: string
  publishReceiveCity: string
  publishReceiveDistrict: string
  publishReceiveAddress: string
  consigneeName: string
  consigneeTel: string
}

export interface RequireItem extends GoodsNames {
  /** The id of the purchase order's line that this one carries. */
  externalCode: number
  goodsSkuId: number | null
  goodsSteelmill: string
  /** Tonnes. */
  publishWeight: Figure
  remark: string | null
}

/** What can be corrected after publishing. */
export interface RequirementForm extends LoadingSide, UnloadingSide {
  itemList: RequireItem[]
  remark: string
}

export interface RequirementFields extends RequirementForm {
  status: number
  purchaseOrderId: number
  projectId: number | null
  projectName: string
  deliverFullAddress: string
  receiveFullAddress: string
  /** The day of unloading, where the requirement was published with one. */
  publishReceiveTime?: string
  /** The sum of the lines' weights. */
  actualWeight: number
}

/** The request to carry goods of one purchase order from one place to another. */
export interface Requirement extends RequirementFields {
  id: number
  sysUserName: string
  createTime: string
}

export interface RequirementDetail extends Requirement {
  createBy: string
  deliveryList: DeliveryUnit[]
}

/** The publication of a purchase order's delivery: a `LoadingSide` under the order's names. */
export interface Delivery {
  /** The order's id. */
  externalCode: Id
  pushCompany: string
  pushName: string
  pushMobile: string
  publishEndTime: string
  deliverProvince: string
  deliverCity: string
  deliverDistrict: string
  deliverAddress: string
  deliverTime: string
  deliverName: string
  deliverMobile: string
  /** The order's lines that are to go, with the weight to carry as `preWeight`. */
  steelItemList: GoodsItem[]
  receiveAddressList: ReceiveAddress[]
  remark: string
}

/** A carrier, one of its trucks and a driver of that truck. */
export interface Dispatch {
  carrierTenantId: number
  entId: number
  transportCompany: string
  entName: string
  transportContact: string
  transportContactTel: string
  truckNum: string
  driverId: number
  driverName: string
  phonenumber: string
}

/** The states of a transport requirement. */
export const REQUIREMENT = { published: 1, dispatched: 2, finished: 8 } as const

/** The tonnes of an order's line that no requirement carries yet. */
export const unpublishedWeight = (line: Pick<GoodsItem, 'preWeight' | 'publishedWeight'>) =>
  sum([line.preWeight, -(line.publishedWeight ?? 0)])

/** Scales differ by kilograms, so a delivered order waits for a rest only from a tonne on. */
export const WORTH_A_TRUCK = 1

/** The lines of an order of which something can be published now. */
export function publishableLines<Line extends Pick<GoodsItem, 'preWeight' | 'publishedWeight'>>(
  status: number,
  lines: Line[],
) {
  if (status === PURCHASE_ORDER.awaitsDelivery) {
    return lines.filter((line) => unpublishedWeight(line) > 0)
  }
  // A service that does not say what was published has no part deliveries.
  const isKnown = lines.some((line) => line.publishedWeight != null)
  if (!isKnown || !PURCHASE_ORDER_DELIVERED.includes(status)) return []
  return lines.filter((line) => unpublishedWeight(line) >= WORTH_A_TRUCK)
}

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
