import type { RecognisedInvoice } from './files'
import { post, type Id } from './request'

/** The supplier's invoices for one order: row i of `list` stands for file i of `images`. */
export interface InvoiceUpload {
  purchaseOrderId: Id
  images: string
  list: RecognisedInvoice[]
}

export const addPurchaseinvoice = (upload: InvoiceUpload) =>
  post('/steel/purchase/purchaseinvoice', upload)
