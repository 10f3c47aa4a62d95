import { sum, sumOf, toNumber } from '@common/decimal'
import { goodsName } from '@common/goods-line'
import { REQUIREMENT, WORTH_A_TRUCK } from '@common/requirement'
import {
  TRIP_ENDED,
  WAYBILL,
  WAYBILL_LOADING_UNDER_REVIEW,
  WAYBILL_UNLOADED,
} from '@common/waybill'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { savedAlong } from '../core/saves'
import { orderLines } from '../purchase/lines'
import { completeDelivery, notePublished } from '../purchase/progress'
import { purchaseOrders } from '../purchase/records'
import {
  completed,
  requirementFlow,
  requirements,
  requirementsOf,
  type RequirementRecord,
} from '../transport/records'
import { isUnderWay, waybills, type WaybillRecord } from './records'

// What an order's requirements and trucks tell it: how much of each line is published, and in the
// end how much has arrived. It is counted by the line, not by the goods: the same goods may stand
// on two lines at two prices.

interface Part {
  lineId: number
  weight: number
}

const weightOf = (parts: Part[], lineId: number) =>
  sumOf(
    parts.filter((part) => part.lineId === lineId),
    (part) => part.weight,
  )

export const BEFORE_LOADING: number[] = [WAYBILL.awaitsLoading, ...WAYBILL_LOADING_UNDER_REVIEW]

const unloadedBy = ({ status, itemList }: WaybillRecord): Part[] =>
  itemList.map((line) => ({
    lineId: line.externalCode,
    weight: WAYBILL_UNLOADED.includes(status) ? toNumber(line.dischargeWeight) : 0,
  }))

/** The trip has ended without unloading anything, so it took nothing along, whatever was loaded. */
const cameToNothing = (trip: WaybillRecord) =>
  TRIP_ENDED.includes(trip.status) && !sumOf(unloadedBy(trip), (part) => part.weight)

function loadedBy(trip: WaybillRecord): Part[] {
  const unloaded = unloadedBy(trip)
  if (cameToNothing(trip)) return unloaded
  return trip.itemList.map((line, at) => ({
    lineId: line.externalCode,
    weight: toNumber(line.actualWeight) || unloaded[at].weight,
  }))
}

const askedBy = ({ itemList }: RequirementRecord): Part[] =>
  itemList.map((item) => ({
    lineId: item.externalCode,
    weight: toNumber(item.publishWeight),
  }))

/** What its order is told of a requirement; nothing of the address or the names of the goods. */
export const demandOf = (requirement: RequirementRecord) => [
  requirement.status,
  askedBy(requirement),
]

const tripsFor = ({ id }: RequirementRecord, trips: WaybillRecord[]) =>
  trips.filter((trip) => trip.requireId === id)

/** No truck of it is still to be loaded. */
const isLoaded = (requirement: RequirementRecord, trips: WaybillRecord[]) =>
  requirement.status === REQUIREMENT.finished &&
  !tripsFor(requirement, trips).some((trip) => BEFORE_LOADING.includes(trip.status))

/**
 * All that it was to bring has come, and no truck will follow. `awaited` are the ids of the requirements
 * with a truck under way.
 */
export const isDelivered = ({ id, status }: RequirementRecord, awaited: number[]) =>
  status === REQUIREMENT.finished && !awaited.includes(id)

/** What a requirement asks for; once it is loaded, what its trucks took. */
const publishedBy = (requirement: RequirementRecord, trips: WaybillRecord[]): Part[] =>
  isLoaded(requirement, trips)
    ? tripsFor(requirement, trips).flatMap(loadedBy)
    : askedBy(requirement)

/**
 * Tells an order what is published of each line, so that the rest can be published again. Once no
 * more trucks will be dispatched and all have ended their trip, it takes in what has arrived. So does
 * a returned order, whose return may be undone.
 */
