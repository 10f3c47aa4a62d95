import { BILL } from '@common/sales-bill'
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE } from '../account/seed'
import { demoContract } from '../contracts/demo'
import type { Demo } from '../core/demo'
import { demoOrderLine, demoPayee } from '../purchase/demo'
import { PARTNERS } from '../partners/seed'
import { demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { demoBill, type DemoBillStatus } from './demo'

const TRUCKLOAD = [{ statementInterest: 12.5 }, { statementInterest: 12.5 }]

const trucksOf = (length: number) =>
  Array.from({ length }, (_, at) => [21.304 + 0.061 * at, 10.752 - 0.029 * at])

const GOODS = [
  demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 106, 3610, { freight: 85 }),
  demoOrderLine('盘螺 HRB400E Φ8 澜江钢铁', 54, 3830, { freight: 85 }),
]

/** Sells a delivered purchase on one order, and bills one of its trucks for each state. */
async function billTrucks(
  demo: Demo,
  purchase: { id: number },
  states: DemoBillStatus[],
  handler = demo.as(PEOPLE.trader),
) {
  const prices = states.flatMap((): [number, number, number][] => [
    [3760, -10, 85],
    [3975, 15.5, 85],
  ])
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, {
    purchases: [purchase],
    prices,
    handler,
  })
  for (const status of states) {
    await demoBill(demo, status, {
      orders: [order],
      terms: TRUCKLOAD,
      remark: '贴息按30天账期计',
      handler,
    })
  }
}

export async function seedBills(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const { draft, inApproval, approved, rejected, sent, confirmed, returned } = BILL

  const ours = [BILL.reopened, BILL.inModificationApproval, rejected, approved, inApproval, draft]
  await billTrucks(
    demo,
    await demoDelivered(demo, { itemList: GOODS, trucks: trucksOf(ours.length) }),
    ours,
  )

  const answered = [confirmed, returned, sent]
  const forSupplyingFirm = await demoDelivered(demo, {
    ...demoPayee(trader, 'seller', PARTNERS.supplier),
    contractId: demoContract(trader, CONTRACT_WITH_FIRM).id,
    itemList: GOODS,
    trucks: trucksOf(answered.length),
  })
  await billTrucks(demo, forSupplyingFirm, answered)
}
