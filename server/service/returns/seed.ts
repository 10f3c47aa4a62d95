import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { PEOPLE } from '../account/seed'
import type { ReviewStatus } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { demoReturn, demoUnevenDelivery } from './demo'
import { returns } from './records'

const itemList = [
  demoOrderLine('螺纹钢 HRB400E Φ25 北辰钢铁', 21.6, 3665, { freight: 85 }),
  demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 12.4, 3895, { freight: 85, sundryCharges: 12.5 }),
]

/** The supplier, the tonnes that arrived, and the adjustments on the return. */
const DELIVERIES: [ReviewStatus, string, number[], number[]?][] = [
  // The seed of offsets sends this order's goods back, and so its draft lapses.
  [REVIEW.draft, PARTNERS.supplier, [20.115, 11.873]],
  [REVIEW.approved, PARTNERS.settledSupplier, [19.874, 12.512], [86.5]],
  [REVIEW.reopened, PARTNERS.supplier, [21.742, 12.466]],
  [REVIEW.inModificationApproval, PARTNERS.supplierWithChoices, [21.318, 12.4]],
  [REVIEW.rejected, PARTNERS.supplier, [21.455, 12.093], [0, -200]],
  [REVIEW.inApproval, PARTNERS.longNamedSupplier, [20.936, 12.688]],
  [REVIEW.draft, PARTNERS.settledSupplier, [21.274, 12.531]],
]

/** Short and surplus deliveries, with a return in every state. */
export async function seedReturns(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  for (const [status, supplier, unloaded, adjustments] of DELIVERIES) {
    const terms = { ...demoPayee(trader, 'seller', supplier), itemList }
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, terms)
    await demoUnevenDelivery(trader, order, unloaded)
    await demoReturn(demo, order, status, adjustments)
  }
}

/** Their orders, for the seeds that follow. The first of those kept has the approved return. */
export function unevenOrders({ context }: Demo) {
  const [sentBack, ...kept] = returns
    .all(context)
    .map(({ purchaseOrderId }) => ({ id: purchaseOrderId }))
  return { sentBack, kept }
}
