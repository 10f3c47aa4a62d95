/*
 * Checks that the invoice route gives one blank row for each file, and none for an empty list.
 */
import { expect, test } from 'vitest'
import { testService } from '../testing'

const { trader } = await testService()

test.each([
  ['', 0],
  ['/files/a.png,/files/b.pdf', 2],
])('the files "%s" give %i invoices to type in', async (invoiceContent, count) => {
  const rows = await trader.post('/steel/purchase/purchaseinvoice/sampleOcr', { invoiceContent })
  expect(rows).toEqual(Array(count).fill({ totalAmount: '', invoiceNumber: '' }))
})
