import type { Check } from './check'
import type { Id } from './protocol'

export const WORK_ORDER = { unassigned: 0, assigned: 1, closed: 2 } as const
export const WORK_ORDER_OPEN = [WORK_ORDER.unassigned, WORK_ORDER.assigned]

/** `accepStatus`: whether those who are to take the order on are named when it is raised. */
export const WORK_ORDER_PROBLEM = { named: 1, open: 2 } as const

/** `itemType` of an entry of the history, and `eventType` of an event. */
export const WORK_ORDER_ITEM = { reply: 1, event: 2 } as const
export const WORK_ORDER_EVENT = { created: 1, assigned: 2, closed: 3 } as const

export interface Acceptor {
  userId: Id
  nickName: string
}

export interface NewWorkOrder {
  title: string
  /** The urgency. */
  orderLever: number | null
  accepStatus: number | null
  /** HTML. */
  content: string
  userNameVos: Acceptor[]
}

export interface WorkOrder extends NewWorkOrder {
  id: Id
  status: number
  sysUserName: string
  avatarUrl: string
  createTime: string
}

export interface WorkOrderItem {
  orderId: Id
  itemType: number
  /** A reply's HTML. */
  content?: string | null
  eventType?: number
  /** The names of those whom an assignment added. */
  accepUserName?: string
  sysUserId: Id
  sysUserName: string
  avatarUrl: string
  createTime: string
}

export const workOrderChecks = (
  order: Pick<NewWorkOrder, 'title' | 'orderLever' | 'accepStatus'> & { userNameVos: unknown[] },
): Check[] => [
  [order.title.trim(), '标题不能为空'],
  [order.orderLever !== null, '请选择紧急程度'],
  [order.accepStatus !== null, '请选择问题类型'],
  [order.accepStatus !== WORK_ORDER_PROBLEM.named || order.userNameVos.length, '请选择受理人'],
]
