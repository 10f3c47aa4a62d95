import type { Id, ListQuery } from '@common/protocol'
import type { InvoiceUpload, PurchaseInvoice } from '@common/purchase-invoice'
import { del, get, list, path, post, put } from './request'

const INVOICE = '/steel/purchase/purchaseinvoice'

export const listPurchaseinvoice = (query: ListQuery) =>
  list<PurchaseInvoice>(`${INVOICE}/list`, query)
export const getPurchaseinvoice = (id: Id) => get<PurchaseInvoice>(INVOICE + path`/${id}`)
export const addPurchaseinvoice = (upload: InvoiceUpload) => post(INVOICE, upload)
export const updatePurchaseinvoice = (invoice: PurchaseInvoice) => put(INVOICE, invoice)

// A further call, for services that offer it.
export const delPurchaseinvoice = (id: Id) => del(INVOICE + path`/${id}`)
