import { UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import type { Call, Context } from '../core/call'
import { refuse } from '../core/reply'
import { orderLines, withActuals } from './lines'
import { purchaseOrderFlow, purchaseOrders, type PurchaseOrderRecord } from './records'

// How other areas move an order on.

/** The firm's own order, if its delivery may be published now. */
export function deliverableOrder(call: Call, id: unknown): PurchaseOrderRecord {
  const order = purchaseOrders.own(call, id)
  purchaseOrderFlow.check(call, order, 'publish')
  return order
}

/**
 * More goods are to come, or none have come after all: until the delivery is complete, the ordered
 * weights count, for the order's credits too.
 */
export function awaitMore(context: Context, order: { id: number }) {
  const lines = orderLines.of(context, order)
  if (lines.some((line) => line.actualWeight)) {
    const unknown = { actualWeight: undefined, actualTotalPrice: undefined }
    orderLines.save(
      context,
      order,
      lines.map((line) => ({ ...line, ...unknown })),
    )
  }
  purchaseOrderFlow.advance(context, order, 'awaitMore')
}

/**
 * All waybills are closed; `weightOf` answers the tonnes that arrived of a line. An order that was
 * reopened or moved by hand meanwhile takes the figures and keeps its state.
 */
export function completeDelivery(
  context: Context,
  { id }: { id: number },
  weightOf: (lineId: number) => number,
) {
  const order = purchaseOrders.get(context, id)
  // If that approval were rejected, the order would wait again for goods that have already come.
  if (order.examineStatus === UNDER_MODIFICATION_APPROVAL) {
    refuse('采购单正在修改审批中，请审批结束后再操作')
  }
  const lines = orderLines.of(context, order).map((line) => withActuals(line, weightOf(line.id)))
  if (!lines.some((line) => line.actualWeight)) return awaitMore(context, order)

  const { actualWeight } = orderLines.save(context, order, lines)
  purchaseOrders.update(context, order, {
    isSaleClosed: order.isSaleClosed && actualWeight <= order.actualWeight,
  })
  purchaseOrderFlow.advance(context, order, 'delivered')
}

/** `weightOf` answers the tonnes of a line that are given to carriers; undefined until some are. */
export function notePublished(
  context: Context,
  order: { id: number },
  weightOf: (lineId: number) => number | undefined,
) {
  const lines = orderLines
    .of(context, order)
    .map((line) => ({ ...line, publishedWeight: weightOf(line.id) }))
  orderLines.save(context, order, lines)
}
