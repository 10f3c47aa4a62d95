import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { PEOPLE } from '../account/seed'
import { EVERY_REVIEW_STATUS } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { PARTNERS } from '../partners/seed'
import { demoCredit, demoPaid } from '../payments/demo'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { demoUnevenDelivery } from '../returns/demo'
import { demoEditRefund, demoRefund } from './demo'

const itemList = [demoOrderLine('热轧卷板 Q235B 5.75×1500 澜江钢铁', 38, 3810, { freight: 42 })]

/** One for each state, in their order. Together they leave some of the excess to be asked back. */
const INSTALMENTS = [8000, 2500, 3000, 6000, 4200.5, 1860]

/**
 * An order that was paid in full and came a coil short. The carrier has given back its excess, and
 * the supplier does so in instalments. Its return and its offset are still to be made.
 */
export async function seedRefunds(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const terms = { ...demoPayee(trader, 'seller', PARTNERS.supplier), itemList }
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, terms)
  await demoPaid(demo, demoCredit(trader, order))
  await demoPaid(demo, demoCredit(trader, order, 'carrier'))
  await demoUnevenDelivery(trader, order, [31.472], [31.52])

  // The first draft lapses, since the second is raised to the whole excess.
  const carriage = demoCredit(trader, order, 'carrier')
  await demoRefund(demo, carriage, REVIEW.draft, 100)
  const whole = await demoRefund(demo, carriage, REVIEW.draft, 100)
  await demoEditRefund(trader, whole.id, { totalPrice: -carriage.balancePrice })
  await whole.approve()

  for (const [at, status] of EVERY_REVIEW_STATUS.entries()) {
    await demoRefund(demo, demoCredit(trader, order), status, INSTALMENTS[at])
  }
}
