/*
 * Answers uploads without recognising anything. The identity card and licence routes share a
 * handler that refuses, while the invoice route turns a list of files into rows to fill in.
 */
import { z } from 'zod'
import { splitFiles, type RecognisedInvoice } from '@common/files'
import type { Area } from '../core/area'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { loggedIn, post } from '../core/route'

const askToType = () => refuse('暂不支持自动识别，请手动填写')

/** This service reads no pictures: papers are to be typed in, and each invoice comes back blank. */
export const recognitionArea: Area = {
  name: 'recognition',
  routes: [
    loggedIn.post('/system/common/idcardOcr', askToType),
    loggedIn.post('/system/realname/idcardOcr', askToType),
    loggedIn.post('/system/common/entLicenseOcr', askToType),
    post('/steel/purchase/purchaseinvoice/sampleOcr', ({ body }): RecognisedInvoice[] => {
      const { invoiceContent } = parse(z.object({ invoiceContent: field.longText }), body)
      // One row per file, in the files' order, so that row and file can be matched by position.
      return splitFiles(invoiceContent).map(() => ({ totalAmount: '', invoiceNumber: '' }))
    }),
  ],
}
