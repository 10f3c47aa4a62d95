import { UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import { roundWeight } from '@common/decimal'
import { READY_TO_SETTLE } from '@common/purchase-order'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { orderLines, withActuals } from './lines'
import { orderFlow, orders, type Order } from './records'

// How other areas move an order on.

/** The firm's own order, if its delivery may be published now. */
export function deliverableOrder(call: Call, id: unknown): Order {
  const order = orders.own(call, id)
  orderFlow.check(call, order, 'publish')
  return order
}

/**
 * The last waybill is unloaded; `weightOf` answers the tonnes that arrived of a line. An order
 * that was reopened or moved by hand meanwhile takes the figures and keeps its state.
 */
export function completeDelivery(call: Call, id: unknown, weightOf: (lineId: number) => number) {
  const order = orders.own(call, id)
  // If that approval were rejected, the order would wait again for goods that have already come.
  if (order.examineStatus === UNDER_MODIFICATION_APPROVAL) {
    refuse('采购单正在修改审批中，请审批结束后再操作')
  }
  const lines = orderLines
    .of(call, order)
    .map((line) => withActuals(line, roundWeight(weightOf(line.id))))
  const { actualWeight } = orderLines.save(call, order, lines)
  orderFlow.advance(call, order, 'delivered')
  return orders.update(call, order, {
    isSaleClosed: order.isSaleClosed && actualWeight <= order.actualWeight,
    offsetStatus: READY_TO_SETTLE,
    retrieveStatus: READY_TO_SETTLE,
  })
}

/** `weightOf` answers the tonnes of a line that are given to carriers; nothing until some are. */
export function notePublished(
  call: Call,
  order: { id: number },
  weightOf: (lineId: number) => number | undefined,
) {
  const lines = orderLines
    .of(call, order)
    .map((line) => ({ ...line, publishedWeight: weightOf(line.id) }))
  orderLines.save(call, order, lines)
}
