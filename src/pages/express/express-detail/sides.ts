/*
 * Describes loading and unloading as two objects of one shape, so that the same confirmation form
 * can serve both. The rows and the proof are built from the waybill's detail by start, a later
 * detail is merged into them by the optional follow, and send turns the filled form into a
 * request. The status decides which call send makes: one agrees to a report under review, the
 * other applies and passes in one go.
 */
import { toNumber, type Figure } from '@common/decimal'
import { pick, sameId } from '@common/loose'
import type { ApiResult } from '@common/protocol'
import {
  WAYBILL,
  WAYBILL_LOADING_UNDER_REVIEW,
  type LoadableItem,
  type TruckWeight,
  type Waybill,
  type WaybillAccitem,
  type WaybillDetail,
} from '@common/waybill'
import {
  entruckAgree,
  entruckApplyAndPass,
  unloadAgree,
  unloadApplyAndPass,
} from '@/api/waybill/waybillaccept'

interface Row<Line> {
  line: Line
  /** The weight that is known. */
  basis: Figure
  /** The one to confirm. */
  typed: Figure
}

export interface Confirmation<Line> {
  rows: Row<Line>[]
  proof: string
  time: string
}

/** All that the confirmations of loading and of unloading differ in. */
export interface CarriageSide<Line> {
  name: '装货' | '卸货'
  /** The same, said of the truck. */
  verb: '装车' | '卸车'
  weight: TruckWeight
  basisLabel: string
  needsWeights: boolean
  /**
   * The time is left for the caller to add, since neither side derives it from the detail.
   */
  start(detail: WaybillDetail): Omit<Confirmation<Line>, 'time'>
  /** Takes in what has been corrected since, and leaves what the user has typed. */
  follow?(rows: Row<Line>[], detail: WaybillDetail): void
  send(waybill: Waybill, form: Confirmation<Line>): Promise<ApiResult>
}

const LOADED_FIELDS = [
  'goodsCate',
  'goodsMaterial',
  'goodsSteelmill',
  'goodsSpec',
  'goodsSkuId',
  'publishWeight',
  'externalCode',
  'thirdSkuId',
] as const

export const LOADING: CarriageSide<LoadableItem> = {
  name: '装货',
  verb: '装车',
  weight: 'actualWeight',
  basisLabel: '合同重量：',
  needsWeights: true,

  // The weight to confirm starts empty, so the contract weight stands beside it as the basis and
  // is not taken over by itself.
  start: ({ model, requireItem = [] }) => ({
    rows: requireItem.map((line) => ({ line, basis: line.publishWeight, typed: '' })),
    proof: model.deliverImages ?? '',
  }),

  send({ id, status, driverId, truckNum }, { rows, proof, time }) {
    const itemList = rows.map(({ line, typed }) => ({
      ...pick(line, LOADED_FIELDS),
      waybillId: line.expressOrderId,
      acceptId: id,
      driverId,
      truckNum,
      actualWeight: typed,
    }))
    const confirm = WAYBILL_LOADING_UNDER_REVIEW.includes(status)
      ? entruckAgree
      : entruckApplyAndPass
    return confirm({ id, isPass: 1, itemList, deliverImages: proof, deliveryTime: time })
  },
}

/** What the user has typed is text, even where that is the weight that stood there. */
const isUntouched = ({ basis, typed }: Row<unknown>) => typed === basis

export const UNLOADING: CarriageSide<WaybillAccitem> = {
  name: '卸货',
  verb: '卸车',
  weight: 'dischargeWeight',
  basisLabel: '装车重量：',
  needsWeights: false,

  // Both weights start as the very same value, which is what marks a row as untouched. If the
  // loaded weight is the number 30 and the user types 30, the text '30' is not strictly equal to
  // it, and the row counts as typed.
  start: ({ model, itemList = [] }) => ({
    rows: itemList.map((line) => ({
      line,
      basis: line.actualWeight,
      typed: line.actualWeight,
    })),
    proof: model.dischargeImages ?? '',
  }),

  follow(rows, { itemList = [] }) {
    for (const row of rows) {
      const line = itemList.find(({ id }) => sameId(id, row.line.id))
      // A row whose line is not in the new detail stays as it is.
      if (!line) continue
      // This has to come before the basis is replaced, because the test compares the two. When a
      // loaded weight changes from 30 to 31, an untouched row becomes 31 in both, while a row
      // typed as '29.5' keeps that and gets 31 as its basis.
      if (isUntouched(row)) row.typed = line.actualWeight
      row.basis = line.actualWeight
    }
  },

  send({ id, status }, { rows, proof, time }) {
    const itemList = rows.map(({ line, typed }) => ({ id: line.id, dischargeWeight: typed }))
    const untouched = rows.filter(isUntouched)
    // Maps the line ids of the untouched rows to the weights they showed, as numbers. It goes
    // along as a second argument, apart from the body.
    const shown = Object.fromEntries(untouched.map((row) => [row.line.id, toNumber(row.basis)]))
    const confirm = status === WAYBILL.unloadingReported ? unloadAgree : unloadApplyAndPass
    return confirm({ id, isPass: 1, itemList, dischargeImages: proof, dischargeTime: time }, shown)
  },
}
