/*
 * Uploads one demo invoice for each order that `unevenOrders` lists as kept, then brings it to a
 * review status chosen by its position. It needs those orders to exist already.
 */
import { APPROVAL } from '@common/approval'
import { PEOPLE } from '../account/seed'
import { demoReview, EVERY_REVIEW_STATUS } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { demoCredit } from '../payments/demo'
import { unevenOrders } from '../returns/seed'
import { PURCHASE_INVOICE_PATH, purchaseInvoices } from './records'

const FIRST_NUMBER = 48_201_731
const PART_AMOUNT = 60_000

/** An invoice in every state; every second one is for only a part of its order. */
export async function seedInvoices(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  for (const [at, order] of unevenOrders(demo).kept.entries()) {
    const purchaseOrderId = order.id
    // Positions 0, 2 and 4 are invoiced for all that is owed, 1 and 3 for the fixed part.
    const totalAmount = at % 2 ? PART_AMOUNT : demoCredit(trader, order).actualPrice
    await trader.post(PURCHASE_INVOICE_PATH, {
      purchaseOrderId,
      images: DEMO_FILES.voucher,
      list: [{ totalAmount, invoiceNumber: String(FIRST_NUMBER + at) }],
    })
    // The id is read back through the order, which has just received its invoice.
    const { id } = purchaseInvoices.first(trader.call, { purchaseOrderId })!
    await demoReview(demo, APPROVAL.purchaseInvoice, id, EVERY_REVIEW_STATUS[at])
  }
}
