import type { Check } from './check'
import { toNumber, type Figure } from './decimal'
import { goodsName, type GoodsNames } from './goods-line'
import { MOST_ON_A_TRUCK } from './limits'
import type { Id } from './protocol'
import type { PurchaseOrder } from './purchase-order'
import type { RequireItem, Requirement } from './requirement'

type Goods = Omit<RequireItem, 'publishWeight' | 'remark'>

/** A goods line on one truck. Weights are in tonnes, and null until they are reported. */
export interface WaybillAccitem extends Goods {
  id: number
  /** What the requirement asks of all its trucks together. */
  preWeight: number
  actualWeight: Figure
  dischargeWeight: Figure
  /** What an approved offset has agreed to sell in place of the unloaded weight. */
  salesWeightNew?: Figure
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
  /** The goods' number in another system; passed through. */
  thirdSkuId?: Id | null
}

export interface WaybillDetail {
  model: Waybill
  require?: Requirement
  orderInfo?: Pick<Requirement, 'pushCompany' | 'pushName' | 'pushTel' | 'publishReceiveCompany'>
  /** From a service that plans routes; the distance is in metres. */
  orderPlan?: { totalDistance: number }
  itemList?: WaybillAccitem[]
  /** What can be loaded: without these, no loading can be confirmed. */
  requireItem: LoadableItem[]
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

export interface GivenEvaluation extends Omit<Evaluation, 'image'> {
  image: string[] | string | null
  createTime?: string
}

/** The states of a waybill. */
export const WAYBILL = {
  awaitsLoading: 1,
  loadingReported: 2,
  loaded: 3,
  loadingRejected: 4,
  departed: 5,
  arrived: 6,
  unloadingReported: 7,
  unloaded: 8,
  unloadingRejected: 9,
  signed: 10,
  awaitsSignature: 11,
  irregular: 12,
  rated: 13,
  ratedByCarrier: 14,
  ratedByDriver: 15,
  ratedByBoth: 16,
} as const

type WaybillTone = 'primary' | 'success' | 'info' | 'danger'

export const WAYBILL_STATES: [status: number, label: string, tone: WaybillTone][] = [
  [WAYBILL.awaitsLoading, '待装货', 'danger'],
  [WAYBILL.loadingReported, '已装货待审核', 'primary'],
  [WAYBILL.loaded, '装货审核通过', 'info'],
  [WAYBILL.loadingRejected, '装货审核驳回', 'danger'],
  [WAYBILL.departed, '已发车', 'primary'],
  [WAYBILL.arrived, '已到达', 'success'],
  [WAYBILL.unloadingReported, '已卸货待审核', 'primary'],
  [WAYBILL.unloaded, '卸货审核通过', 'info'],
  [WAYBILL.unloadingRejected, '卸货审核驳回', 'danger'],
  [WAYBILL.signed, '已签收', 'success'],
  [WAYBILL.awaitsSignature, '待签收', 'primary'],
  [WAYBILL.irregular, '异常', 'danger'],
  [WAYBILL.rated, '已评价', 'info'],
  [WAYBILL.ratedByCarrier, '承运商已评价', 'info'],
  [WAYBILL.ratedByDriver, '司机已评价', 'info'],
  [WAYBILL.ratedByBoth, '双方已评价', 'info'],
]

export function waybillState(status: number) {
  const state = WAYBILL_STATES.find(([known]) => known === status)
  return state && { label: state[1], tone: state[2] }
}

/** The driver has reported the loading, and it has not passed yet. */
export const WAYBILL_LOADING_UNDER_REVIEW: number[] = [
  WAYBILL.loadingReported,
  WAYBILL.loadingRejected,
]

/** The goods are on the truck, and nobody has reported their unloading. */
export const WAYBILL_ON_THE_TRUCK: number[] = [
  WAYBILL.loaded,
  WAYBILL.loadingRejected,
  WAYBILL.departed,
  WAYBILL.arrived,
]

/** The unloaded weights are final. */
export const WAYBILL_UNLOADED: number[] = [
  WAYBILL.unloaded,
  WAYBILL.awaitsSignature,
  WAYBILL.signed,
  WAYBILL.rated,
  WAYBILL.ratedByCarrier,
  WAYBILL.ratedByDriver,
  WAYBILL.ratedByBoth,
]

/** An irregular trip has carried nothing. */
export const TRIP_ENDED: number[] = [...WAYBILL_UNLOADED, WAYBILL.irregular]

const CARRIES_NOTHING: number[] = [WAYBILL.awaitsLoading, WAYBILL.irregular]

/** Some services list a truck's goods only once they are loaded. Later, sent without them, it would lose them. */
export const mayLackGoods = ({ status, actualWeight }: Pick<Waybill, 'status' | 'actualWeight'>) =>
  CARRIES_NOTHING.includes(status) && !toNumber(actualWeight)

export const FINISH_DISPATCH = '货已到齐的，请先在“运输需求”中点击“完成派单”'

/**
 * Goods of the order have come and no truck is under way, but nobody has finished the dispatch. Perhaps more
 * trucks will follow; perhaps that was forgotten.
 */
export const isDispatchLeftOpen = (
  { actualWeight }: Pick<PurchaseOrder, 'actualWeight'>,
  trips: Pick<Waybill, 'status' | 'dischargeWeight'>[],
) =>
  // Known once the dispatch was finished; the order was set back by hand then.
  !toNumber(actualWeight) &&
  trips.every((trip) => TRIP_ENDED.includes(trip.status)) &&
  trips.some((trip) => WAYBILL_UNLOADED.includes(trip.status) && toNumber(trip.dischargeWeight) > 0)

const AT_ITS_DESTINATION: number[] = [
  WAYBILL.arrived,
  WAYBILL.unloadingReported,
  WAYBILL.unloadingRejected,
  ...WAYBILL_UNLOADED,
]

/** An irregular trip has none: it carried nothing. */
export const needsDischargeTime = (status: number) => AT_ITS_DESTINATION.includes(status)

/** What a row of a waybill's track tells of. */
export const OPERATION = {
  created: 1,
  edited: 2,
  deleted: 3,
  reachedLoading: 4,
  loadingReported: 5,
  loadingPassed: 6,
  loadingRejected: 7,
  loadingReportedAgain: 8,
  departed: 9,
  arrived: 10,
  unloadingReported: 11,
  unloadingPassed: 12,
  unloadingRejected: 13,
  unloadingReportedAgain: 14,
  signed: 15,
  leftLoading: 20,
  nearingDestination: 21,
} as const

const WEIGHT_NAMES = { actualWeight: '装车重量', dischargeWeight: '卸车重量' }
export type TruckWeight = keyof typeof WEIGHT_NAMES

export const truckWeightName = (line: GoodsNames, which: TruckWeight) =>
  `${goodsName(line)}的${WEIGHT_NAMES[which]}`

/** What holds for a line's weight on a truck, on its forms and in the service. */
export function truckWeightChecks(line: GoodsNames, which: TruckWeight, tonnes: Figure): Check[] {
  const name = truckWeightName(line, which)
  return [
    [!Number.isNaN(tonnes) && toNumber(tonnes) >= 0, `${name}须为不小于0的数字`],
    [toNumber(tonnes) <= MOST_ON_A_TRUCK, `${name}不能超过${MOST_ON_A_TRUCK}吨`],
  ]
}

export const MOST_RATING_FILES = 9
