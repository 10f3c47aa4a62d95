import type { Id, ListQuery } from '@common/protocol'
import { del, get, path, post, put } from './request'

// Customers' bank accounts as records of their own, for services that offer them.
const ACCOUNTS = '/steel/sales/bankinfo'

export const addBankinfo = (body: object) => post(ACCOUNTS, body)
export const updateBankinfo = (body: object) => put(ACCOUNTS, body)
export const listBankinfo = (query?: ListQuery) => get(`${ACCOUNTS}/list`, query)
export const delBankinfo = (id: Id) => del(ACCOUNTS + path`/${id}`)
