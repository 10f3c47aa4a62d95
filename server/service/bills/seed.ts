/*
 * Fills a demo database with bills in nine states, seen from both sides. Each round needs a
 * delivered purchase first, which billTrucks sells on one approved order and then bills truck by
 * truck. Two rounds have the trader's firm as the seller; in the last one the supplying firm
 * sells, so the trader's firm receives the bills.
 */
import { APPROVAL } from '@common/approval'
import { ORDER_PAYMENT } from '@common/purchase-order'
import { BILL } from '@common/sales-bill'
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { demoContract } from '../contracts/demo'
import { CONTRACTS } from '../contracts/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { PARTNERS } from '../partners/seed'
import { DEMO_ADDRESS, demoOrderLine, demoPayee } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { deliverOrder, demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { demoBill, type DemoBillStatus } from './demo'

/**
 * One entry for each of the two goods on a truck, in the order of GOODS.
 */
const TRUCKLOAD = [{ statementInterest: 12.5 }, { statementInterest: 12.5 }]

/**
 * Gives each truck slightly different weights, one per product. trucksOf(2) yields 21.304 and
 * 10.752, then 21.365 and 10.723.
 */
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
  // The order has two lines per truck, so the pair of prices is repeated for each state: six
  // states give twelve rows.
  const prices = states.flatMap((): [number, number, number][] => [
    [3760, -10, 85],
    [3975, 15.5, 85],
  ])
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, {
    purchases: [purchase],
    prices,
    handler,
  })
  // Waits for one bill before starting the next, since they draw on lines of the same order.
  for (const status of states) {
    await demoBill(demo, status, {
      orders: [order],
      terms: TRUCKLOAD,
      remark: '贴息按30天账期计',
      handler,
    })
  }
}

/** Goods that the supplying firm has bought for its contract with the buying firm, and delivered. */
async function suppliersDelivery(demo: Demo, seller: Actor, trucks: number[][]) {
  const { id } = await seller.post(`${ORDER_PATH}/purchaseorderAdd`, {
    ...demoPayee(seller, 'seller', PARTNERS.supplier),
    ...demoPayee(seller, 'carrier', PARTNERS.carrier),
    contractId: demoContract(demo.as(PEOPLE.trader), CONTRACTS.confirmed).id,
    receiveName: seller.call.user.nickName,
    receiveTel: seller.call.user.phonenumber,
    paymentStatus: ORDER_PAYMENT.afterDelivery,
    itemList: GOODS,
    receiveAddressList: [DEMO_ADDRESS],
  })
  // The approval comes before the contract upload, and both before the delivery. The order is then
  // read anew, so that deliverOrder gets it as these steps left it.
  await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
  await seller.post(`${ORDER_PATH}/contractUpload`, { id, agreementContent: DEMO_FILES.contract })
  return deliverOrder(seller, await seller.get(`${ORDER_PATH}/${id}`), trucks)
}

export async function seedBills(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const { draft, inApproval, approved, rejected, sent, confirmed, returned } = BILL

  // The list also sets the number of trucks, so a state added here gets its own goods. With six
  // states the last truck weighs 21.609 and 10.607.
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

  // These are the buying firm's purchase bills.
  const seller = demo.as(PEOPLE.supplierTrader)
  // The seller is passed as the handler too, because billTrucks would otherwise sell in the
  // trader's name.
  await billTrucks(
    demo,
    await suppliersDelivery(demo, seller, trucksOf(answered.length)),
    answered,
    seller,
  )
}
