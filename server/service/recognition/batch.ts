import { z } from 'zod'
import { splitFiles } from '@common/files'
import { field, insist, parse } from '../core/fields'

const batch = z.object({
  images: field.longText,
  list: field.list(z.object({ totalAmount: field.money, invoiceNumber: field.text })),
})

/** The invoices of an upload, each with the file that stands at its position. */
export function parseInvoices(body: unknown) {
  const { images, list } = parse(batch, body)
  const files = splitFiles(images)
  insist([[list.length && list.length === files.length, '请先上传发票']])
  return list.map((invoice, at) => ({ ...invoice, file: files[at] }))
}
