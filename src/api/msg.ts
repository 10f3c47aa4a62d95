import type { Msg } from '@common/conversation'
import type { ApiResult, Id, ListQuery } from '@common/protocol'
import { del, get, path, put, request } from './request'

export interface HistoryQuery {
  /** The oldest message that the caller holds; without one, the newest page is answered. */
  id?: Id | null
  fromSource?: string
  conversationId: Id
}

// A chat is its people's, whatever company they work for by now. So whoever has made sure that the same
// person is logged in asks for `anyHolder`.

/** A success is a bare list, newest first. */
export const getConversationHistory = (data: HistoryQuery, anyHolder = false) =>
  request<Msg[] | ApiResult<null>>({
    url: '/system/msg/getConversationHistoryV2',
    method: 'post',
    isReading: true,
    data,
    anyHolder,
  })
export const addMsg = (data: Msg) =>
  request({ url: '/system/msg', method: 'post', data, anyHolder: true })

// Further calls, for services that offer them.
export const updateMsg = (body: object) => put('/system/msg', body)
export const listMsg = (query?: ListQuery) => get('/system/msg/list', query)
export const delMsg = (id: Id) => del(path`/system/msg/${id}`)
export const getMsg = (id: Id) => get(path`/system/msg/${id}`)
