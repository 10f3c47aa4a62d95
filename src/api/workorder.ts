/*
 * Each function here turns one action on a work order, or on an item of its history, into one
 * request and hands back the helper's promise, so failures are the caller's to deal with. Ids
 * within a URL go through the `path` tag, while whole orders and items travel as the body.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { Acceptor, NewWorkOrder, WorkOrder, WorkOrderItem } from '@common/work-order'
import { del, get, list, path, post, put } from './request'
import { withLists } from './with-lists'

/**
 * Rows are typed without `content`; `getWorkorder` is typed to give the full order.
 */
export const listWorkorder = (query: ListQuery) =>
  list<Omit<WorkOrder, 'content'>>('/steel/steel/workorder/list', query)
/**
 * A reply in which `userNameVos` is absent or null gets [] there, so callers can loop over it at
 * once. Should `data` itself be null, it stays null.
 */
export const getWorkorder = (id: Id) =>
  withLists(get<WorkOrder>(path`/steel/steel/workorder/${id}`), { userNameVos: [] })
export const addWorkorder = (order: NewWorkOrder) => post('/steel/steel/workorder', order)
export const assignWorkorder = (body: { id: Id; userNameVos: Acceptor[] }) =>
  post('/steel/steel/workorder/assignWorkorder', body)
export const closeWorkorder = (id: Id) => post(path`/steel/steel/workorder/closeWorkorder/${id}`)
/** Replies to a work order. */
export const relayWorkorder = (body: { id: Id; content: string }) =>
  post('/steel/steel/workorder/relayWorkorder', body)
export const listWorkorderitem = (query: ListQuery) =>
  list<WorkOrderItem>('/steel/steel/workorderitem/list', query)

// The upkeep of work orders and their history, for services that offer it.
export const updateWorkorder = (order: WorkOrder) => put('/steel/steel/workorder', order)
export const delWorkorder = (id: Id) => del(path`/steel/steel/workorder/${id}`)
export const startWorkorder = (id: Id) => post(path`/steel/steel/workorder/startWorkorder/${id}`)
export const getWorkorderitem = (id: Id) => get(path`/steel/steel/workorderitem/${id}`)
export const addWorkorderitem = (item: WorkOrderItem) => post('/steel/steel/workorderitem', item)
export const updateWorkorderitem = (item: WorkOrderItem) => put('/steel/steel/workorderitem', item)
export const delWorkorderitem = (id: Id) => del(path`/steel/steel/workorderitem/${id}`)
