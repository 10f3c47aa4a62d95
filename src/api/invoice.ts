import type { Figure } from '@common/decimal'
import type { InvoiceBatch } from '@common/files'
import type { SalesInvoice } from '@common/invoicing'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const ROOT = '/steel/capital/invoice'

export const listInvoice = (query: ListQuery) => list<SalesInvoice>(`${ROOT}/list`, query)
export const getInvoice = (id: Id) => get<SalesInvoice>(ROOT + path`/${id}`)
export const addInvoice = (batch: InvoiceBatch & { applyId: Id }) => post(ROOT, batch)
export const updateInvoice = (correction: { id: Id; totalAmount: Figure; invoiceNum: string }) =>
  put(ROOT, correction)

// Further calls, for services that offer them.
export const delInvoice = (id: Id) => del(ROOT + path`/${id}`)
export const listRelationInvoice = (query: ListQuery) => list(`${ROOT}/relationList`, query)
export const selectCapitalInvoiceByDzd = (id: Id) =>
  get(ROOT + path`/selectCapitalInvoiceByDzd/${id}`)