export function keepDelivery(context: Context, { purchaseOrderId }: { purchaseOrderId: number }) {
  const order = purchaseOrders.get(context, purchaseOrderId)
  const all = requirementsOf(context, order)
  if (!all.length) return
  const trips = waybills.all(context, { purchaseOrderId })

  const published = all.flatMap((requirement) => publishedBy(requirement, trips))
  notePublished(context, order, (lineId) =>
    published.some((part) => part.lineId === lineId) ? weightOf(published, lineId) : undefined,
  )

  const awaited = trips.filter(isUnderWay).map((trip) => trip.requireId)
  if (!all.every((requirement) => isDelivered(requirement, awaited))) return
  const arrived = trips.flatMap(unloadedBy)
  // A correction that changes no weight must not reopen what was settled on these figures.
  const isCurrent = orderLines
    .of(context, order)
    .every((line) => toNumber(line.actualWeight) === weightOf(arrived, line.id))
  if (!isCurrent) completeDelivery(context, order, (lineId) => weightOf(arrived, lineId))
}

/**
 * A line that is cut after it was published whole asks for its transport to be cut too, by a
 * `publishedWeight` that differs from what is published. One requirement can follow; between several,
 * or once its trucks are loaded, nobody but the user can tell what to leave out.
 */
export function keepToCutOrder(context: Context, order: { id: number }) {
  const all = requirementsOf(context, order)
  if (!all.length) return
  const trips = waybills.all(context, { purchaseOrderId: order.id })
  const published = all.flatMap((requirement) => publishedBy(requirement, trips))
  const cut = orderLines
    .of(context, order)
    .filter((line) => toNumber(line.publishedWeight) !== weightOf(published, line.id))
  if (!cut.length) return

  const isCarriedOnce = (lineId: number) =>
    published.filter((part) => part.lineId === lineId && part.weight).length === 1
  for (const requirement of all.filter((one) => !isLoaded(one, trips))) {
    const itemList = requirement.itemList.map((item) => {
      const line = cut.find(({ id }) => id === item.externalCode)
      const follows = line && toNumber(item.publishWeight) && isCarriedOnce(line.id)
      return follows ? { ...item, publishWeight: line.preWeight } : item
    })
    const changed = completed({ ...requirement, itemList })
    savedAlong(context, requirement.id, () => requirements.update(context, requirement, changed))
  }
  keepDelivery(context, { purchaseOrderId: order.id })
}

/**
 * A trip that came to nothing has given its goods back. Once they are published again, a correction
 * cannot put them on its truck too, or they would arrive and be owed twice.
 */
export function checkNotCarriedTwice(context: Context, before: WaybillRecord, now: WaybillRecord) {
  if (!cameToNothing(before) || cameToNothing(now)) return
  const order = purchaseOrders.get(context, now.purchaseOrderId)
  const trips = waybills.all(context, { purchaseOrderId: order.id })
  const deliveries = requirementsOf(context, order).map((requirement) => ({
    asked: askedBy(requirement),
    taken: publishedBy(requirement, trips),
  }))
  for (const line of orderLines.of(context, order)) {
    // Trucks may weigh more than was asked for, but that is no second delivery.
    const weights = deliveries.map(({ asked, taken }) =>
      Math.min(weightOf(asked, line.id), weightOf(taken, line.id)),
    )
    const isPublishedAgain = weights.filter(Boolean).length > 1
    if (isPublishedAgain && sum([...weights, -toNumber(line.preWeight)]) >= WORTH_A_TRUCK) {
      refuse(`${goodsName(line)}已重新发货，请先将新的运单改为异常，并完成派单`)
    }
  }
}

const isAnyToLoad = (context: Context, { purchaseOrderId, requireId }: WaybillRecord) =>
  waybills.count(context, { purchaseOrderId, requireId, status: BEFORE_LOADING }) > 0

/**
 * What a truck leaves behind can only be published again once the others are loaded. Until then its
 * requirement takes a truck in its place, even if the dispatch was finished.
 */
export function allowReplacement(context: Context, before: WaybillRecord, now: WaybillRecord) {
  if (cameToNothing(before) || !cameToNothing(now) || !isAnyToLoad(context, now)) return
  requirementFlow.advance(context, { id: now.requireId }, 'reopen', { finishesItself: true })
}

/** Nobody would think of finishing a dispatch a second time, and the order would wait for that. */
export function finishReopened(context: Context, trip: WaybillRecord) {
  const requirement = requirements.get(context, trip.requireId)
  if (!requirement.finishesItself || isAnyToLoad(context, trip)) return
  requirementFlow.advance(context, requirement, 'finish')
}
