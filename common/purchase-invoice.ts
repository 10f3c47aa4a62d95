import type { Figure } from './decimal'
import type { RecognisedInvoice } from './files'
import type { Id } from './protocol'
import type { Reviewed } from './review'

/** The supplier's invoices for one order: row i of `list` stands for file i of `images`. */
export interface InvoiceUpload {
  purchaseOrderId: Id
  images: string
  list: RecognisedInvoice[]
}

export interface PurchaseInvoice extends Reviewed {
  purchaseOrderId: number
  supplierFullName: string
  project?: string | null
  invoicePrice: Figure
  invoiceNum?: string | null
  /** The addresses of its files. */
  invoiceContent: string | null
}
