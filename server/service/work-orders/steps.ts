/*
 * Carries out what can be done to a work order: raising, replying, assigning and closing. Each
 * step makes its checks, changes the order if need be and adds to its history. `raise` hands its
 * own call on to `reply` and `assign`, which read their parts of the same input.
 */
import { z } from 'zod'
import {
  WORK_ORDER,
  WORK_ORDER_EVENT,
  WORK_ORDER_ITEM,
  WORK_ORDER_PROBLEM,
  workOrderChecks,
} from '@common/work-order'
import { colleagueFinder } from '../account/people'
import type { Call } from '../core/call'
import type { Dictionary } from '../core/dictionary'
import { field, filled, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { flow, history, workOrders, type Entry, type StoredOrder } from './records'

export const URGENCIES: Dictionary = [
  [1, '一般', 'primary'],
  [2, '紧急', 'warning'],
  [3, '非常紧急', 'danger'],
]

export const PROBLEMS: Dictionary = [
  [WORK_ORDER_PROBLEM.named, '指定受理人'],
  [WORK_ORDER_PROBLEM.open, '暂不指定'],
]

/**
 * A value outside the entries becomes null, which leaves the wording of the refusal to
 * `workOrderChecks`: an `orderLever` of 9 ends in "请选择紧急程度".
 */
const oneOf = (entries: Dictionary) =>
  field.id.transform((chosen) => (entries.some(([value]) => value === chosen) ? chosen : null))

const acceptorsBody = z.object({
  userNameVos: field.list(z.object({ userId: field.id, nickName: field.text })),
})
const orderBody = acceptorsBody.extend({
  title: field.text,
  orderLever: oneOf(URGENCIES),
  accepStatus: oneOf(PROBLEMS),
  content: field.longText,
})

const record = (call: Call, { id }: StoredOrder, entry: Entry) =>
  history.create(call, { ...entry, orderId: id })

const recordEvent = (call: Call, order: StoredOrder, eventType: number, accepUserName?: string) =>
  record(call, order, { itemType: WORK_ORDER_ITEM.event, eventType, accepUserName })

function checkInCharge({ user }: Call, { sysUserId, acceptors }: StoredOrder) {
  if (![sysUserId, ...acceptors].includes(user.id)) refuse('仅提交人或受理人可执行此操作')
}

export function raise(call: Call) {
  const body = parse(orderBody, call.input)
  insist(workOrderChecks(body))
  const { title, orderLever, accepStatus, content } = body
  // Starts without acceptors even if the input names some, since only `assign` adds them.
  const order = workOrders.create(call, {
    title,
    content,
    orderLever: orderLever!,
    accepStatus: accepStatus!,
    status: WORK_ORDER.unassigned,
    acceptors: [],
  })
  recordEvent(call, order, WORK_ORDER_EVENT.created)
  // The detail page shows the conversation alone, so the description opens it.
  if (content) reply(call, order)
  // Nobody has the order yet, so `assign` skips its check of who is asking.
  if (accepStatus === WORK_ORDER_PROBLEM.named) assign(call, order)
  return { id: order.id }
}

/** Anyone of the firm may. The HTML is stored as it comes; the app cleans it when it shows it. */
export function reply(call: Call, order: StoredOrder) {
  // Checked but not moved, as a reply leaves the status alone.
  flow.check(call, order, 'reply')
  const content = parse(filled('请输入回复内容', field.longText), call.input.content)
  record(call, order, { itemType: WORK_ORDER_ITEM.reply, content })
}

/** Adds to those who have it. An order that nobody has yet can be assigned by anyone. */
export function assign(call: Call, order: StoredOrder) {
  if (order.acceptors.length) checkInCharge(call, order)
  const { userNameVos } = parse(acceptorsBody, call.input)
  if (!userNameVos.length) refuse('请选择受理人')
  const colleague = colleagueFinder(call, call.firmId)
  // The nickname sent is only for the lookup; the history gets the stored one.
  const named = new Set(userNameVos.map(({ userId, nickName }) => colleague(userId, nickName)))
  // Keeps each id once: 5 and 7, with a request for 7 and 9, give 5, 7 and 9.
  const acceptors = [...new Set([...order.acceptors, ...[...named].map(({ id }) => id)])]
  flow.move(call, order, 'assign', { acceptors })
  const names = [...named].map(({ nickName }) => nickName).join('、')
  recordEvent(call, order, WORK_ORDER_EVENT.assigned, names)
}

export function close(call: Call, order: StoredOrder) {
  // Comes before the check of the status, so a bystander is refused as one even when the order is
  // closed.
  checkInCharge(call, order)
  flow.move(call, order, 'close')
  recordEvent(call, order, WORK_ORDER_EVENT.closed)
}
