import type { Figure } from '@common/decimal'
import type { GoodsItem, GoodsNames } from '../goodsitem'
import type { DeliveryUnit, ReceiveAddress } from '../purchaseorder'
import { del, get, list, path, post, put, type Id, type ListQuery } from '../request'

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

const BASE = '/express/express/consignor/require'

export const newListRequire = (query: ListQuery) =>
  list<Requirement>('/express/express/fahuo/list', query)
export const getRequire = (id: Id) => get<RequirementDetail>(BASE + path`/${id}`)
export const updateRequire = (body: RequirementForm & { id: Id }) => put(BASE, body)
export const dispatchCarrierAndTruck = (body: Dispatch & { requireId: Id }) =>
  post(`${BASE}/dispatchCarrierAndTruck`, body)
export const finishDispatch = (id: Id) => post(BASE + path`/finishDispatch/${id}`)

// Further calls on requirements, for services that offer them.
export const listRequire = (query: ListQuery) => list<Requirement>(`${BASE}/list`, query)
export const addRequire = (body: object) => post(BASE, body)
export const delRequire = (id: Id) => del(BASE + path`/${id}`)
export const changeStatus = (body: object) => post(`${BASE}/changeStatus`, body)
export const recommend = (id: Id) => post(BASE + path`/recommend/${id}`)
export const addOrderToCarrier = (body: object) => post(`${BASE}/addOrderToCarrier`, body)
export const addOrderWithCarrier = (body: object) => post(`${BASE}/addOrderWithCarrier`, body)
export const repairExpressData = () => post(`${BASE}/updateGoodsNameAndWeight`)
export const dispatchDriverAndTruck = (body: object) => post(`${BASE}/dispatchDriverAndTruck`, body)
