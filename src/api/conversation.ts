import type { Conversation, Sides } from '@common/conversation'
import { post } from './request'

export const getTotalUnreadAmount = () =>
  post<number | null>('/system/conversation/getTotalUnreadAmount', { noLoading: true })

/** Begins the conversation of two people, or finds the one that they have. */
export const startConversation = (data: Sides & { sceneId: string }) =>
  post<Conversation>('/system/conversation/startConversationV2', data)
