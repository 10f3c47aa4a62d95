/*
 * Tests refunds asked back from a supplier, each on a fresh order that was paid in full and
 * delivered short. The tests follow the credit's balance and state while the refund is drafted,
 * approved, rejected or lapses, and while the delivery or a return changes what is owed underneath
 * it.
 */
import { expect, test } from 'vitest'
import { CREDIT } from '@common/credit'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { LAPSED } from '../approvals/lapsing'
import { demoCredit, demoPaid } from '../payments/demo'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { demoReturn, demoUnevenDelivery } from '../returns/demo'
import { testService } from '../testing'
import { demoEditRefund, demoRefund, demoRefundTerms } from './demo'
import { REFUND_PATH } from './records'

const { demo, trader, supplierTrader } = await testService()

const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 10, 4000.3)]
const EXCESS = 4000.3

/** Ten tonnes were paid for, and nine came. */
async function overpaid() {
  // Ten tonnes at 4000.30 cost 40003.00 and are paid before delivery; nine are worth 36002.70,
  // which leaves the excess of 4000.30.
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  await demoPaid(demo, demoCredit(trader, order))
  const trip = await demoUnevenDelivery(trader, order, [9])
  // Sets the unloaded weight of the one line and keeps the rest as read, which changes what is
  // owed after the payment.
  async function correct(dischargeWeight: number) {
    await trip.edit({ itemList: [{ ...(await trip.read()).itemList[0], dischargeWeight }] })
  }
  // The credit is a function so that each call reads its present figures.
  return { order, correct, credit: () => demoCredit(trader, order) }
}

// A draft already takes up the excess, so the balance is 0 from the start, but the credit is
// settled only on approval. A rejection releases the amount, and the balance is -4000.30 again.
test.each([
  [REVIEW.draft, 0, CREDIT.inProgress],
  [REVIEW.inApproval, 0, CREDIT.inProgress],
  [REVIEW.approved, 0, CREDIT.settled],
  [REVIEW.rejected, -EXCESS, CREDIT.awaitsRefund],
  [REVIEW.inModificationApproval, 0, CREDIT.settled],
  [REVIEW.reopened, 0, CREDIT.inProgress],
] as const)('a refund at %d leaves its credit at %d, in state %d', async (at, balance, status) => {
  const { credit } = await overpaid()
  await demoRefund(demo, credit(), at)
  expect(credit()).toMatchObject({ balancePrice: balance, status })
})

test.each([
  [{ totalPrice: '4000.31' }, '退款金额不能大于可退的4000.30元'],
  [{ totalPrice: 0.004 }, '退款金额必须大于0'],
  [{ totalPrice: -1 }, '退款金额必须大于0'],
  [{ totalPrice: '' }, '退款金额必须大于0'],
  [{ payEndTime: '' }, '请选择最后付款时间'],
])('%j is refused, on a new refund and on a changed one', async (typed, refusal) => {
  const { credit } = await overpaid()
  // A valid refund of 1 with one field spoiled.
  const body = { ...demoRefundTerms(1), creditId: credit().id, ...typed }
  await expect(trader.post(REFUND_PATH, body)).rejects.toThrow(refusal)

  // The stored draft of 1 does not lower its own limit: raising it to 4000.31 is refused with the
  // same 4000.30 as for a new refund.
  const { id } = await demoRefund(demo, credit(), REVIEW.draft, 1)
  await expect(demoEditRefund(trader, id, typed)).rejects.toThrow(refusal)
})

