/*
 * Follows what an order owes its payees from contract through modification, delivery and return,
 * reading the credits back through the list route. The tests share one service, but each makes its
 * own order and asks for that order's credits only. No payment or refund is entered, so each
 * balance equals the credit's actual price.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import type { Credit } from '@common/credit'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { approvalOf } from '../approvals/demo'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { completeDelivery } from '../purchase/progress'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { demoDispatch, demoPublish } from '../transport/demo'
import { tripOf } from '../waybills/demo'

const { demo, trader, supplierTrader } = await testService()

const GOODS = '螺纹钢 HRB400E Φ20 北辰钢铁'
/**
 * At 10 tonnes this line is worth 36805 for the goods, 850 for freight and 125 for sundry charges,
 * the figures that the tests below start from.
 */
const itemList = [demoOrderLine(GOODS, 10, 3680.5, { freight: 85, sundryCharges: 12.5 })]

const creditsOf = (purchaseOrderId: number, by = trader) =>
  by.get<Credit[]>('/steel/capital/credit/list', { purchaseOrderId })
/**
 * The list puts the newest first and the goods' credit is made last, so a fresh order reads goods,
 * freight, sundry charges.
 */
const balances = async (id: number) => (await creditsOf(id)).map((row) => row.balancePrice)
const returnGoods = (id: number) =>
  trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${id}`)

test.each([
  ['gentLetsign', {}],
  ['edit', { status: PURCHASE_ORDER.awaitsDelivery }],
])('an order gets a credit for each payee once %s puts it under contract', async (step, body) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, { itemList })
  expect(await creditsOf(id)).toEqual([])

  await trader.post(`${ORDER_PATH}/${step}`, { id, ...body })
  expect(await creditsOf(id)).toMatchObject([
    { type: 1, status: 1, supplierName: PARTNERS.settledSupplier, balancePrice: 36805 },
    { type: 2, status: 1, supplierName: PARTNERS.carrier, balancePrice: 850 },
    { type: 3, status: 1, supplierName: PARTNERS.provider, balancePrice: 125 },
  ])
  // A credit belongs to the firm of its order, so the supplier's own trader does not see it.
  expect(await creditsOf(id, supplierTrader)).toEqual([])
})

// Goods that arrive 0.127 tonnes short take off 0.127 × 3680.5 = 467.42; 0.1 tonnes too many add
// 368.05. Freight and sundry charges follow the same weight, as in 10.1 × 85 = 858.5.
test.each([
  [9.873, { returnPrice: 467.42, replenishPrice: 0 }, [36337.58, 839.21, 123.41]],
  [10.1, { returnPrice: 0, replenishPrice: 368.05 }, [37173.05, 858.5, 126.25]],
])('a delivery of %d tonnes sets what is owed', async (tonnes, difference, owed) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  completeDelivery(trader.call, { id }, () => tonnes)
  expect(await balances(id)).toEqual(owed)
  // The total stays at the ordered weight; only the difference fields take in what arrived.
  expect((await creditsOf(id))[0]).toMatchObject({ totalPrice: 36805, ...difference })
})

test('a modification changes the credits, once its contract stands', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const [goods] = await creditsOf(order.id)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification()
  await approval.approve()
  await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, {
    ...order,
    ...demoPayee(trader, 'carrier', PARTNERS.carrierWithChoices),
    itemList: [demoOrderLine(GOODS, 20, 3600, { freight: 80 })],
  })
  await approval.approve()
  // Approval alone leaves the credits on the lines last agreed. Only the new contract makes them
  // take over the edited ones.
  expect(await balances(order.id)).toEqual([36805, 850, 125])

  await trader.post(`${ORDER_PATH}/gentLetsign`, order)
  // The goods keep their supplier, so their credit is revalued under its old id, while the new
  // carrier's is inserted and comes first. The old carrier's credit has no claims and is removed,
  // as is the one for sundry charges, which the new line no longer has.
  expect(await creditsOf(order.id)).toMatchObject([
    { balancePrice: 1600, supplierName: PARTNERS.carrierWithChoices },
    { id: goods.id, balancePrice: 72000 },
  ])
})

test('a payee whose only line was deleted gets no credit', async () => {
  const withPlainLine = [...itemList, demoOrderLine(GOODS, 1, 3000)]
  const { id, itemList: lines } = await demoOrder(demo, PURCHASE_ORDER.draft, {
    itemList: withPlainLine,
  })
  // This takes away the only line with freight and sundry charges. Credits go by the rates on the
  // remaining lines, so just the goods are owed, 1 × 3000.
  await trader.del(`/steel/steel/goodsitem/${lines[0].id}`)
  await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
  await trader.post(`${ORDER_PATH}/edit`, { id, status: PURCHASE_ORDER.awaitsDelivery })
  expect(await balances(id)).toEqual([3000])
})

// Without a contract there are no credits to wind up. With one, returned goods are worth 0, but
// freight and sundry charges still count the weight that arrived.
test.each([
  ['as a draft', PURCHASE_ORDER.draft, 0, []],
  ['before its contract', PURCHASE_ORDER.awaitsContract, 0, []],
  ['before delivery', PURCHASE_ORDER.awaitsDelivery, 0, [0, 0, 0]],
  ['after delivery', PURCHASE_ORDER.awaitsDelivery, 10, [0, 850, 125]],
] as const)('an order returned %s owes only for work done', async (_, status, tonnes, owed) => {
  const { id } = await demoOrder(demo, status, { itemList })
  // Here 0 means that no delivery takes place, not one of no weight.
  if (tonnes) completeDelivery(trader.call, { id }, () => tonnes)
  await returnGoods(id)
  expect(await balances(id)).toEqual(owed)
})

test('a surplus on one line is not netted against a shortfall on another', async () => {
  const twoLines = [demoOrderLine(GOODS, 10, 1000), demoOrderLine(GOODS, 20, 2000)]
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList: twoLines })
  completeDelivery(trader.call, { id }, () => 12)
  // The first line is 2 tonnes over, 2 × 1000 to add; the second is 8 short, 8 × 2000 to take off.
  // Netting them would show a single return of 14,000.
  expect(await creditsOf(id)).toMatchObject([
    { totalPrice: 50_000, returnPrice: 16_000, replenishPrice: 2000, actualPrice: 36_000 },
  ])
})

test('an order returned half way owes for the trucks that unload, before or after', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const [requireId] = await demoPublish(trader, order)
  const truck = async () => tripOf(trader, await demoDispatch(trader, requireId))
  const [first, second] = [await truck(), await truck()]
  for (const trip of [first, second]) await trip.load([4])
  await first.unload([4])
  await returnGoods(order.id)
  // Only the first truck has unloaded: 4 × 85 and 4 × 12.5. The second is loaded but counts for
  // nothing yet.
  expect(await balances(order.id)).toEqual([0, 340, 50])
  await second.unload([2])
  // A waybill that changes after the return still revalues the wound-up credits, now at 4 + 2 = 6
  // tonnes; what was unloaded counts, not the 4 that were loaded.
  expect(await balances(order.id)).toEqual([0, 510, 75])
})
