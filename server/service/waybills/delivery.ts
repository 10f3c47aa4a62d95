import { sumOf, toNumber } from '@common/decimal'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REQUIREMENT } from '@common/requirement'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { orderLines } from '../purchase/lines'
import { completeDelivery } from '../purchase/progress'
import { orderFlow, orders } from '../purchase/records'
import { requirementsOf } from '../transport/records'
import { WAYBILL_UNLOADED, waybills } from './records'

/**
 * Once no more trucks will be dispatched and all are unloaded, gives the purchase order what has
 * arrived. Called after each step that may be the last, and after each correction. The trucks of
 * a returned order can still be closed, but it takes nothing in.
 */
export function settleDelivery(call: Call, { purchaseOrderId }: { purchaseOrderId: number }) {
  const order = orders.get(call, purchaseOrderId)
  const trips = waybills.all(call, { purchaseOrderId: order.id })
  const isOver =
    requirementsOf(call, order).every(({ status }) => status === REQUIREMENT.finished) &&
    trips.every(({ status }) => WAYBILL_UNLOADED.includes(status))
  if (!isOver || order.status === PURCHASE_ORDER.returned) return
  if (!trips.some((trip) => trip.dischargeWeight)) refuse('采购单的卸车总量不能为0')

  // By the order's line, not by its goods: the same goods may stand on two lines at two prices.
  const carried = trips.flatMap((trip) => trip.itemList)
  const arrivedOf = (lineId: number) =>
    sumOf(
      carried.filter(({ externalCode }) => externalCode === lineId),
      (line) => line.dischargeWeight,
    )

  // A correction that changes no weight must not reopen what was settled on these figures.
  const isCurrent = orderLines
    .of(call, order)
    .every((line) => toNumber(line.actualWeight) === arrivedOf(line.id))
  if (!isCurrent || orderFlow.allows(order, 'delivered')) {
    completeDelivery(call, order.id, arrivedOf)
  }
}
