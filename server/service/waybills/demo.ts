/*
 * Gives one actor a set of steps bound to one waybill id, so that a trip can be played through
 * from loading to rating. The office's steps are posted through the actor and so meet the same
 * routes and forms as any other request. The driver's steps and the signature work on the records
 * directly, with the actor's `call`. A step that needs the waybill or its requirement reads it
 * again when it is taken, so it sees what earlier steps have changed; the caller has to take the
 * steps in an order that the flow allows.
 */
import { timestamp } from '@common/days'
import type { Figure } from '@common/decimal'
import { splitFiles } from '@common/files'
import { OPERATION, type Waybill, type WaybillDetail } from '@common/waybill'
import type { Actor } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { requirements } from '../transport/records'
import { signWaybill } from './receipts'
import { track, WAYBILL_PATHS as PATHS, waybillFlow, waybills, type Step } from './records'
import { readLoading, readUnloading } from './steps'

/** Tonnes for the lines in their order; a line without an entry is left out. */
type Weights = (Figure | undefined)[]

/**
 * Pairs lines and weights by position. The test is for undefined, so a weight of 0 stays: three
 * lines with [30, undefined, 0] give the first with 30 and the third with 0.
 */
const given = <Line>(lines: Line[], weights: Weights) =>
  lines.flatMap((line, at) => (weights[at] === undefined ? [] : { line, weight: weights[at] }))

/** The steps of one waybill, for seeds and tests. */
export function tripOf(actor: Actor, id: number) {
  const { call } = actor
  // A function and not a value: a record kept from the start would be out of date after the first
  // step.
  const stored = () => waybills.own(call, id)
  const requirement = () => requirements.get(call, stored().requireId)
  const verify = (operation: string, body: object) =>
    actor.post(`${PATHS.verify}/${operation}`, { id, ...body })

  // Lines are taken from the requirement and named by `externalCode`, as `loadingForm` wants them;
  // `unloading` names the waybill's own lines by `id` instead.
  const loading = (weights: Weights) => ({
    deliverImages: DEMO_FILES.weighingSlip,
    deliveryTime: timestamp(),
    itemList: given(requirement().itemList, weights).map(({ line, weight }) => ({
      externalCode: line.externalCode,
      actualWeight: weight,
    })),
  })

  const unloading = (weights: Weights) => ({
    dischargeImages: DEMO_FILES.weighingSlip,
    dischargeTime: timestamp(),
    itemList: given(stored().itemList, weights).map(({ line, weight }) => ({
      id: line.id,
      dischargeWeight: weight,
    })),
  })

  /** No call of this app takes the driver's steps, so they are taken on the flow itself. */
  function drive(step: Step, operation: number, changes: Partial<Waybill> = {}) {
    // The move comes first, so a step that the flow refuses leaves no entry in the track, and the
    // entry is made for the waybill that the move returns.
    const waybill = waybillFlow.move(call, stored(), step, changes)
    const fileUrlList = splitFiles(changes.deliverImages ?? changes.dischargeImages)
    track(call, waybill, operation, { operatorName: waybill.driver, fileUrlList })
  }

  return {
    id,
    read: () => actor.get<Required<WaybillDetail>>(`${PATHS.detail}/${id}`),
    // `changes` is spread last, so a caller can replace any field of the filled form, even the
    // whole `itemList`.
    load: (weights: Weights, changes?: object) =>
      verify('entruckApplyAndPass', { ...loading(weights), ...changes }),
    passLoading: (weights: Weights) => verify('entruckAgree', loading(weights)),
    rejectLoading: (remark?: string) => verify('entruckReject', { remark }),
    unload: (weights: Weights, changes?: object) =>
      verify('unloadApplyAndPass', { ...unloading(weights), ...changes }),
    passUnloading: (weights: Weights) => verify('unloadAgree', unloading(weights)),
    rejectUnloading: (remark?: string) => verify('unloadReject', { remark }),
    // The form wants a state and an entry for each line, so the whole stored waybill is sent, with
    // the changes laid over it. With `{ status }` alone, times and weights go back as they were.
    edit: (changes: Partial<Waybill>) => actor.post(PATHS.edit, { ...stored(), ...changes }),
    rate: (starStatus: number, content = '') =>
      actor.post(PATHS.rate, { waybillId: id, starStatus, content }),

    reportLoading: (weights: Weights) =>
      drive(
        'reportLoading',
        OPERATION.loadingReported,
        readLoading(call, stored(), loading(weights)),
      ),
    depart: () => drive('depart', OPERATION.departed),
    arrive: () => drive('arrive', OPERATION.arrived),
    reportUnloading: (weights: Weights) =>
      drive(
        'reportUnloading',
        OPERATION.unloadingReported,
        readUnloading(stored(), unloading(weights)),
      ),
    // Signs without an address or a page, in the name of the requirement's consignee.
    sign: () => signWaybill(call, stored(), requirement().consigneeName),
  }
}

export type Trip = ReturnType<typeof tripOf>