test('what is posted of its credit, its payee and its state is not believed', async () => {
  // Two separate credits, so that a refund landing on the wrong one would show.
  const [{ credit }, other] = [await overpaid(), await overpaid()]
  const forged = { supplierId: 1, purchaseOrderId: other.order.id, status: REVIEW.approved }
  const body = { ...demoRefundTerms(100), creditId: credit().id, ...forged }
  await expect(supplierTrader.post(REFUND_PATH, body)).rejects.toThrow('无权查看')

  const { id } = await trader.post(REFUND_PATH, body)
  await demoEditRefund(trader, id, { ...forged, creditId: other.credit().id, totalPrice: '200' })
  const { supplierId, purchaseOrderId, refundPrice } = credit()
  expect(await trader.get(`${REFUND_PATH}/${id}`)).toMatchObject({
    supplierId,
    purchaseOrderId,
    status: REVIEW.draft,
  })
  // The edit replaced the 100 by 200 on the refund's own credit instead of adding to it, and the
  // credit named in the forged edit was not touched.
  expect([refundPrice, other.credit().refundPrice]).toEqual([200, 0])
})

test('nothing is asked back twice: not from a stale page, nor by a rejected refund', async () => {
  const { credit } = await overpaid()
  // Kept from before any refund. The helper asks for this credit's negative balance, so it goes on
  // asking for 4000.30 after the excess has been claimed.
  const stale = credit()
  const rejected = await demoRefund(demo, stale, REVIEW.rejected)
  // Passes because the rejection before it gave the amount back; the third attempt finds nothing
  // left.
  const second = await demoRefund(demo, stale, REVIEW.draft)
  await expect(demoRefund(demo, stale, REVIEW.draft)).rejects.toThrow('请勿重复申请')

  await second.submit()
  // A rejected refund may be submitted again only while there is room, and the second one now
  // holds all of it.
  await expect(rejected.submit()).rejects.toThrow('已没有可退的款项')
  await expect(demoEditRefund(trader, second.id, { totalPrice: 1 })).rejects.toThrow('不能修改')
  await second.approve()
  expect(credit()).toMatchObject({ refundPrice: EXCESS, status: CREDIT.settled })
})

test('when more is owed after all, the last adoption is refused and a smaller refund passes', async () => {
  const { credit, correct } = await overpaid()
  const refund = await demoRefund(demo, credit(), REVIEW.inApproval)
  // At 9.5 tonnes 38002.85 is owed, so just 2000.15 of the 40003.00 is too much, and the pending
  // refund of 4000.30 no longer fits.
  await correct(9.5)
  await expect(refund.approve()).rejects.toThrow('不能大于可退的2000.15元')

  // A refund in approval cannot be edited, so it must be rejected before its amount can be
  // lowered.
  await refund.reject()
  await demoEditRefund(trader, refund.id, { totalPrice: 2000.15 })
  await refund.approve()
  expect(credit()).toMatchObject({ balancePrice: 0, status: CREDIT.settled })
})

test('a draft that is no longer due lapses, and comes back with the excess', async () => {
  const { credit, correct } = await overpaid()
  const { id } = await demoRefund(demo, credit(), REVIEW.draft)
  const figures = async () => [
    (await trader.get(`${REFUND_PATH}/${id}`)).status,
    credit().refundPrice,
  ]
  // With ten tonnes delivered nothing is overpaid. The draft lapses and its claim counts as
  // rejected, so the credit's refund sum drops to 0.
  await correct(10)
  expect(await figures()).toEqual([LAPSED, 0])
  await correct(9)
  expect(await figures()).toEqual([REVIEW.draft, EXCESS])
})

test('what was refunded on a return that is reopened is owed again', async () => {
  const { order, credit } = await overpaid()
  const adjusting = await demoReturn(demo, order, REVIEW.approved, [500])
  // The approved return adds 500 to the excess, so 4500.30 is refunded. Once the return is
  // reopened just 4000.30 was too much, and the 500 is owed to the supplier.
  await demoRefund(demo, credit(), REVIEW.approved)
  await adjusting.requestModification()
  await adjusting.approve()
  expect(credit()).toMatchObject({ balancePrice: 500, status: CREDIT.onAccount })

  await demoPaid(demo, credit())
  expect(credit()).toMatchObject({ balancePrice: 0, status: CREDIT.settled })
})
