import type { PaymentBody, Payrecord } from '@common/payment'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const PAYRECORD = '/steel/capital/payrecord'

export const listPayrecord = (query: ListQuery) => list<Payrecord>(`${PAYRECORD}/list`, query)
/** Those of one `payableId`, or of one `purchaseOrderId`. */
export const listPayrecordLink = (query: ListQuery) =>
  list<Payrecord>(`${PAYRECORD}/listLink`, query)
export const getPayrecord = (id: Id) => get<Payrecord>(PAYRECORD + path`/${id}`)
export const addPayrecord = (payment: PaymentBody) => post(PAYRECORD, payment)
export const delPayrecordDell = (id: Id) => del(PAYRECORD + path`/dell/${id}`)

// Further calls, for services that offer them.
export const updatePayrecord = (body: object) => put(PAYRECORD, body)
export const updatePayrecordAmount = (body: object) => put(`${PAYRECORD}/updateAmount`, body)
export const delPayrecord = (id: Id) => del(PAYRECORD + path`/${id}`)
