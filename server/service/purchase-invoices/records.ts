import { FirmKind } from '../core/kind'

export const UNSUBMITTED = 1

interface InvoiceFields {
  status: number
  purchaseOrderId: number
  supplierFullName: string
  project: string
  invoicePrice: number
  invoiceNum: string
  /** The address of its file. */
  invoiceContent: string
}

export const purchaseInvoices = new FirmKind<InvoiceFields>('purchaseInvoice', {
  label: '采购发票',
  indexes: ['purchaseOrderId', 'invoiceNum'],
})
