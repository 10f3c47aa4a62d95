import { APPROVAL } from '@common/approval'
import type { Figure } from '@common/decimal'
import type { PurchaseOrder } from '@common/purchase-order'
import type { ReturnPart } from '@common/purchase-return'
import { PEOPLE } from '../account/seed'
import { demoReview, type ReviewStatus } from '../approvals/review-demo'
import type { Actor, Demo } from '../core/demo'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf } from '../waybills/demo'
import { RETURN_PATHS as PATHS, returns } from './records'

// Short and surplus deliveries and their returns for seeds and tests, through the service's own
// operations. Weights and adjustments are given for the order's lines, in their order.

/** One truck brings the whole order. It loads what was ordered, unless `loaded` says otherwise. */
export async function demoUnevenDelivery(
  actor: Actor,
  order: PurchaseOrder,
  unloaded: Figure[],
  loaded = order.itemList.map((line) => line.preWeight),
) {
  const [requireId] = await demoPublish(actor, order)
  const trip = tripOf(actor, await demoDispatch(actor, requireId))
  await trip.load(loaded)
  await trip.unload(unloaded)
  await demoFinish(actor, requireId)
  return trip
}

export async function demoAdjust(actor: Actor, retrieveId: number, adjustments: Figure[]) {
  const lineIds = returns.get(actor.call, retrieveId).lines.map((line) => line.id)
  for (const [side, operation] of [
    [PATHS.returned, 'updatePurchaseOrder'],
    [PATHS.replenished, 'updatePurchasesteelPurchaseReplenishes'],
  ]) {
    const parts = await actor.get<ReturnPart[]>(`${side}/list`, { retrieveId })
    for (const line of parts.flatMap((part) => part.steelItemList)) {
      line.sdjustPrice = adjustments[lineIds.indexOf(line.id)]
    }
    await actor.post(`${PATHS.returned}/${operation}`, parts)
  }
}

/** Makes a delivered order's return and takes it to `status`; answers its `id` and its approval. */
export async function demoReturn(
  demo: Demo,
  order: { id: number },
  status: ReviewStatus,
  adjustments: Figure[] = [],
) {
  const trader = demo.as(PEOPLE.trader)
  const { id } = await trader.post<{ id: number }>(`${PATHS.fromWaybills}/${order.id}`)
  if (adjustments.length) await demoAdjust(trader, id, adjustments)
  return demoReview(demo, APPROVAL.purchaseReturn, id, status)
}
