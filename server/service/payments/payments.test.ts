/*
 * Tests applications, payables and payments through the service's own operations, along with their
 * effect on credits and orders. Most tests buy an order of 10 tonnes, apply on its goods or
 * carriage, and then change something on one side to see whether the other follows. The helpers
 * wrap an application with the steps that can be taken on it and read its state anew when asked.
 * Amounts are often one cent over or under a limit, to show exactly where it lies.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { CREDIT, type Credit } from '@common/credit'
import { sum } from '@common/decimal'
import type { IndexInfo } from '@common/home'
import { PAYABLE, type Payable, type Payrecord } from '@common/payment'
import { PAY_TYPE, PAYMENT_APPLICATION, type Payapply } from '@common/payment-application'
import { ORDER_PAYMENT, PURCHASE_ORDER, type PurchaseOrderForm } from '@common/purchase-order'
import { approvalOf } from '../approvals/demo'
import { LAPSED } from '../approvals/lapsing'
import type { Actor } from '../core/demo'
import { CREDIT_PATH } from '../credits/records'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { completeDelivery } from '../purchase/progress'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { testService } from '../testing'
import { demoPublish } from '../transport/demo'
import { demoApply, demoCredit, demoEditApplication, demoPaid, demoPay } from './demo'
import { PAYMENT_APPLICATION_PATH, PAYABLE_PATH, payableOf, PAYMENT_PATH } from './records'

/**
 * All tests share this one service and its data, so each buys its own orders, and totals are
 * compared with an earlier reading.
 */
const { demo, trader, manager, supplierTrader } = await testService()

const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 10, 1000, { freight: 10 })]

/** 10,000 for the goods and 100 for their carriage. */
const buy = (changes?: Partial<PurchaseOrderForm>) =>
  demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList, ...changes })
const prepaid = (paymentPrice: number) => ({ paymentStatus: ORDER_PAYMENT.prepaid, paymentPrice })

type Ref = { id: number }
/**
 * Each line arrives with the same tonnage. With 9 of the 10 tonnes, 9000 is owed for the goods and
 * 90 for their carriage.
 */
