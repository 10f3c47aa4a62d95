import type { Id, ListQuery } from '@common/protocol'
import type { Receipt, ReceiptForm } from '@common/receivable'
import { del, get, list, path, post, put } from './request'

export const listReceiverecord = (query: ListQuery) =>
  list<Receipt>('/steel/capital/receiverecord/list', query)
/** The receipts of the query's `receivableId`. */
export const listReceiverecordLink = (query: ListQuery) =>
  list<Receipt>('/steel/capital/receiverecord/listLink', query)
export const getReceiverecord = (id: Id) => get<Receipt>(path`/steel/capital/receiverecord/${id}`)
export const addReceiverecord = (form: ReceiptForm) => post('/steel/capital/receiverecord', form)
/** Deletes a receipt, and takes its amount off the receivable. */
export const delReceiverecordAmount = (id: Id) => del(path`/steel/capital/receiverecord/dell/${id}`)

// Further calls, for services that offer them.
export const updateReceiverecord = (data: Receipt) => put('/steel/capital/receiverecord', data)
export const updateReceiverecordAmount = (data: object) =>
  put('/steel/capital/receiverecord/updateAmount', data)
export const delReceiverecord = (id: Id) => del(path`/steel/capital/receiverecord/${id}`)
