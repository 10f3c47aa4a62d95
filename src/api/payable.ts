import type { Payable } from '@common/payment'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const PAYABLE = '/steel/capital/payable'

export const listPayable = (query: ListQuery) => list<Payable>(`${PAYABLE}/list`, query)
export const getPayable = (id: Id) => get<Payable>(PAYABLE + path`/${id}`)
/** Closes a payable that is paid in full. */
export const payOver = (id: Id) => post(PAYABLE + path`/payOver/${id}`)

// Further calls, for services that offer them.
export const addPayable = (body: object) => post(PAYABLE, body)
export const updatePayable = (body: object) => put(PAYABLE, body)
export const delPayable = (id: Id) => del(PAYABLE + path`/${id}`)
