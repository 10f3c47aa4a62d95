import { pick } from '@common/loose'
import type { RequirementFields } from '@common/requirement'
import {
  TRIP_ENDED,
  WAYBILL,
  WAYBILL_LOADING_UNDER_REVIEW,
  WAYBILL_ON_THE_TRUCK,
  WAYBILL_UNLOADED,
  type Evaluation,
  type Waybill,
  type WaybillFields,
  type WaybillTrack,
} from '@common/waybill'
import type { Call, Context } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, Kind, type Owned } from '../core/kind'

export const WAYBILL_PATHS = {
  list: '/express/express/jxcWaybill/selectWaybillList',
  detail: '/express/express/waybill/waybillaccept',
  verify: '/express/express/waybillVerify',
  edit: '/express/express/waybillaccept/updateWaybillAccept',
  rate: '/express/express/evaluate',
  receipt: '/express/express/remainReceive',
}

const PARTIES = [
  'pushCompany',
  'pushName',
  'pushTel',
  'publishDeliverTime',
  'shipperName',
  'shipperTel',
  'publishReceiveCompany',
  'consigneeName',
  'consigneeTel',
  'receiveFullAddress',
] as const

/** Who sends the goods and who gets them, and where. */
export const partiesOf = (requirement: RequirementFields) => pick(requirement, PARTIES)

interface StoredWaybill extends WaybillFields {
  /** As its requirement had them when the trip ended; absent until then. */
  parties?: ReturnType<typeof partiesOf>
}

export type WaybillRecord = Owned<StoredWaybill>

/** A waybill as replies hold it. */
export const waybillRow = ({ parties, ...waybill }: WaybillRecord): Waybill => waybill

export const waybills = new FirmKind<StoredWaybill>('waybill', {
  label: '运单',
  indexes: ['purchaseOrderId'],
  search: (waybill) => [
    waybill.id,
    waybill.driver,
    waybill.transportCompany,
    waybill.sysUserName,
    waybill.truckNum,
  ],
})

/**
 * What the figures of an order rest on. They are counted from all its trucks, which is too much for each
 * one whose address or names of goods are corrected.
 */
export const carriageOf = ({ status, itemList }: WaybillRecord) => [
  status,
  itemList.map((line) => [line.id, line.actualWeight, line.dischargeWeight, line.salesWeightNew]),
]

const { awaitsLoading, loadingReported, loadingRejected, loaded, departed, arrived } = WAYBILL
const { unloadingReported, unloadingRejected, unloaded, awaitsSignature, signed } = WAYBILL

/** Editing stands outside the table: it sets whichever state the user picks. */
export const waybillFlow = defineFlow(waybills, {
  load: { from: [awaitsLoading], to: loaded },
  passLoading: { from: WAYBILL_LOADING_UNDER_REVIEW, to: loaded },
  rejectLoading: { from: [loadingReported], to: loadingRejected },
  unload: { from: WAYBILL_ON_THE_TRUCK, to: unloaded },
  passUnloading: { from: [unloadingReported], to: unloaded },
  rejectUnloading: { from: [unloadingReported], to: unloadingRejected },
  rate: { from: [signed], refusal: '运单签收后才能评价' },

  // The steps of the driver and of the receiver.
  reportLoading: { from: [awaitsLoading, loadingRejected], to: loadingReported },
  depart: { from: [loaded], to: departed },
  arrive: { from: [departed], to: arrived },
  reportUnloading: { from: [arrived, unloadingRejected], to: unloadingReported },
  sign: { from: [unloaded, awaitsSignature], to: signed },
})

export const UNDER_WAY: number[] = Object.values(WAYBILL).filter(
  (status) => !TRIP_ENDED.includes(status),
)

export const isUnderWay = ({ status }: WaybillRecord) => UNDER_WAY.includes(status)

/** Its goods have been signed for, under the names that they had then. */
export const isSigned = (waybill: WaybillRecord) =>
  WAYBILL_UNLOADED.includes(waybill.status) && !waybillFlow.allows(waybill, 'sign')

export type Step = Parameters<typeof waybillFlow.move>[2]

type TrackFields = Omit<WaybillTrack, 'createTime'>

export const tracks = new Kind<TrackFields & { waybillId: number }>('waybillTrack', {
  label: '运单记录',
  indexes: ['waybillId'],
})

/** Adds a row to the waybill's track, in the caller's name unless `details` gives another. */
export const track = (
  call: Call,
  { id }: WaybillRecord,
  operation: number,
  details?: Partial<TrackFields>,
) => tracks.insert(call, { waybillId: id, operation, operatorName: call.user.nickName, ...details })

export const trackOf = (context: Context, { id }: WaybillRecord) =>
  tracks.all(context, { waybillId: id }, { descending: true })

export const evaluations = new FirmKind<Evaluation & { waybillId: number }>('evaluation', {
  label: '评价',
  indexes: ['waybillId'],
})
