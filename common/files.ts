/** A service that reads more off an invoice adds further fields, which travel along. */
export interface RecognisedInvoice {
  totalAmount: number | string | null
  invoiceNumber: string | null
}

/** A record keeps a set of attachments as one text: their addresses, joined by ",". */
export const splitFiles = (joined?: string | null) => (joined ?? '').split(',').filter(Boolean)

/** Invoices that are uploaded together: row i of `list` stands for file i of `images`. */
export interface InvoiceBatch {
  images: string
  list: RecognisedInvoice[]
}
