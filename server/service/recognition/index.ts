import { z } from 'zod'
import type { RecognisedInvoice } from '@/api/files'
import { splitFiles } from '@common/files'
import type { Area } from '../core/area'
import { field, parse } from '../core/fields'
import { post } from '../core/route'

/** This service reads no pictures: each invoice comes back blank, to be typed in. */
export const recognition: Area = {
  name: 'recognition',
  routes: [
    post('/steel/purchase/purchaseinvoice/sampleOcr', ({ body }): RecognisedInvoice[] => {
      const { invoiceContent } = parse(z.object({ invoiceContent: field.longText }), body)
      return splitFiles(invoiceContent).map(() => ({ totalAmount: '', invoiceNumber: '' }))
    }),
  ],
}
