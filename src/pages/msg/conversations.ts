import { sameId } from '@common/loose'
import { CONVERSATION, CONVERSATION_OF_APPROVALS, type Conversation } from '@common/conversation'
import type { Id } from '@common/protocol'
import { clearConversationUnread, getUserConversationList } from '@/api/conversation'
import { getConversationHistory, type HistoryQuery } from '@/api/msg'
import { rowsOf } from '@/api/request'
import { appEvents } from '@/kit/events'
import { navigateTo } from '@/kit/navigation'
import { useUserStore } from '@/store/modules/user'

/** Names this app wherever a call asks for its source. */
export const APP_SOURCE = '3'

export const CONVERSATION_BATCH = 500

export const readConversations = async (pageNum = 1) =>
  rowsOf<Conversation>(await getUserConversationList({ pageNum, pageSize: CONVERSATION_BATCH }))

/** One page of a history, newest first; an empty one is its end. */
export const readHistory = async (query: HistoryQuery, anyHolder?: boolean) =>
  rowsOf(await getConversationHistory(query, anyHolder))

/** The user did not ask for it, so it fails silently: the badge stays until the next time. */
export const markRead = (conversationId: Id) =>
  clearConversationUnread(conversationId).then(
    () => appEvents.emit('initUnreadAmount'),
    () => {},
  )

const isFirstSide = (conversation: Conversation) =>
  sameId(conversation.userId, useUserStore().userid)

export const unreadOf = (conversation: Conversation) =>
  isFirstSide(conversation) ? conversation.userUnreadCount : conversation.friendUnreadCount

export const isGroup = (conversation?: Conversation) => conversation?.type === CONVERSATION.group

export const isOfApprovals = ({ type }: Conversation) => CONVERSATION_OF_APPROVALS.includes(type)

/** Whom the user faces in a conversation: a colleague, a group, or the service's own account. */
export function counterpartOf(conversation: Conversation) {
  const { userId, userName, userAvatar, friendUid, friendName, friendAvatar } = conversation
  if (isGroup(conversation)) {
    return { id: null, name: conversation.groupName ?? '', avatar: conversation.groupAvatar }
  }
  const eitherSideBegins: number[] = [CONVERSATION.approvals, CONVERSATION.pair]
  return eitherSideBegins.includes(conversation.type) && isFirstSide(conversation)
    ? { id: friendUid, name: friendName ?? '', avatar: friendAvatar }
    : { id: userId, name: userName ?? '', avatar: userAvatar }
}

export function openConversation(conversation: Conversation) {
  const { id: conversation_id, groupStatus } = conversation
  switch (conversation.type) {
    case CONVERSATION.approvals:
    case CONVERSATION.officeApprovals:
      return navigateTo('/pages/msg/approvemsglist', { conversation_id })
    case CONVERSATION.warnings:
      return navigateTo('/pages/msg/warningmsg', { conversation_id })
    case CONVERSATION.group:
    case CONVERSATION.pair:
      return navigateTo(
        '/pages/msg/chat',
        { conversation_id, groupStatus },
        { conversation_info: { conversation } },
      )
  }
}
