import type { Msg } from '@common/conversation'
import type { ApiResult, Id } from '@common/protocol'
import { request } from './request'

export interface HistoryQuery {
  /** The oldest message that the caller holds; without one, the newest page is answered. */
  id?: Id | null
  fromSource?: string
  conversationId: Id
}

/** A success is a bare list, newest first. */
export const getConversationHistory = (data: HistoryQuery) =>
  request<Msg[] | ApiResult<null>>({
    url: '/system/msg/getConversationHistoryV2',
    method: 'post',
    data,
  })
