/*
 * Reads and saves refunds through `request`, with the id in the path for one record and the form
 * in the body for a save.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { Refund, RefundForm, SalesRefundForm } from '@common/refund'
import { del, get, list, path, post, put } from './request'

/**
 * Joined on outside `path`, which would encode the slashes in it as %2F.
 */
const REFUND = '/steel/capital/refund'

export const listRefund = (query: ListQuery) => list<Refund>(`${REFUND}/list`, query)
export const getRefund = (id: Id) => get<Refund>(REFUND + path`/${id}`)
export const addRefund = (form: RefundForm) => post(REFUND, form)
export const updateRefund = (refund: Refund) => put(REFUND, refund)

export const addRefundSales = (form: SalesRefundForm) =>
  post('/steel/capital/refundSales/addRefundSales', form)

// A further call, for services that offer it.
export const delRefund = (id: Id) => del(REFUND + path`/${id}`)
