/*
 * Acts out chats and groups through the service's own routes, so that whatever a route checks is
 * checked here too. The conversation ids that `demoChat` and `demoGroup` return are what `say` and
 * `markRead` take.
 */
import { randomUUID } from 'node:crypto'
import type { Conversation } from '@common/conversation'
import type { Actor } from '../core/demo'

/**
 * Everybody is ticked, those already present too: `newcomers` skips them, and would ignore whoever
 * is not ticked.
 */
export const memberEntries = (people: Actor[]) =>
  people.map(({ call }) => ({ userId: call.user.id, crowdFriend: true }))

/** The id of the conversation of two colleagues. */
export async function demoChat(first: Actor, second: Actor): Promise<number> {
  const body = { friendUid: second.call.user.id }
  return (await first.post('/system/conversation/startConversationV2', body)).id
}

/** The id of a new group. */
export async function demoGroup(owner: Actor, ...others: Actor[]): Promise<number> {
  return (await owner.post('/system/group', { userList: memberEntries([owner, ...others]) }))._Id
}

/** A frame as the app sends it, with a new id. */
export const chatFrame = (conversationId: number, content: string, fields = {}) => ({
  id: `im${randomUUID()}`,
  conversationId: String(conversationId),
  content,
  type: 'text',
  ...fields,
})

/**
 * `fields` may replace any default, even the id, because `chatFrame` spreads them last.
 */
export const say = (actor: Actor, ...frame: Parameters<typeof chatFrame>) =>
  actor.post('/system/msg', chatFrame(...frame))

export const conversationsOf = (actor: Actor) =>
  actor.post<Conversation[]>('/system/conversation/getUserConversationListV2')

export const markRead = (actor: Actor, conversationId: number | string) =>
  actor.post(`/system/conversation/clearConversationUnread/${conversationId}`)
