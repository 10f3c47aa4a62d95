/*
 * Follows purchase returns through the service, from an uneven delivery to what the supplier is
 * owed. A test makes its own order, mostly with `delivered`, takes the return to a review state
 * with `demoReturn`, and then reads the record, the order or the credit back. One service runs for
 * the whole suite. Expected sums are differences of amounts that were each rounded first, so they
 * can be a cent away from weight times price.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import type { Figure } from '@common/decimal'
import type { GoodsItem } from '@common/goods-line'
import { PURCHASE_ORDER, type PurchaseOrder } from '@common/purchase-order'
import { withDifference, type PurchaseRetrieve, type ReturnPart } from '@common/purchase-return'
import { REVIEW } from '@common/review'
import { WAYBILL } from '@common/waybill'
import { approvalOf } from '../approvals/demo'
import { LAPSED } from '../approvals/lapsing'
import { demoCredit } from '../payments/demo'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf, type Trip } from '../waybills/demo'
import { demoAdjust, demoReturn, demoUnevenDelivery } from './demo'
import { RETURN_PATHS as PATHS } from './records'

const { demo, trader, manager } = await testService()

/**
 * Unloaded as `delivered` does by default, the rebar comes 1.569 t short and the coil 0.128 t
 * over, so one order has both a return and a replenishment.
 */
const itemList = [
  demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 32.517, 3683.35, { freight: 85.55 }),
  demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 18.263, 3895.15, { freight: 85.55 }),
]
/**
 * 113992.32 for 30.948 t of rebar plus 71635.70 for 18.391 t of coil. Freight is not in it, being
 * owed to the carrier.
 */
const AS_DELIVERED = 185628.02

/**
 * The `order` handed back was read before its delivery; `readOrder` gives its present state.
 */
async function delivered(lines = itemList, unloaded = [30.948, 18.391]) {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList: lines })
  return { order, trip: await demoUnevenDelivery(trader, order, unloaded) }
}

const read = (id: number) => trader.get<PurchaseRetrieve>(`${PATHS.record}/${id}`)
const readOrder = ({ id }: { id: number }) => trader.get<PurchaseOrder>(`${ORDER_PATH}/${id}`)
const owed = (order: { id: number }) => demoCredit(trader, order).actualPrice

async function linesOf(side: string, retrieveId: number) {
  const parts = await trader.get<ReturnPart[]>(`${side}/list`, { retrieveId })
  return parts.flatMap((part) => part.steelItemList)
}

/**
 * Reweighs only the truck's first line, the rebar in these tests, and sends the others back as
 * they were read.
 */
async function correct(trip: Trip, dischargeWeight: number) {
  const [first, ...others] = (await trip.read()).itemList
  await trip.edit({ itemList: [{ ...first, dischargeWeight }, ...others] })
}

test('a return shows the differences that the credits already count, and adds only its adjustments', async () => {
  const { order } = await delivered()
  const { id, ...approval } = await demoReturn(demo, order, REVIEW.inApproval, ['120.5'])
  // 119771.49 ordered less 113992.32 delivered is 5779.17, whereas 1.569 × 3683.35 rounded at once
  // would be 5779.18.
  expect(await linesOf(PATHS.returned, id)).toMatchObject([
    { ruturnWeight: 1.569, totalPrice: 5779.17, freightTotal: 134.23, sdjustPrice: 120.5 },
  ])
  expect(await linesOf(PATHS.replenished, id)).toMatchObject([
    { replenishWeight: 0.128, totalPrice: 498.58, freightTotal: 10.95, sdjustPrice: 0 },
  ])
  // The return's total is 5779.17 + 134.23 freight + 120.50 adjustment = 6033.90; the
  // replenishment's is 498.58 + 10.95 = 509.53.
  expect(await read(id)).toMatchObject({
    totalReturnPrice: 5779.17,
    totalRetrunTotalPrice: 6033.9,
    totalReplenishTotalPrice: 509.53,
  })
  // The credit follows the unloaded weights already, so taking 5779.17 off here would count the
  // shortage twice.
  expect(owed(order)).toBe(AS_DELIVERED)

  // Approval takes off the adjustment alone: 185628.02 − 120.50 = 185507.52.
  await approval.approve()
  expect(owed(order)).toBe(185507.52)
  expect(demoCredit(trader, order, 'carrier').actualPrice).toBe(4220.95)

  // A request to modify leaves the approved adjustment in force; it is undone only when the
  // request is granted.
  await approval.requestModification()
  expect(owed(order)).toBe(185507.52)
  await approval.approve()
  expect(owed(order)).toBe(AS_DELIVERED)

  // The blank counts as no adjustment, and 100 on the replenished coil raises the debt, where the
  // same sum on a return would lower it.
  await demoAdjust(trader, id, ['', 100])
  await approval.approve()
  expect(owed(order)).toBe(185728.02)
})

