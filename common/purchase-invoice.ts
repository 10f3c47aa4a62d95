import type { RecognisedInvoice } from './files'
import type { Id } from './protocol'

/** The supplier's invoices for one order: row i of `list` stands for file i of `images`. */
export interface InvoiceUpload {
  purchaseOrderId: Id
  images: string
  list: RecognisedInvoice[]
}
