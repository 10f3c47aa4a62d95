import { sum, sumOf, toNumber } from '@common/decimal'
import { REQUIREMENT, WORTH_A_TRUCK } from '@common/requirement'
import { WAYBILL, WAYBILL_LOADING_UNDER_REVIEW, WAYBILL_UNLOADED } from '@common/waybill'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { orderLines } from '../purchase/lines'
import { completeDelivery, notePublished } from '../purchase/progress'
import { purchaseOrders } from '../purchase/records'
import { goodsOf } from '../transport/publishing'
import { requirementsOf, type RequirementRecord } from '../transport/records'
import { waybills, type WaybillRecord } from './records'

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

const BEFORE_LOADING: number[] = [WAYBILL.awaitsLoading, ...WAYBILL_LOADING_UNDER_REVIEW]
export const TRIP_ENDED: number[] = [...WAYBILL_UNLOADED, WAYBILL.irregular]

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

/** What a requirement asks for; once no truck of it is still to be loaded, what its trucks took. */
function publishedBy(requirement: RequirementRecord, trips: WaybillRecord[]): Part[] {
  const own = trips.filter((trip) => trip.requireId === requirement.id)
  const isLoaded =
    requirement.status === REQUIREMENT.finished &&
    !own.some((trip) => BEFORE_LOADING.includes(trip.status))
  return isLoaded ? own.flatMap(loadedBy) : askedBy(requirement)
}

/**
 * Tells an order what is published of each line, so that the rest can be published again. Once no
 * more trucks will be dispatched and all have ended their trip, it takes in what has arrived. So does
 * a returned order, whose return may be undone.
 */
export function keepDelivery(context: Context, orderId: number) {
  const order = purchaseOrders.get(context, orderId)
  const requirements = requirementsOf(context, order)
  if (!requirements.length) return
  const trips = waybills.all(context, { purchaseOrderId: orderId })

  const published = requirements.flatMap((requirement) => publishedBy(requirement, trips))
  notePublished(context, order, (lineId) =>
    published.some((part) => part.lineId === lineId) ? weightOf(published, lineId) : undefined,
  )

  const isOver =
    requirements.every(({ status }) => status === REQUIREMENT.finished) &&
    trips.every(({ status }) => TRIP_ENDED.includes(status))
  if (!isOver) return
  const arrived = trips.flatMap(unloadedBy)
  // A correction that changes no weight must not reopen what was settled on these figures.
  const isCurrent = orderLines
    .of(context, order)
    .every((line) => toNumber(line.actualWeight) === weightOf(arrived, line.id))
  if (!isCurrent) completeDelivery(context, order, (lineId) => weightOf(arrived, lineId))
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
      refuse(`${goodsOf(line)}已重新发货，请先将新的运单改为异常，并完成派单`)
    }
  }
}
