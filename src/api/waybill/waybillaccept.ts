import type { Figure } from '@common/decimal'
import type { RequireItem, Requirement } from '../express/require'
import { del, get, list, path, post, type Id, type ListQuery } from '../request'

type Goods = Omit<RequireItem, 'publishWeight' | 'remark'>

/** A goods line on one truck. Weights are in tonnes, and null until they are reported. */
export interface WaybillAccitem extends Goods {
  id: number
  /** What the requirement asks of all its trucks together. */
  preWeight: number
  actualWeight: Figure
  dischargeWeight: Figure
}

export interface WaybillFields {
  status: number
  requireId: number
  purchaseOrderId: number
  tenantId: number
  carrierTenantId: number
  transportCompany: string
  truckNum: string
  driverId: number
  driver: string
  phonenumber: string
  deliverAddress: string
  receiveAddress: string
  itemList: WaybillAccitem[]
  /** The sum of the loaded weights. */
  actualWeight: number
  /** The sum of the unloaded weights. */
  dischargeWeight: number
  deliveryTime?: string | null
  deliverImages?: string
  dischargeTime?: string | null
  dischargeImages?: string
  remark: string
  /** 0 until the waybill is rated. */
  evaluate: number
}

/** One truck's carriage of a transport requirement. */
export interface Waybill extends WaybillFields {
  id: number
  sysUserName: string
  createTime: string
  updateTime: string
}

/** One thing that was done to a waybill. */
export interface WaybillTrack {
  operation: number
  operatorName: string
  /** The driver that a new waybill was given to. */
  handleUserName?: string
  fileUrlList?: string[]
  remark?: string
  createTime: string
}

export interface LoadableItem extends RequireItem {
  expressOrderId: number
}

export interface WaybillDetail {
  model: Waybill
  require?: Requirement
  orderInfo?: Pick<Requirement, 'pushCompany' | 'pushName' | 'pushTel' | 'publishReceiveCompany'>
  /** From a service that plans routes; the distance is in metres. */
  orderPlan?: { totalDistance: number }
  itemList?: WaybillAccitem[]
  requireItem?: LoadableItem[]
  /** Newest first. */
  trackList?: WaybillTrack[]
}

export interface Loading {
  id: Id
  isPass: 1
  deliverImages: string
  deliveryTime: string
  itemList: (Omit<RequireItem, 'remark'> & {
    /** The line's `expressOrderId`. */
    waybillId: number
    /** The waybill's id. */
    acceptId: Id
    driverId: number
    truckNum: string
    actualWeight: Figure
  })[]
}

export interface Unloading {
  id: Id
  isPass: 1
  dischargeImages: string
  dischargeTime: string
  itemList: Pick<WaybillAccitem, 'id' | 'dischargeWeight'>[]
}

export interface Rejection {
  id: Id
  remark: string | null
}

export interface Evaluation {
  waybillId: Id
  tenantId: Id
  /** 1 to 5; 0 where the stars were left untouched. */
  starStatus: number
  content: string
  image: string[]
  type: 1
}

const BASE = '/express/express/waybill/waybillaccept'
const VERIFY = '/express/express/waybillVerify'

export const listWaybillaccept = (query: ListQuery) =>
  list<Waybill>('/express/express/jxcWaybill/selectWaybillList', query)
export const getWaybillaccept = (id: Id) => get<WaybillDetail>(BASE + path`/${id}`)
export const updateWaybillAccept = (body: Waybill) =>
  post('/express/express/waybillaccept/updateWaybillAccept', body)

// "Agree" passes what the driver has reported; "ApplyAndPass" reports and passes in one step.
export const entruckAgree = (body: Loading) => post(`${VERIFY}/entruckAgree`, body)
export const entruckApplyAndPass = (body: Loading) => post(`${VERIFY}/entruckApplyAndPass`, body)
export const entruckReject = (body: Rejection) => post(`${VERIFY}/entruckReject`, body)
export const unloadAgree = (body: Unloading) => post(`${VERIFY}/unloadAgree`, body)
export const unloadApplyAndPass = (body: Unloading) => post(`${VERIFY}/unloadApplyAndPass`, body)
export const unloadReject = (body: Rejection) => post(`${VERIFY}/unloadReject`, body)

export const addEvaluate = (body: Evaluation) => post('/express/express/evaluate', body)

// Further calls on waybills, for services that offer them.
const UPKEEP = '/express/waybill/waybillaccept'
export const getAcceptInfo = (id: Id) => get(BASE + path`/getInfo/${id}`)
export const getPdfInfo = (id: Id) => get(BASE + path`/getPdfInfo/${id}`)
export const applyEntruck = (body: object) => post(`${BASE}/applyEntruck`, body)
export const verifyWaybill = (body: object) => post(`${BASE}/verifyWaybill`, body)
export const xiecheSure = (body: object) => post(`${BASE}/applyUnload`, body)
export const xiehuoSure = (body: object) => post(`${BASE}/confirmUnload`, body)
export const xiehuoError = xiehuoSure
export const addWaybillaccept = (body: object) => post(UPKEEP, body)
export const addWaybillacceptTrack = (body: object) => post(`${UPKEEP}/addWaybillacceptTrack`, body)
export const changPdfInfo = (id: Id) => get(UPKEEP + path`/changPdfInfo/${id}`)
export const getAcceptListBySales = (id: Id) => post(UPKEEP + path`/getAcceptListBySales/${id}`)
export const getTruckTrackList = (id: Id) => post(UPKEEP + path`/getTruckTrackList/${id}`)
export const getWaybillacceptDriver = (id: Id) => get(UPKEEP + path`/getWaybillacceptDriver/${id}`)
export const listGoodsItem = (query: object) => get(`${UPKEEP}/listGoodsItem`, query)
export const waybillRelationSync = () => post(`${UPKEEP}/waybillRelationSync`)
export const waybillRoadPlan = () => post(`${UPKEEP}/waybillRoadPlan`)
export const zhuangcheSure = (body: object) => post(`${UPKEEP}/zhuangcheSure`, body)
export const zhuanghuoSure = (body: object) => post(`${UPKEEP}/zhuanghuoSure`, body)
export const zhuanghuoError = (id: Id) => post(UPKEEP + path`/zhuanghuoError/${id}`)
export const delWaybillaccept = (id: Id) => del(path`/express/express/waybillaccept/${id}`)
export const updateInfo = (body: object) => post('/express/express/order/updateInfo', body)
export const accitem = (body: object) =>
  post('/express/waybill/accitem/saveUpdateWaybillAccitem', body)
