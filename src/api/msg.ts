import type { Msg } from '@common/conversation'
import type { ApiResult, Id, ListQuery } from '@common/protocol'
import { del, get, path, post, put, request } from './request'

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
    isReading: true,
    data,
  })

// Further calls, for services that offer them.
export const addMsg = (body: object) => post('/system/msg', body)
export const updateMsg = (body: object) => put('/system/msg', body)
export const listMsg = (query?: ListQuery) => get('/system/msg/list', query)
export const delMsg = (id: Id) => del(path`/system/msg/${id}`)
export const getMsg = (id: Id) => get(path`/system/msg/${id}`)
