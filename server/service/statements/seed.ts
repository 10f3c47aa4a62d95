/*
 * Fills the demo with nine statements from one purchase and one sales order, the first five of
 * them analysed. The purchase must be delivered before its goods can be sold, and the sales order
 * approved before its lines are billed.
 */
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { demoOrderLine } from '../purchase/demo'
import { demoDelivered, demoSalesOrder, type Prices } from '../sales-orders/demo'
import { demoAnalyse, demoStatement } from './demo'

/** Each size on each truck is billed by itself: enough for an invoice application in each state. */
const SIZES = ['Φ16', 'Φ20', 'Φ25']
/**
 * A row is a truck, and its weights stand in the order of SIZES.
 */
const TRUCKS = [
  [12.406, 10.218, 9.873],
  [11.952, 10.664, 9.541],
  [12.187, 10.335, 10.029],
]

export async function seedStatements(demo: Demo) {
  const purchase = await demoDelivered(demo, {
    itemList: SIZES.map((size, at) =>
      demoOrderLine(`螺纹钢 HRB400E ${size} 北辰钢铁`, 36 - 3 * at, 3660 - 20 * at, {
        freight: 85,
      }),
    ),
    trucks: TRUCKS,
  })
  // One set of prices for each weight, 3 × 3 = 9.
  const prices: Prices = TRUCKS.flat().map(() => [3840, -15, 85])
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase], prices })
  for (const at of prices.keys()) {
    const terms = [{ statementInterest: 12.5 }]
    const statement = await demoStatement(demo, { orders: [order], terms })
    // Half of nine is 4.5, so positions 0 to 4 are analysed and 5 to 8 are not.
    if (at < prices.length / 2) await demoAnalyse(demo.as(PEOPLE.trader), statement)
  }
}
