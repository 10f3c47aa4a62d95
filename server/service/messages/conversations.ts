import { CONVERSATION } from '@common/conversation'
import { membersOf } from '../account/people'
import type { Call, UserCall } from '../core/call'
import { field, parse } from '../core/fields'
import { bareList, refuse } from '../core/reply'
import { pageOf } from '../core/resource'
import {
  conversations,
  lastIdOf,
  messages,
  NEWEST_FIRST,
  ownPlace,
  reopenSeats,
  seats,
  SERVICE_ACCOUNT,
  takeSeat,
} from './records'
import { conversationView, messageView, unreadCount } from './views'

const HISTORY_PAGE = 30

/** Of the body only the colleague's id counts: the first side is the caller, the names are ours. */
export function startConversation(call: Call) {
  const wanted = parse(field.id, call.input.friendUid)
  const friend = membersOf(call, call.firmId).find(({ id }) => id === wanted)
  if (!friend || friend.id === call.user.id) refuse('请选择本企业的同事')

  const sides = { userId: call.user.id, friendUid: friend.id }
  const sidesKey = Object.values(sides).sort().join()
  let conversation = conversations.first(call, { sidesKey })
  if (!conversation) {
    conversation = conversations.insert(call, { ...sides, sidesKey, type: CONVERSATION.pair })
    takeSeat(call, conversation, call.user.id)
    // The colleague learns of it with its first message.
    seats.update(call, takeSeat(call, conversation, friend.id), { hiddenUpTo: 0 })
  }
  reopenSeats(call, conversation)
  const { seat } = ownPlace(call, conversation.id)
  return conversationView(call, conversation, seats.update(call, seat, { hiddenUpTo: undefined }))
}

/** The service's messages are about one firm's records, which open only while working for it. */
function placesOf(call: UserCall) {
  return seats
    .all(call, { userId: call.user.id })
    .filter((seat) => !seat.left)
    .map((seat) => ({ seat, conversation: conversations.get(call, seat.conversationId) }))
    .filter(({ conversation: { userId, firmId } }) => {
      return userId !== SERVICE_ACCOUNT || firmId === call.firmId
    })
}

/** Pinned groups first, then by their last activity. */
export function listConversations(call: Call) {
  const { offset, limit } = pageOf(call)
  const rows = placesOf(call)
    .map((place) => ({ ...place, lastId: lastIdOf(call, place.conversation.id) }))
    .filter(({ seat, lastId }) => lastId > (seat.hiddenUpTo ?? -1))
    .sort(
      (a, b) =>
        Number(!!b.seat.pinned) - Number(!!a.seat.pinned) ||
        (b.lastId || b.conversation.id) - (a.lastId || a.conversation.id),
    )
    .slice(offset, offset + limit)
  return bareList(rows.map(({ conversation, seat }) => conversationView(call, conversation, seat)))
}

export const totalUnread = (call: UserCall) =>
  placesOf(call).reduce((total, { seat }) => total + unreadCount(call, seat), 0)

export function clearUnread(call: Call) {
  const { seat } = ownPlace(call, call.path.id)
  const readUpTo = lastIdOf(call, seat.conversationId)
  if (readUpTo > seat.readUpTo) seats.update(call, seat, { readUpTo })
}

/** Takes a conversation off the caller's own list until its next message. */
export function hideConversation(call: Call) {
  const { seat } = ownPlace(call, call.path.id)
  if (Number(call.path.userId) !== call.user.id) refuse('只能删除自己的会话')
  const lastId = lastIdOf(call, seat.conversationId)
  seats.update(call, seat, { readUpTo: lastId, hiddenUpTo: lastId })
}

/** The page before the message that `id` names, newest first; without `id`, the newest page. */
export function historyOf(call: Call) {
  const { conversation, seat } = ownPlace(call, call.input.conversationId)
  const conversationId = conversation.id
  const frameId = parse(field.text, call.input.id)
  const cursor = frameId
    ? (messages.first(call, { frameId, conversationId }) ?? refuse('消息不存在或无权查看'))
    : undefined
  const query = { conversationId, id: { below: cursor?.id } }
  return bareList(
    messages.all(call, query, { ...NEWEST_FIRST, limit: HISTORY_PAGE }).map((message) => ({
      ...messageView(call, conversation, message),
      isRead: Number(message.id <= seat.readUpTo || message.sysUserId === seat.userId),
    })),
  )
}