const deliver = (order: Ref, tonnes: number) => completeDelivery(trader.call, order, () => tonnes)
const statusOf = (order: Ref) => purchaseOrders.get(trader.call, order.id).status
const returnGoods = (order: Ref) =>
  trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${order.id}`)
const unpay = (paymentId: number) => trader.del(`${PAYMENT_PATH}/dell/${paymentId}`)

/**
 * Makes the application as a draft and returns the steps that a test can take on it. `payable` and
 * `read` look at the stored state when called, so they can be used again after each step.
 */
async function apply(on: Credit | Credit[], amount?: number, more?: object) {
  const id = await demoApply(trader, on, amount, more)
  const approval = approvalOf(demo, APPROVAL.paymentApplication, id)
  const payable = () => payableOf(trader.call, { id })
  return {
    ...approval,
    id,
    payable,
    read: () => trader.get<Payapply>(`${PAYMENT_APPLICATION_PATH}/${id}`),
    edit: (totalPrice?: number) => demoEditApplication(trader, id, { totalPrice }),
    pay: (amount?: number, more?: object) => demoPay(trader, id, amount, more),
    close: () => trader.post(`${PAYABLE_PATH}/payOver/${payable()!.id}`),
    // Reopening takes a request to modify and then the approval of that request.
    async reopen() {
      await approval.requestModification()
      await approval.approve()
    },
  }
}

async function approved(on: Credit | Credit[], amount?: number) {
  const application = await apply(on, amount)
  await application.approve()
  return application
}

test('the home page counts drafts, and what is open on payables', async () => {
  const home = () => trader.post<IndexInfo>('/steel/steel/getIndexInfo')
  const before = await home()
  // The difference goes through `sum`, because a plain minus on such figures could leave a binary
  // remainder and fail the exact comparison.
  async function rise() {
    const { CGFKCount, CGFKAmount } = await home()
    return [CGFKCount - before.CGFKCount, sum([CGFKAmount, -before.CGFKAmount])]
  }
  const application = await apply(demoCredit(trader, await buy()), 9000.01)
  // A draft is counted, but nothing is due before there is a payable.
  expect(await rise()).toEqual([1, 0])
  await application.approve()
  // Approval takes it out of the drafts and puts its whole amount on a payable.
  expect(await rise()).toEqual([0, 9000.01])
  await application.pay(0.02)
  expect(await rise()).toEqual([0, 8999.99])
})

test('what one person has applied for, another cannot', async () => {
  const credit = demoCredit(trader, await buy())
  await demoApply(trader, credit, 6000)
  // 6000 of the 10000 is taken by the trader's draft, so 4000.01 is one cent too much.
  await expect(demoApply(manager, credit, 4000.01)).rejects.toThrow('现为4000.00元')
  await expect(demoApply(manager, credit, 0.004)).rejects.toThrow('金额有误')
  // The same credit named twice still offers its 4000 once.
  await expect(demoApply(manager, [credit, credit], 8000)).rejects.toThrow('现为4000.00元')
  await expect(demoApply(supplierTrader, credit, 1)).rejects.toThrow('不存在或无权查看')
})

test('of two people who apply or pay at the same moment, one is refused', async () => {
  const order = await buy()
  const credit = demoCredit(trader, order)
  // Waits for both attempts to end, and demands that exactly one has succeeded, whichever it is.
  async function together(step: (person: Actor) => Promise<number>) {
    const results = await Promise.allSettled([trader, manager].map(step))
    const done = results.filter((result) => result.status === 'fulfilled')
    expect(done).toHaveLength(1)
    return done[0].value
  }
  // Both ask for the whole credit, so the one that comes second finds nothing free.
  const id = await together((person) => demoApply(person, credit))
  await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
  // Each payment alone fits into 10000, but after the first just 4000 is open.
  await together((person) => demoPay(person, id, 6000))
  expect(demoCredit(trader, order)).toMatchObject({ applyPrice: 10_000, payedPrice: 6000 })
})

test('two drafts do not block each other, and only one of them gets through', async () => {
  const order = await buy()
  const [first, second] = [
    await apply(demoCredit(trader, order), 6000),
    await apply(demoCredit(trader, order), 4000),
  ]
  // The draft of 6000 does not stand in the way of this edit, although it would limit a new
  // application.
  await second.edit(10_000)
  await second.submit()
  // The submitted 10000 takes the whole credit, so nothing of the first draft fits any more.
  expect(await first.read()).toMatchObject({ status: LAPSED })
  await expect(first.submit()).rejects.toThrow('状态已变动')
  await second.reject()
  // The rejection frees the credit, and the first application claims its 6000 again.
  expect(demoCredit(trader, order)).toMatchObject({ applyPrice: 6000, balancePrice: 4000 })
  await first.submit()
  // It still asks for 10000, while the first has 6000 in approval.
  await expect(second.submit()).rejects.toThrow('最多可申请4000.00元')
})

test('a batch that is withdrawn when nothing is owed lapses, until something is again', async () => {
  const bought = [await buy(), await buy()]
  const freight = () => bought.map((order) => demoCredit(trader, order, 'carrier'))
  const batch = await apply(freight())
  await batch.submit()
  // Sets the carriage of both orders to 0 and contracts them again while the batch is in approval.
  for (const order of bought) {
    const free = order.itemList.map((line) => ({ ...line, freight: 0 }))
    const contractAgain = await modify(order, { itemList: free })
    await contractAgain()
  }
  // Back as a draft, it has no share with room left, and lapses.
  await batch.withdraw()
  const { status, creditId } = await batch.read()
  expect(status).toBe(LAPSED)
  for (const id of creditId.split(',')) {
    expect(await trader.get(`${CREDIT_PATH}/${id}`)).toMatchObject({ applyPrice: 0 })
  }

  // No changes means that the order is sent with its first freight again. Room on one of the two
  // credits is enough to bring the batch back.
  const contractAgain = await modify(bought[0], {})
  await contractAgain()
  expect(await batch.read()).toMatchObject({ status: PAYMENT_APPLICATION.draft })
})

test('the last approver cannot adopt more than is owed by then', async () => {
  const order = await buy()
  const application = await apply(demoCredit(trader, order))
  await application.submit()
  await expect(application.edit(1)).rejects.toThrow('请先撤回审批或提交修改审核')
  // The first approver agrees while 10000 is still owed. The delivery below comes before the last
  // one decides.
  await application.adopt()
  deliver(order, 9)
  // 9 tonnes leave 9000 owed against the 10000 applied for, and the refused approval must not
  // leave a payable behind.
  await expect(application.adopt()).rejects.toThrow('最多可申请9000.00元，请驳回')
  expect(application.payable()).toBeUndefined()
})

test('a batch fills its oldest credit first, is lowered to fit, and is paid whole', async () => {
  const [older, newer] = [await buy(), await buy()]
  // The newer credit is put first on purpose, to show that the order of the request does not
  // decide which is filled first.
  const freight = () => [newer, older].map((order) => demoCredit(trader, order, 'carrier'))
  await expect(demoApply(trader, [freight()[0], demoCredit(trader, older)])).rejects.toThrow(
    '请选择同一个供应商',
  )
  const batch = await apply(freight(), 180)
  // 180 fills the older credit with 100 and leaves 80 for the newer one, which is listed first
  // here.
  expect(freight().map((credit) => credit.applyPrice)).toEqual([80, 100])

  // The older order's carriage falls to 90, below its share of 100.
  deliver(older, 9)
  await expect(batch.submit()).rejects.toThrow(`采购单${older.id}现在最多可申请90.00元`)
  // The form shows what still fits, and stores nothing else.
  await expect(batch.edit(180)).rejects.toThrow('现在可申请170.00元')
  // 90 on the older credit and the unchanged 80 on the newer one.
  expect(await batch.read()).toMatchObject({ totalPrice: 170 })
  await batch.edit(170)
  expect(await batch.read()).toMatchObject({
    totalPrice: 170,
    purchaseOrderId: `${older.id},${newer.id}`,
  })
  await batch.approve()
  // 90 would cover one share exactly, but a batch is not paid in parts.
  await expect(batch.pay(90)).rejects.toThrow('批量付款须一次付清')
  const id = await batch.pay()
  // The newer credit has 20 of its 100 left on account, and the older one is settled with 90.
  expect(freight()).toMatchObject([
    { payedPrice: 80, balancePrice: 20, status: CREDIT.onAccount },
    { payedPrice: 90, balancePrice: 0, status: CREDIT.settled },
  ])
  // The order's id gets another name here, so that `id` still means the payment. Both orders must
  // list the same payment and the same application.
  for (const { id: purchaseOrderId } of [older, newer]) {
    const ofOrder = (path: string) => trader.get(path, { purchaseOrderId })
    expect(await ofOrder(`${PAYMENT_PATH}/listLink`)).toMatchObject([{ id }])
    expect(await ofOrder(`${PAYMENT_APPLICATION_PATH}/listByPurchaseOrderId`)).toMatchObject([
      { id: batch.id },
    ])
  }
})

// Each case spoils one field of a payment of 1 that would otherwise be accepted.
test.each([
  [{ payPrice: 10_000.01 }, '付款金额不能大于剩余应付金额'],
  [{ payPrice: '-1' }, '金额有误'],
  [{ payTime: '' }, '请选择付款日期'],
  [{ agreementContent: ',' }, '请上传付款凭证'],
])('a payment with %o is refused', async (fault, text) => {
  const application = await approved(demoCredit(trader, await buy()))
  await expect(application.pay(1, fault)).rejects.toThrow(text)
})

test('money goes to the account that was approved', async () => {
  const credit = demoCredit(trader, await buy(demoPayee(trader, 'seller', PARTNERS.supplier)))
  // An account that belongs to another partner cannot be chosen for this supplier.
  const strange = demoPartner(trader, PARTNERS.carrier).bankList[0].id
  await expect(apply(credit, 1, { supplierBankId: strange })).rejects.toThrow('请重新选择')

  const application = await approved(credit)
  const partner = demoPartner(trader, PARTNERS.supplier)
  const [account] = partner.bankList
  // Changes the number of the approved account in the partner's own data, after the approval.
  await trader.post('/system/tenant/company/editMallCompany', {
    ...partner,
    bankList: [{ ...account, tenantBankNum: '6217009999999999999' }],
  })
  // An account number in the request that differs from the payable's is refused.
  await expect(application.pay(1, { supplierBankNum: '1' })).rejects.toThrow('收款账户已变更')
  // Sends no account, so the payable's is used. The status in the request is ignored.
  const id = await application.pay(1, { status: 9 })
  // The payment carries the number that was approved, not the partner's new one.
  expect(await trader.get<Payrecord>(`${PAYMENT_PATH}/${id}`)).toMatchObject({
    supplierBankNum: account.tenantBankNum,
    status: PAY_TYPE.wire,
    imageList: [expect.any(String)],
  })
})

test('a payable closes only when paid, and opens again when a payment is deleted', async () => {
  const application = await approved(demoCredit(trader, await buy()))
  const first = await application.pay(4000)
  await expect(application.close()).rejects.toThrow('还有剩余未支付金额')
  // Without an amount it pays the 6000 that is still open.
  const second = await application.pay()
  await expect(application.pay(1)).rejects.toThrow('已付清')
  await expect(application.requestModification()).rejects.toThrow('已付清')
  await application.close()
  expect(application.payable()?.status).toBe(PAYABLE.closed)

  // Deleting a payment is possible after closing, and opens the payable again with its 6000.
  await unpay(second)
  expect(application.payable()).toMatchObject({ status: PAYABLE.paying, balancePrice: 6000 })
  await unpay(first)
  expect(application.payable()).toMatchObject({ status: PAYABLE.unpaid, payedPrice: 0 })
})

test('a reopened application keeps what it has paid, and its payable follows it', async () => {
  const order = await buy()
  const application = await approved(demoCredit(trader, order), 8000)
  const paymentId = await application.pay(3000)
  const figures = (totalPrice: number, balancePrice: number): Partial<Payable> => ({
    totalPrice,
    balancePrice,
  })

  await application.requestModification()
  // The payable still exists during the request, but it takes no payment until that is decided.
  await expect(application.pay(1)).rejects.toThrow('审批通过后才能付款')
  await application.reject()
  // The rejected request leaves 8000 approved, with 5000 open after the payment of 3000.
  expect(application.payable()).toMatchObject(figures(8000, 5000))

  await application.reopen()
  // Reopened, the payable shrinks to the 3000 paid, with a balance of 0, and so it can be closed.
  expect(application.payable()).toMatchObject(figures(3000, 0))
  await application.close()
  await expect(application.edit(2999.99)).rejects.toThrow('不能小于已付金额')
  await expect(demoEditApplication(manager, application.id, {})).rejects.toThrow('仅经办人')
  await application.edit(9000)
  await application.submit()
  await application.reject()
  // Once rejected, the application claims just the 3000 that was paid, not the 9000 it asks for.
  expect(demoCredit(trader, order)).toMatchObject({ applyPrice: 3000, balancePrice: 7000 })

  await application.approve()
  // The closed payable opens again, because approval of 9000 leaves 6000 to pay.
  expect(application.payable()).toMatchObject({ ...figures(9000, 6000), status: PAYABLE.paying })
  await application.reopen()
  // Reopened and with its one payment deleted, the application has nothing to hold a payable for.
  await unpay(paymentId)
  expect(application.payable()).toBeUndefined()
})

test('a prepaid order moves with its prepayment, until its delivery is published', async () => {
  const order = await buy(prepaid(5000))
  // The carriage is paid in full first, to show that it does not count towards the prepayment for
  // the goods.
  await demoPaid(demo, demoCredit(trader, order, 'carrier'))
  const application = await approved(demoCredit(trader, order))
  await application.pay(4999.99)
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsPrepayment)
  // The last cent completes the prepayment, and deleting it at once takes the order back to
  // waiting.
  await unpay(await application.pay(0.01))
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsPrepayment)

  const last = await application.pay(0.01)
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsDelivery)
  await demoPublish(trader, order)
  // Once the delivery is published, deleting the payment no longer moves the order back.
  await unpay(last)
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsDelivery)
})

test('no more is prepaid than is owed, and goods that have arrived are not awaited', async () => {
  // Asks for a prepayment of 20000 where the goods cost 10000.
  const order = await buy(prepaid(20_000))
  await demoPaid(demo, demoCredit(trader, order), 9000)
  // 9000 is still short of the 10000 owed.
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsPrepayment)
  deliver(order, 9)
  // With 9 tonnes delivered, 9000 is owed and paid. The goods have arrived, so the order skips the
  // wait for delivery.
  expect(statusOf(order)).toBe(PURCHASE_ORDER.awaitsSale)
})

/**
 * Reopens the order and stores the changes. Approving and contracting them is left to the returned
 * function, so a test can also stop while the changes are not yet approved.
 */
async function modify(order: Ref, changes: object) {
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification()
  await approval.approve()
  await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, ...changes })
  return async () => {
    await approval.approve()
    await trader.post(`${ORDER_PATH}/gentLetsign`, order)
  }
}

// With the same supplier one credit remains, 10000 less the 5000 paid. With another, the old
// credit is owed 5000 back and the new supplier's starts at the full 10000.
test.each([
  ['the same supplier', PARTNERS.settledSupplier, PURCHASE_ORDER.awaitsDelivery, [5000]],
  ['another', PARTNERS.supplier, PURCHASE_ORDER.awaitsPrepayment, [-5000, 10_000]],
])('a prepayment counts for an order that is modified to %s', async (_, name, status, balances) => {
  const order = await buy(prepaid(5000))
  await demoPaid(demo, demoCredit(trader, order), 5000)
  const contractAgain = await modify(order, demoPayee(trader, 'seller', name))
  await contractAgain()

  expect(statusOf(order)).toBe(status)
  // Sorted ascending, so that the former supplier's credit comes before the new one.
  const ofGoods = { purchaseOrderId: order.id, type: 1, isAsc: 'asc' }
  const rows = await trader.get<Credit[]>(`${CREDIT_PATH}/list`, ofGoods)
  expect(rows.map((credit) => credit.balancePrice)).toEqual(balances)
})

test('terms that nobody approved are not owed, even when the order is returned', async () => {
  const order = await buy()
  deliver(order, 10)
  const carriage = demoCredit(trader, order, 'carrier')
  // The returned function is not called, so the other carrier and the freight of 900 stay
  // unapproved.
  await modify(order, {
    ...demoPayee(trader, 'carrier', PARTNERS.carrierWithChoices),
    itemList: [{ ...order.itemList[0], freight: 900 }],
  })
  await returnGoods(order)
  // Nothing is owed for the returned goods, while the first carrier keeps its 100 for 10 tonnes at
  // the approved freight of 10.
  expect(await trader.get(`${CREDIT_PATH}/list`, { purchaseOrderId: order.id })).toMatchObject([
    { actualPrice: 0 },
    { id: carriage.id, actualPrice: 100, supplierName: PARTNERS.carrier },
  ])
})

test('goods are returned only once no payment is due, and what was paid is owed back', async () => {
  const order = await buy()
  const application = await apply(demoCredit(trader, order))
  await application.submit()
  await expect(returnGoods(order)).rejects.toThrow('正在审批中')
  await application.approve()
  await application.pay(2500)
  // 7500 of the approved 10000 is still to be paid.
  await expect(returnGoods(order)).rejects.toThrow('还不能退款退货')
  // Reopening lowers the payable to the 2500 paid, so that no payment is due and the return can go
  // ahead.
  await application.reopen()
  await returnGoods(order)
  expect(demoCredit(trader, order)).toMatchObject({
    balancePrice: -2500,
    status: CREDIT.awaitsRefund,
  })
  // It still asks for 10000, and the 2500 already paid is the most that it can keep.
  await expect(application.submit()).rejects.toThrow('最多可申请2500.00元')
})

test("an order's own request applies on its goods, and may leave the rest for later", async () => {
  const order = await buy()
  const request = (totalPrice: string, purchaseOrderId = order.id) =>
    trader.post(`${PAYMENT_APPLICATION_PATH}/addPurchaseOrderPayapply`, {
      purchaseOrderId,
      totalPrice,
    })
  const uncontracted = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await expect(request('1', uncontracted.id)).rejects.toThrow('上传合同后')
  // Leaves everything on account and makes no application, so the next request still has the full
  // 10000.
  await request('0')
  const { id } = await request('2500.5')
  // The draft alone lowers the balance: 10000 - 2500.5.
  expect(demoCredit(trader, order).balancePrice).toBe(7499.5)
  // The request named no bank account. That is accepted for a draft but not on submission.
  await expect(approvalOf(demo, APPROVAL.paymentApplication, id).submit()).rejects.toThrow(
    '选择收款银行',
  )
})
