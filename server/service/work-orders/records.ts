/*
 * Declares the two kinds of record behind work orders, and the steps an order may take. An order
 * holds its present state alone; what happened to it is kept apart, tied to it by `orderId`.
 */
import { WORK_ORDER, WORK_ORDER_OPEN, type WorkOrderItem } from '@common/work-order'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'

interface OrderFields {
  status: number
  title: string
  orderLever: number
  accepStatus: number
  content: string
  /** User ids. */
  acceptors: number[]
}

export type StoredOrder = Owned<OrderFields>
export type Entry = Pick<WorkOrderItem, 'itemType' | 'content' | 'eventType' | 'accepUserName'>

export const workOrders = new FirmKind<OrderFields>('workOrder', { label: '工单' })

/** Replies and events; an entry's handler is its author. */
export const history = new FirmKind<Entry & { orderId: number }>('workOrderItem', {
  label: '工单记录',
  indexes: ['orderId'],
})

/**
 * Shared by the three steps, so a closed order refuses each with the same words.
 */
const whileOpen = { from: WORK_ORDER_OPEN, refusal: '工单已关闭' }

export const flow = defineFlow(workOrders, {
  reply: whileOpen,
  assign: { ...whileOpen, to: WORK_ORDER.assigned },
  close: { ...whileOpen, to: WORK_ORDER.closed },
})
