import type { ListQuery } from '@common/protocol'
import { get, post, put } from './request'

// Suppliers' bank accounts as records of their own, for services that offer them.
const ACCOUNTS = '/steel/purchase/bankinfo'

export const addBankinfo = (body: object) => post(ACCOUNTS, body)
export const updateBankinfo = (body: object) => put(ACCOUNTS, body)
export const listBankinfo = (query?: ListQuery) => get(`${ACCOUNTS}/list`, query)
