import { APPROVAL } from '@common/approval'
import { REVIEW_RULE } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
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

export const invoiceApproval = defineApproval({
  type: APPROVAL.purchaseInvoice,
  kind: purchaseInvoices,
  by: 'handler',
  ...REVIEW_RULE,
  summary: (it) => ({ customer: it.supplierFullName, price: it.invoicePrice }),
})
