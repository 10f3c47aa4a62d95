/*
 * Fills the demo with purchase orders in different states, made through demoOrder. One order
 * awaiting delivery is made first and pushed to the supplier's trader, which needs its id. The
 * orders of the table follow, each with its row's supplier as seller and its row's goods.
 */
import type { GoodsItem } from '@common/goods-line'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee, type DemoStatus } from './demo'
import { ORDER_PATH } from './records'

const REBAR = [
  demoOrderLine('螺纹钢 HRB400E Φ16 北辰钢铁', 64.328, 3720, { freight: 85 }),
  demoOrderLine('螺纹钢 HRB400E Φ25 北辰钢铁', 96.15, 3665, { freight: 85, remark: '9米定尺' }),
]
const COILS = [
  demoOrderLine('热轧卷板 Q235B 5.75×1500 澜江钢铁', 128.64, 3810, {
    freight: 42,
    sundryCharges: 12.5,
  }),
  demoOrderLine('热轧卷板 Q355B 9.75×1500 澜江钢铁', 57.905, 3985, {
    freight: 42,
    sdjustPrice: -300,
  }),
]
const BEAMS = [demoOrderLine('H型钢 Q355B 300×300 皖澜钢铁', 45.872, 3940)]
const PLATES = [
  demoOrderLine('中厚板 Q345R 20×2200 苍梧岭钢铁', 2860.475, 4386.5, {
    freight: 168,
    sundryCharges: 18,
  }),
]

/**
 * Rows share their goods: COILS and BEAMS each stand in three orders and REBAR in two, so a
 * changed weight or price shows in all of them.
 */
const ORDERS: [status: DemoStatus, supplier: string, lines: GoodsItem[]][] = [
  [PURCHASE_ORDER.returned, PARTNERS.supplierWithChoices, BEAMS],
  [PURCHASE_ORDER.awaitsDelivery, PARTNERS.longNamedSupplier, PLATES],
  [PURCHASE_ORDER.awaitsPrepayment, PARTNERS.supplier, COILS],
  [PURCHASE_ORDER.reopened, PARTNERS.supplier, COILS],
  [PURCHASE_ORDER.inModificationApproval, PARTNERS.supplierWithChoices, BEAMS],
  [PURCHASE_ORDER.awaitsContract, PARTNERS.settledSupplier, REBAR],
  [PURCHASE_ORDER.rejected, PARTNERS.supplierWithChoices, BEAMS],
  [PURCHASE_ORDER.inApproval, PARTNERS.settledSupplier, REBAR],
  [PURCHASE_ORDER.draft, PARTNERS.supplier, COILS],
]

export async function seedOrders(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const pushUserId = demo.as(PEOPLE.supplierTrader).call.user.id
  await trader.post(`${ORDER_PATH}/pushOrderToSupplier`, { pushOrderId: id, pushUserId })

  // Awaited one at a time, so the orders are made in the table's order and the draft comes last.
  for (const [status, supplier, itemList] of ORDERS) {
    await demoOrder(demo, status, { ...demoPayee(trader, 'seller', supplier), itemList })
  }
}
