/*
 * Takes one prepaid order through application, two payments, a short delivery, a return and a
 * refund, and checks its figures after each step. The steps build on each other, so their order
 * matters.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { REVIEW } from '@common/review'
import { approvalOf } from '../approvals/demo'
import { purchaseOrders } from '../purchase/records'
import { demoRefund } from '../refunds/demo'
import { demoReturn, demoUnevenDelivery } from '../returns/demo'
import { testService } from '../testing'
import { demoApply, demoCredit, demoPay, demoPrepaidOrder } from './demo'

const { demo, trader } = await testService()

// The figures were worked out by hand.
test('a prepaid order that arrives short is settled to the cent at each step', async () => {
  const order = await demoPrepaidOrder(demo)
  // Reads the credit anew on each call, since every step changes it.
  const goods = () => demoCredit(trader, order)

  /** Actual, applied, paid, asked back, balance; the credit's state and the order's. */
  function standsAt(...expected: number[]) {
    const { actualPrice, applyPrice, payedPrice, refundPrice, balancePrice, status } = goods()
    const figures = [actualPrice, applyPrice, payedPrice, refundPrice, balancePrice]
    expect([...figures, status, purchaseOrders.get(trader.call, order.id).status]).toEqual(expected)
  }

  standsAt(190908.61, 0, 0, 0, 190908.61, 1, 6)
  const id = await demoApply(trader, goods(), '190000')
  await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
  // 190908.61 - 190000 leaves 908.61: the balance falls by what is applied for, before anything is
  // paid.
  standsAt(190908.61, 190000, 0, 0, 908.61, 1, 6)
  // One cent short of the prepaid 150000, so the order stays in state 6 until the next payment.
  await demoPay(trader, id, '149999.99')
  standsAt(190908.61, 190000, 149999.99, 0, 908.61, 1, 6)
  await demoPay(trader, id, '40000.01')
  standsAt(190908.61, 190000, 190000, 0, 908.61, 1, 7)

  await demoUnevenDelivery(trader, order, [30.948, 18.391])
  // 185628.02 - 190000 = -4371.98: the supplier now owes money back.
  standsAt(185628.02, 190000, 190000, 0, -4371.98, 3, 8)
  await demoReturn(demo, order, REVIEW.approved, [120.5])
  standsAt(185507.52, 190000, 190000, 0, -4492.48, 3, 8)
  // 190908.61 - 5899.67 + 498.58 gives the 185507.52 above.
  expect(goods()).toMatchObject({ returnPrice: 5899.67, replenishPrice: 498.58 })
  expect(demoCredit(trader, order, 'carrier')).toMatchObject({
    totalPrice: 4344.23,
    returnPrice: 134.23,
    replenishPrice: 10.95,
    balancePrice: 4220.95,
  })

  // One cent more than the overpaid 4492.48.
  await expect(demoRefund(demo, goods(), REVIEW.draft, 4492.49)).rejects.toThrow('4492.48')
  const refund = await demoRefund(demo, goods(), REVIEW.draft)
  // The unapproved refund already brings the balance to 0; approval changes just the credit's
  // state.
  standsAt(185507.52, 190000, 190000, 4492.48, 0, 4, 8)
  await refund.approve()
  standsAt(185507.52, 190000, 190000, 4492.48, 0, 2, 8)
})
