/*
 * Wraps the calls on chat conversations, from beginning one to counting and clearing what is
 * unread. No list or count is kept here, so a page that wants fresh figures after a change has to
 * ask again.
 */
import type { Conversation, Sides } from '@common/conversation'
import type { ApiResult, Id, ListQuery } from '@common/protocol'
import { del, get, numberOf, path, post, put, readByPost, request } from './request'

/** A success is a bare list. */
export const getUserConversationList = (data: ListQuery) =>
  request<Conversation[] | ApiResult<null>>({
    url: '/system/conversation/getUserConversationListV2',
    method: 'post',
    isReading: true,
    data,
  })

/** Begins the conversation of two people, or finds the one that they have. */
export const startConversation = (data: Sides & { sceneId: string }) =>
  post<Conversation>('/system/conversation/startConversationV2', data)

/**
 * Conversation, user and source follow each other in the path. The two ids share a type, so a swap
 * compiles.
 */
export const deleteByUserId = (conversationId: Id, userId: Id, source: string) =>
  del(path`/system/conversation/deleteImConversation/${conversationId}/${userId}/${source}`)

/**
 * The conversation is named in the path alone; the second argument carries nothing but
 * `noLoading`.
 */
export const clearConversationUnread = (conversationId: Id) =>
  post(path`/system/conversation/clearConversationUnread/${conversationId}`, { noLoading: true })

/**
 * The count may arrive as null, and `numberOf` is given the whole pending reply, not the bare
 * figure.
 */
export const getTotalUnreadAmount = () =>
  numberOf(
    readByPost<number | null>('/system/conversation/getTotalUnreadAmount', { noLoading: true }),
  )

// Further calls, for services that offer them.
export const addConversation = (body: object) => post('/system/conversation', body)
export const updateConversation = (body: object) => put('/system/conversation', body)
export const listConversation = (query?: ListQuery) => get('/system/conversation/list', query)
export const delConversation = (id: Id) => del(path`/system/conversation/${id}`)
export const getConversation = (id: Id) => get(path`/system/conversation/${id}`)
