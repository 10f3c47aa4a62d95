import { z } from 'zod'
import {
  CONTENT_TYPES,
  CONVERSATION,
  MESSAGE,
  TEXT_LIMIT,
  TEXT_TOO_LONG,
} from '@common/conversation'
import { isYes } from '@common/flag'
import { firms, realNameOf, users } from '../account/people'
import type { Call, Context } from '../core/call'
import { field, insist, parse } from '../core/fields'
import {
  messages,
  ownPlace,
  reopenSeats,
  seatsOf,
  SERVICE_ACCOUNT,
  type Message,
  type MessageFields,
  type Talk,
} from './records'
import { isForsaken, messageView } from './views'

type NewMessage = Omit<MessageFields, 'conversationId' | 'sentAt' | 'frameId'> & {
  frameId?: string
}

const MESSAGE_KINDS: Record<number, number> = {
  [CONVERSATION.group]: MESSAGE.group,
  [CONVERSATION.pair]: MESSAGE.pair,
}

/** The service's messages lead to records that open only while working for their firm, so they name it. */
function titleFor(context: Context, { userId, firmId }: Talk, receiver: number, title: string) {
  if (userId !== SERVICE_ACCOUNT || !firmId) return title
  const companies = users.get(context, receiver).firmIds.map((id) => firms.get(context, id))
  const isChoice = companies.filter(({ isAuth }) => isYes(isAuth)).length > 1
  return isChoice ? `${firms.get(context, firmId).entName} ${title}` : title
}

/** Sends a stored message to these people's phones. */
export function sendFrame(
  context: Context,
  conversation: Talk,
  message: Message,
  receivers: number[],
) {
  const frame = messageView(context, conversation, message)
  for (const userId of receivers) {
    const title = titleFor(context, conversation, userId, frame.title)
    context.notify(userId, { ...frame, title })
  }
}

/**
 * Stores a message and sends it to the conversation's people. An id that the conversation already
 * holds is a repeat, and changes nothing.
 */
export function postMessage(context: Context, conversation: Talk, fields: NewMessage) {
  const { frameId = String(context.store.nextId()) } = fields
  const key = { frameId, conversationId: conversation.id }
  if (messages.first(context, key)) return

  const message = messages.insert(context, { ...fields, ...key, sentAt: Date.now() })
  const people = seatsOf(context, conversation).map(({ userId }) => userId)
  // The sender's app shows its own message already, but not the tip that its call has caused.
  const isNews = (userId: number) => userId !== message.sysUserId || message.type === 'tip'
  sendFrame(context, conversation, message, people.filter(isNews))
}

const chatFrame = z.object({
  // The service's own ids never begin like this, so a sender cannot take one of them.
  id: z.string().regex(/^im[\w-]{1,62}$/),
  content: z.string().max(2000),
  type: z.enum(CONTENT_TYPES),
  clientCreateTime: z.number().optional().catch(undefined),
  conversationId: field.id,
})

/** The sender is the caller and the receivers are the conversation's, whomever the frame names. */
export function postChatMessage(call: Call) {
  const { id: frameId, conversationId, ...said } = parse(chatFrame, call.body)
  const { conversation } = ownPlace(call, conversationId)
  const msgType = MESSAGE_KINDS[conversation.type]
  insist([
    [msgType, '该会话不能回复'],
    [!conversation.dissolved, '无法在已解散的群聊中发送消息'],
    [!isForsaken(call, conversation), '对方已离开企业'],
    [said.content.trim(), '不能发送空消息'],
    [said.type !== 'text' || said.content.length < TEXT_LIMIT, TEXT_TOO_LONG],
  ])
  if (conversation.type === CONVERSATION.pair) reopenSeats(call, conversation)
  const title = conversation.name ?? realNameOf(call.user)
  postMessage(call, conversation, { ...said, frameId, msgType, title, sysUserId: call.user.id })
}