test("an order line's own adjustment is not taken for the return's", async () => {
  const discounted = [demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 10, 4000, { sdjustPrice: -300 })]
  const { order } = await delivered(discounted, [9])
  const { id } = await demoReturn(demo, order, REVIEW.approved)
  // The missing tonne is worth 4000 with no −300 in it. The order's own discount stays in the
  // credit: 9 × 4000 − 300 = 35700.
  expect((await read(id)).totalRetrunTotalPrice).toBe(4000)
  expect(owed(order)).toBe(35700)
})

// An adjustment may cancel its line's difference but not turn it negative. Upwards, a return can
// take no more than the goods left on the line: 119771.49 − 5779.17 = 113992.32.
test.each([
  [[-5779.18], '调整金额不能小于-5779.17元'],
  [[113992.33], '调整金额不能大于113992.32元'],
  [[0, -498.59], '调整金额不能小于-498.58元'],
])('the adjustments %j are refused', async (adjustments, refusal) => {
  const { order } = await delivered()
  await expect(demoReturn(demo, order, REVIEW.draft, adjustments)).rejects.toThrow(refusal)
})

test('an order has one return, from its delivery on and until its goods go back', async () => {
  const make = (order: { id: number }) => demoReturn(demo, order, REVIEW.draft)
  await expect(make(await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery))).rejects.toThrow('卸货后')

  const { order } = await delivered()
  const made = await make(order)
  await expect(make(order)).rejects.toThrow('请勿重复操作')

  // Submitted before the goods go back, so that the approval meets an order that was returned
  // while the record was waiting.
  await made.submit(manager)
  await trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${order.id}`)
  await expect(made.approve()).rejects.toThrow('采购单已退款退货')
  // Once withdrawn, the record lapses instead of becoming a draft again, as its order has nothing
  // left to settle.
  await made.withdraw()
  expect(await read(made.id)).toMatchObject({ status: LAPSED })
  await expect(make(order)).rejects.toThrow('采购单已退款退货')
})

test.each([REVIEW.inApproval, REVIEW.approved, REVIEW.inModificationApproval])(
  'at %d it holds its order, its waybills and its own adjustments still',
  async (status) => {
    const { order, trip } = await delivered()
    const { id } = await demoReturn(demo, order, status)
    const reopening = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
    const setStatus = (status: number) => trader.post(`${ORDER_PATH}/edit`, { ...order, status })

    // The wording in the middle depends on the review state, since each state has its own way to
    // reopen the return; hence the open patterns.
    await expect(reopening.requestModification()).rejects.toThrow(
      /请先在“采购退补货”中.*再修改采购单/,
    )
    await expect(setStatus(PURCHASE_ORDER.draft)).rejects.toThrow(
      /请先在“采购退补货”中.*再修改采购单/,
    )
    await expect(correct(trip, 31)).rejects.toThrow(/请先在“采购退补货”中.*再继续发货或改变重量/)
    await expect(demoAdjust(trader, id, [1])).rejects.toThrow('不能修改')

    // Neither change alters the goods, prices or weights that the return was made from, so both
    // pass and its mark on the order stays at 3.
    await setStatus(PURCHASE_ORDER.awaitsDelivery)
    await trip.edit({ status: WAYBILL.signed })
    expect((await readOrder(order)).retrieveStatus).toBe(3)
  },
)

test('a draft that a corrected waybill has outdated is made again, as the same record', async () => {
  const { order, trip } = await delivered()
  const draft = await demoReturn(demo, order, REVIEW.rejected, [120.5])
  // At 33 t the rebar is 0.483 t over instead of short. With the coil's 0.128 t that makes the
  // 0.611 t to replenish, and nothing is left to return.
  await correct(trip, 33)
  expect((await readOrder(order)).retrieveStatus).toBe(2)
  await expect(draft.submit()).rejects.toThrow('重新操作“退货&补货”')

  const { id } = await demoReturn(demo, order, REVIEW.approved)
  expect(id).toBe(draft.id)
  expect(await read(id)).toMatchObject({ totalRetrunTotalPrice: 0, totalReplenishWeight: 0.611 })
})

// At 32.5 t only 119771.49 − 119708.88 = 62.61 is left to return, so −5000 is cut to −62.61. At 33
// t the line changes sides and the sign turns with it, so that 120.50 still lowers the debt.
test.each([
  ['stays', 120.5, 31, 120.5],
  ['is lowered to what is left to return', -5000, 32.5, -62.61],
  ['lowers a replenishment that has come of the return', 120.5, 33, -120.5],
])('made again, what was agreed on its line %s', async (_, agreed, corrected, kept) => {
  const { order, trip } = await delivered()
  await demoReturn(demo, order, REVIEW.draft, [agreed])
  await correct(trip, corrected)
  const { id } = await demoReturn(demo, order, REVIEW.draft)
  const lines = [...(await linesOf(PATHS.returned, id)), ...(await linesOf(PATHS.replenished, id))]
  expect(lines.find((line) => line.goodsCate === '螺纹钢')).toMatchObject({ sdjustPrice: kept })
})

test('a changed price outdates it too, and it waits for the new contract', async () => {
  const { order } = await delivered()
  const draft = await demoReturn(demo, order, REVIEW.draft)
  const reopening = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  // The order can be reopened because its return is a draft; a submitted one would hold it.
  await reopening.requestModification()
  await reopening.approve()
  const cheaper = order.itemList.map((line) => ({ ...line, unitPrice: 3000 }))
  await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, itemList: cheaper })
  await expect(draft.submit()).rejects.toThrow('已变动')

  // The return is made anew from the new prices before its submission is refused. That is why
  // `draft`, which has the same record, can go through once the order is under contract again.
  await expect(demoReturn(demo, order, REVIEW.inApproval)).rejects.toThrow('正在修改')
  await reopening.approve()
  await trader.post(`${ORDER_PATH}/gentLetsign`, order)
  await draft.approve()
  // 1.569 t at the new price of 3000.
  expect((await read(draft.id)).totalReturnPrice).toBe(4707)
})

test('the rest of an order sets out once its approved return is reopened', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  async function dispatch(at: number) {
    const [requireId] = await demoPublish(trader, order, { steelItemList: [order.itemList[at]] })
    const trip = tripOf(trader, await demoDispatch(trader, requireId))
    await trip.load([order.itemList[at].preWeight])
    await demoFinish(trader, requireId)
    return trip
  }
  // Only the rebar has come, yet its return can be made, since the order has no truck under way.
  await (await dispatch(0)).unload([30.948])
  const early = await demoReturn(demo, order, REVIEW.approved)
  // Before the form is filled in, and after.
  const check = () => trader.get(`${ORDER_PATH}/checkDeliverGoods/${order.id}`)
  await expect(check()).rejects.toThrow('对该单提交修改审核，通过后再继续发货或改变重量')
  await expect(dispatch(1)).rejects.toThrow('对该单提交修改审核')

  await early.requestModification()
  await early.approve()
  await check()
  expect((await readOrder(order)).status).toBe(PURCHASE_ORDER.awaitsSale)
  const second = await dispatch(1)
  // With the second truck on its way the order no longer counts as delivered, so it is marked as
  // having nothing to settle until that truck unloads.
  expect(await readOrder(order)).toMatchObject({ status: 7, retrieveStatus: 0, offsetStatus: 0 })
  await expect(early.submit()).rejects.toThrow('已变动')
  await second.unload([18.391])
  await demoReturn(demo, order, REVIEW.approved)
  // Two deliveries and a return made twice end at the same debt as one delivery of both lines.
  expect(owed(order)).toBe(AS_DELIVERED)
})

/** A line as the entry pages send it, with the difference that they show. */
const entered = (line: GoodsItem, actualWeight: Figure) => withDifference({ ...line, actualWeight })

test('a line whose weight was left empty or emptied, or that was deleted, is not stored unseen', async () => {
  const { order } = await delivered(itemList, [30.948, 0])
  const [rebar, coil] = order.itemList
  const post = (...steelItemList: object[]) =>
    trader.post(`${ORDER_PATH}/addPurchaseTuiBu`, { steelItemList })
  const first = entered(rebar, 30.948)
  // The number 0 is a weight that nobody entered, while the text '0' further down is a zero that
  // someone typed, which sends the whole line back.
  await expect(post(first, entered(coil, 0))).rejects.toThrow('请输入盘螺 Φ8的重量')
  await expect(post(entered(rebar, ''), entered(coil, '0'))).rejects.toThrow('请输入螺纹钢 Φ20')
  // A line left out is refused rather than taken as unchanged.
  await expect(post(first)).rejects.toThrow('盘螺 Φ8不能删除')
  await post(first, entered(coil, '0'))
})

type Typed = { ruturnWeight?: string | number; replenishWeight?: string | number }

/** Types on the rebar's line, and posts a total of its own. */
const BODIES = {
  // The false total of 1.00 shows that amounts are worked out from the weights and not taken from
  // the body.
  lines: ({ itemList: [rebar, coil] }: PurchaseOrder, typed: Typed) => ({
    steelItemList: [{ ...rebar, ...typed, totalPrice: '1.00' }, entered(coil, 18.391)],
  }),
  order: (order: PurchaseOrder, typed: Typed) => ({
    ...order,
    itemList: [{ ...order.itemList[0], ...typed }, entered(order.itemList[1], 18.391)],
  }),
}

test.each(['lines', 'order'] as const)('typed weights count, posted as %s', async (shape) => {
  const { order } = await delivered()
  const post = (typed: Typed) =>
    trader.post(`${ORDER_PATH}/addPurchaseTuiBu`, BODIES[shape](order, typed))
  await expect(post({ ruturnWeight: -1 })).rejects.toThrow('重量不能小于0')
  // One kilogram above the 32.517 t ordered.
  await expect(post({ ruturnWeight: 32.518 })).rejects.toThrow('不能大于合同重量')

  // The typed weight replaces the waybill's shortage of 1.569 t and leaves 30 t: 119771.49 −
  // 110500.50 = 9270.99. The blank replenishment adds nothing, so 498.58 is the coil's alone.
  const { id } = await post({ ruturnWeight: '2.517', replenishWeight: '' })
  expect(await read(id)).toMatchObject({ totalReturnPrice: 9270.99, totalReplenishPrice: 498.58 })
  await approvalOf(demo, APPROVAL.purchaseReturn, id).approve()
  // Here approval does move the goods' value: 110500.50 for 30 t of rebar + 71635.70 for the coil.
  expect(owed(order)).toBe(182136.2)
})
