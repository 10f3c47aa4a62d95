import {
  ATTACHMENT_NOTES,
  CONVERSATION,
  GROUP,
  MESSAGE,
  type Conversation,
} from '@common/conversation'
import { timestamp } from '@common/days'
import { realNameOf, users } from '../account/people'
import { STEP, steps } from '../approvals/records'
import type { Context } from '../core/call'
import {
  lastMessageOf,
  messages,
  seats,
  SETTLED,
  type Message,
  type Seat,
  type Talk,
} from './records'

export const GROUP_PICTURE = '/static/msg/group.svg'

/** The names and pictures under which the service's own account appears. */
const SERVICE_FACES: Record<number, { realName: string; avatar: string }> = {
  [CONVERSATION.approvals]: { realName: '审批消息', avatar: '/static/msg/approvals.svg' },
  [CONVERSATION.warnings]: { realName: '预警消息', avatar: '/static/msg/warnings.svg' },
}

function faceOf(context: Context, userId: number) {
  const user = users.get(context, userId)
  return { userId, realName: realNameOf(user), avatar: user.avatar }
}

/** Counts by what the index holds, since somebody may leave the notices of years unread. */
export function unreadCount(context: Context, { conversationId, userId, readUpTo }: Seat) {
  const sinceMark = { conversationId, id: { above: readUpTo } }
  const all = messages.count(context, sinceMark)
  if (!all) return 0
  const settled = messages.count(context, { ...sinceMark, status: SETTLED })
  return all - settled - messages.count(context, { ...sinceMark, handler: userId })
}

/** How a notice to an approver ends, until they have decided. */
export const WAITING = '等待您处理'

const DECIDED: Record<number, string> = {
  [STEP.adopted]: '您已同意',
  [STEP.rejected]: '您已驳回',
  [STEP.rejectedByAnother]: '已被他人驳回',
  [STEP.withdrawn]: '已撤回',
}

const stepOf = (context: Context, { approval }: Message) =>
  approval?.stepId ? steps.find(context, approval.stepId) : undefined

/** A notice to an approver says what has become of it when it is read. */
function contentOf(context: Context, message: Message) {
  const { content, approval } = message
  if (!approval?.stepId || !content.endsWith(WAITING)) return content
  const status = stepOf(context, message)?.status ?? STEP.withdrawn
  return content.slice(0, -WAITING.length) + (DECIDED[status] ?? WAITING)
}

function noteOf(context: Context, conversation: Talk, last?: Message) {
  if (!last) return ''
  if (conversation.type === CONVERSATION.warnings) return last.title
  return ATTACHMENT_NOTES[last.type] ?? contentOf(context, last)
}

function groupFields(context: Context, group: Talk) {
  return {
    group_id: group.id,
    groupName: group.name,
    groupAvatar: GROUP_PICTURE,
    groupStatus: group.dissolved ? GROUP.dissolved : GROUP.standing,
    members: seats
      .all(context, { conversationId: group.id })
      .map(({ userId }) => faceOf(context, userId)),
  }
}

/** Whether the two sides of a chat are colleagues no longer, at any firm. */
export function isForsaken(context: Context, { type, userId, friendUid }: Talk) {
  if (type !== CONVERSATION.pair) return false
  const { firmIds } = users.get(context, userId)
  return !users.get(context, friendUid).firmIds.some((id) => firmIds.includes(id))
}

/** A conversation as the holder of `seat` sees it. */
export function conversationView(context: Context, conversation: Talk, seat: Seat): Conversation {
  const { id, type, userId, friendUid = seat.userId } = conversation
  const first = SERVICE_FACES[type] ?? faceOf(context, userId)
  const second = faceOf(context, friendUid)
  const last = lastMessageOf(context, id)
  const unread = unreadCount(context, seat)
  return {
    id,
    type,
    userId,
    userName: first.realName,
    userAvatar: first.avatar,
    friendUid,
    friendName: second.realName,
    friendAvatar: second.avatar,
    // What the other side has read is not the caller's to know.
    userUnreadCount: userId === seat.userId ? unread : 0,
    friendUnreadCount: friendUid === seat.userId ? unread : 0,
    lastMsgNote: noteOf(context, conversation, last),
    hasLeft: Number(isForsaken(context, conversation)),
    updateTime: last ? timestamp(new Date(last.sentAt)) : conversation.createTime,
    ...(type === CONVERSATION.group && groupFields(context, conversation)),
  }
}

/** Whether a form can still be decided is its step's to say, wherever that was decided. */
function approvalFields(context: Context, message: Message) {
  const { approval, msgType } = message
  if (!approval) return
  const { bissinessType, bissinessId, summary } = approval
  const status = stepOf(context, message)?.status
  // The app shows a summary in place of the text, which tells what has become of the approval.
  const bissinessContent = status === STEP.waiting ? summary : undefined
  const about = { bissinessType, bissinessId, bissinessContent }
  if (msgType !== MESSAGE.officeApproval) return about
  return {
    ...about,
    approveTableType: bissinessType,
    allMode: status === STEP.waiting,
    agreeMode: status === STEP.adopted,
    rejectMode: status === STEP.rejected,
  }
}

/** A message as a row of a history, and as a frame. */
export function messageView(context: Context, conversation: Talk, message: Message) {
  const { frameId, sysUserId, conversationId, type, msgType, title } = message
  const { userId, friendUid } = conversation
  const isGroup = conversation.type === CONVERSATION.group
  return {
    id: frameId,
    fromUid: sysUserId,
    toUid: isGroup ? null : sysUserId === userId ? friendUid : userId,
    conversationId,
    content: contentOf(context, message),
    type,
    clientCreateTime: message.clientCreateTime,
    createTime: message.sentAt,
    isGroup: Number(isGroup),
    msgType,
    title,
    ...approvalFields(context, message),
  }
}
