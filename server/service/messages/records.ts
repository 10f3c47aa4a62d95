import type { Msg } from '@common/conversation'
import type { Context, UserCall } from '../core/call'
import { Kind, type Stored } from '../core/kind'
import { refuse } from '../core/reply'

/** The user id of the service itself, which sends notices and warnings. */
export const SERVICE_ACCOUNT = 0

interface ConversationFields {
  type: number
  /** The first side; of a group, its owner. */
  userId: number
  /** The second side; a group has none. */
  friendUid?: number
  /** The firm whose people a group gathers, or whose business the service's messages are about. */
  firmId?: number
  /** Finds the one conversation that two sides have. */
  sidesKey?: string
  name?: string
  notification?: string
  dissolved?: boolean
}

/** One person's place in a conversation. The marks are ids of messages, which only ever rise. */
interface SeatFields {
  conversationId: number
  userId: number
  readUpTo: number
  /** The conversation is off the person's list until a message beyond this one. */
  hiddenUpTo?: number
  pinned?: boolean
  /** The seat of someone who has left a group, or the firm, stays, so that their messages keep their name. */
  left?: boolean
}

export const SETTLED = 1

export interface MessageFields {
  conversationId: number
  /** The sender. */
  sysUserId: number
  /** The id that the app knows it by: the sender's own, or one of the service's. */
  frameId: string
  type: Msg['type']
  content: string
  msgType: number
  title: string
  sentAt: number
  clientCreateTime?: number
  /** Of an approval notice: the step that it asks for, and what it tells of the record. */
  approval?: { stepId?: number; bissinessType: number; bissinessId: string; summary?: string }
  /** `SETTLED` once the step is decided or withdrawn: its notice is not unread any more. */
  status?: number
}

export type Talk = Stored<ConversationFields>
export type Seat = Stored<SeatFields>
export type Message = Stored<MessageFields>

export const conversations = new Kind<ConversationFields>('conversation', {
  label: '会话',
  indexes: ['sidesKey'],
})

export const seats = new Kind<SeatFields>('seat', {
  label: '会话成员',
  indexes: ['conversationId', 'userId'],
})

export const messages = new Kind<MessageFields>('message', {
  label: '消息',
  indexes: ['frameId', ['conversationId', 'id']],
})

export const NEWEST_FIRST = { by: 'id', descending: true } as const

export const lastMessageOf = (context: Context, conversationId: number) =>
  messages.first(context, { conversationId }, NEWEST_FIRST)

export const lastIdOf = (context: Context, conversationId: number) =>
  lastMessageOf(context, conversationId)?.id ?? 0

export const seatsOf = (context: Context, { id }: Talk) =>
  seats.all(context, { conversationId: id }).filter((seat) => !seat.left)

/** What was said before someone joined is not unread for them. */
export function takeSeat(context: Context, { id: conversationId }: Talk, userId: number) {
  seats.removeAll(context, { conversationId, userId })
  const readUpTo = lastIdOf(context, conversationId)
  return seats.insert(context, { conversationId, userId, readUpTo })
}

/** One side of a chat of two may have left the firm and come back. */
export function reopenSeats(context: Context, { id }: Talk) {
  for (const seat of seats.all(context, { conversationId: id })) {
    seats.update(context, seat, { left: undefined })
  }
}

/** Every conversation id from outside passes here: to an outsider it does not exist. */
export function ownPlace(call: UserCall, id: unknown) {
  const conversation = conversations.get(call, id)
  const { firmId } = conversation
  const seat = seats.first(call, { conversationId: conversation.id, userId: call.user.id })
  // Whoever leaves a firm keeps their seat at its notices, for when they come back.
  const isOpen = !firmId || call.user.firmIds.includes(firmId)
  if (!seat || seat.left || !isOpen) refuse('会话不存在或无权查看')
  return { conversation, seat }
}
