/*
 * Gives the service's receivable paths one function each, all passing through `request`. Ids in a
 * path are encoded by `path`, and a reply comes back whatever its `code`, so callers check that
 * themselves.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { Receivable } from '@common/receivable'
import { del, get, list, path, post, put } from './request'

export const listReceivable = (query: ListQuery) =>
  list<Receivable>('/steel/capital/receivable/list', query)
export const getReceivable = (id: Id) => get<Receivable>(path`/steel/capital/receivable/${id}`)

// Further calls, for services that offer them.
export const addReceivable = (data: Receivable) => post('/steel/capital/receivable', data)
export const updateReceivable = (data: Receivable) => put('/steel/capital/receivable', data)
export const delReceivable = (id: Id) => del(path`/steel/capital/receivable/${id}`)
export const getReceivableExpress = (id: Id) => get(path`/steel/capital/receivable/gerway/${id}`)
/**
 * The id travels in the path, with no form. As a post it is not repeated when cut off.
 */
export const receiveOver = (id: Id) => post(path`/steel/capital/receivable/receiveOver/${id}`)
export const addReceiverecordList = (data: object) =>
  post('/steel/capital/receiverecord/addReceiverecordList', data)
