import type { InvoiceUpload } from '@common/purchase-invoice'
import { post } from './request'

export const addPurchaseinvoice = (upload: InvoiceUpload) =>
  post('/steel/purchase/purchaseinvoice', upload)
