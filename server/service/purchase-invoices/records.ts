/*
 * Defines how purchase invoices are stored, when their numbers clash and how they are approved.
 * `COUNTED` is what ties this together: rejected invoices are left out both where numbers are
 * compared and where an order's invoices are added up. The number check serves uploads and
 * corrections, and the approval repeats it on submission.
 */
import { APPROVAL } from '@common/approval'
import type { Check } from '@common/check'
import { REVIEW } from '@common/review'
import { REVIEW_RULE } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import { FirmKind, type Owned } from '../core/kind'

export const PURCHASE_INVOICE_PATH = '/steel/purchase/purchaseinvoice'

export interface InvoiceFields {
  status: number
  examineStatus?: number | null
  purchaseOrderId: number
  /** The order's supplier when the invoice was uploaded. */
  supplierId: number
  supplierFullName: string
  project: string
  invoicePrice: number
  invoiceNum: string
  /** The addresses of its files. */
  invoiceContent: string
}

export type InvoiceRecord = Owned<InvoiceFields>

export const purchaseInvoices = new FirmKind<InvoiceFields>('purchaseInvoice', {
  label: '采购发票',
  indexes: ['purchaseOrderId'],
  search: (it) => [it.purchaseOrderId, it.project, it.supplierFullName, it.sysUserName],
})

/** A rejected invoice leaves its number to the one that takes its place. */
export const COUNTED = Object.values(REVIEW).filter((status) => status !== REVIEW.rejected)

/**
 * A number may occur once among the counted invoices of one order and supplier. A stored invoice
 * may find itself, which passes; a new one has no id, so a single namesake refuses it. With no
 * namesakes, `every` holds.
 */
export function numberChecks(context: Context, invoice: InvoiceFields & { id?: number }): Check[] {
  const { purchaseOrderId, supplierId, invoiceNum } = invoice
  const number = { purchaseOrderId, supplierId, invoiceNum, status: COUNTED }
  const namesakes = purchaseInvoices.all(context, number)
  return [[namesakes.every(({ id }) => id === invoice.id), `发票号码${invoiceNum}重复`]]
}

export const invoiceApproval = defineApproval({
  type: APPROVAL.purchaseInvoice,
  kind: purchaseInvoices,
  by: 'handler',
  ...REVIEW_RULE,
  summary: (it) => ({ customer: it.supplierFullName, price: it.invoicePrice }),
  // While an invoice was rejected, another may have taken its number, so the check is repeated
  // before it counts again.
  onSubmitted: (call, invoice) => insist(numberChecks(call, invoice)),
})
