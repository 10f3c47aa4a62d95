import type { Figure } from '@common/decimal'
import type { InvoiceApplication, InvoicingForm } from '@common/invoicing'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'

const ROOT = '/steel/capital/invoiceapply'

type Amounts = Record<'invoiceTotalPrice' | 'invoiceAlreadyAmount' | 'invoiceResidue', Figure>

export const listInvoiceapply = (query: ListQuery) =>
  list<InvoiceApplication>(`${ROOT}/list`, query)
export const getInvoiceapply = (id: Id) => get<InvoiceApplication>(ROOT + path`/${id}`)
export const addInvoiceapply = (form: InvoicingForm) => post(ROOT, form)
export const updateInvoiceapply = (form: InvoicingForm) => put(ROOT, form)
/** Corrects the amount that counts as invoiced. */
export const editResidue = (form: Amounts & { id: Id }) => post(`${ROOT}/editResidue`, form)
/** Closes the application, whatever is left of it. */
export const overInvoice = (id: Id) => post(ROOT + path`/overInvoice/${id}`)

// Further calls, for services that offer them.
const read = (operation: string) => (id: Id) => get(ROOT + path`/${operation}/${id}`)

export const delInvoiceapply = (id: Id) => del(ROOT + path`/${id}`)
export const getInfoToEdit = read('getInfoToEdit')
export const invoiceapplyGetStatement = read('getStatement')
export const invoiceapplyPurchaseOrderList = read('getPurchaseOrder')
export const invoiceapplySaleOrderList = read('getSalesOrder')
export const importInvoiceapply = () => get('/system/product/task/addInvoiceapply')
export const saleContractinvoiceapply = (id: Id) =>
  get(path`/steel/steel/contract/getInvoiceApply/${id}`)
export const saleOrderinvoiceapply = (id: Id) =>
  get(path`/steel/sales/salesorder/getInvoiceapply/${id}`)
export const tongbuInvoice = () => post(`${ROOT}/tongbuInvoice`)
