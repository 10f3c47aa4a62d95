/*
 * Covers what happens when the goods that arrive, or the money paid, differ from what was agreed:
 * returns, refunds, offsets, typed weights and a corrected invoice. Most tests start from
 * overpaidOrder, where one product came short, the other came over, and the payment exceeds the
 * value received. The first test instead walks the whole way on screen and checks the home page
 * against a figure read at the start. Amounts carry over from step to step, so changing one weight
 * or payment shifts the expectations after it.
 */
import { sum } from '@common/decimal'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import type { Demo } from '@server/service/core/demo'
import { demoCredit, demoPaid, demoPrepaidOrder } from '@server/service/payments/demo'
import { demoOrder } from '@server/service/purchase/demo'
import { demoReceivable } from '@server/service/receivables/demo'
import { demoRefund } from '@server/service/refunds/demo'
import { demoUnevenDelivery } from '@server/service/returns/demo'
import { openOrder, orderIs } from './support/deal/order'
import {
  applyForBatch,
  applyForPayment,
  approveApplication,
  CREDIT_PAGE,
  creditShows,
  openCredit,
  openNewestPayable,
  pay,
} from './support/deal/payment'
import {
  confirmRefund,
  fillRefund,
  makeOffset,
  makeReturn,
  REFUND_PAGE,
  RETURN_PAGE,
} from './support/deal/refund'
import { deliver } from './support/deal/waybill'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  goToTab,
  isRefused,
  openFromWorkbench,
  pick,
  readFigure,
  submitForApproval,
} from './support/steps'

const ORDER_PAGE = '/pages/purchase/purchase-detail/purchase-detail'
const ADJUSTMENT = '请输入调整金额 :元'
const AMOUNT = '请输入退款金额'

/** 190000 has been paid, and goods for 185628.02 have come. */
async function overpaidOrder(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const order = await demoPrepaidOrder(demo)
  await demoPaid(demo, demoCredit(trader, order), 190_000)
  // The delivered weights differ from the ordered 32.517 and 18.263: 1.569 t too little of the
  // first product and 0.128 t too much of the second. The excess paid is 190000 - 185628.02 =
  // 4371.98.
  await demoUnevenDelivery(trader, order, [30.948, 18.391])
  return { id: order.id, credit: demoCredit(trader, order) }
}

/**
 * Several lines may show the same placeholder; the first one is read.
 */
const keeps = (phone: Phone, placeholder: string, typed: string) =>
  expect(phone.screen.getByPlaceholder(placeholder).first()).toHaveValue(typed)

const openPayables = (phone: Phone) => readFigure(phone, '待付款金额 (元)')

test('less arrives than was paid for, the excess comes back, and every credit is settled', async ({
  phoneOf,
  server,
}) => {
  const [id, otherId] = await server.arrange(async (demo) => {
    const [order, other] = [await demoPrepaidOrder(demo), await demoPrepaidOrder(demo)]
    // The goods of the second order are paid for in advance, which leaves its freight for the
    // batch payment near the end.
    await demoPaid(demo, demoCredit(demo.as(PEOPLE.trader), other))
    return [order.id, other.id]
  })
  const trader = await phoneOf(PEOPLE.trader)
  const approvers = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  async function approve(title: string) {
    await submitForApproval(trader)
    // The approvers are taken in turn, because the director can act once the manager has.
    for (const [at, phone] of approvers.entries()) await approveTodo(phone, title, `同意${at}`)
  }
  async function openOwnOrder(state: string) {
    await openFromWorkbench(trader, '采购订单')
    await openOrder(trader, `采购单号：${id}`)
    await orderIs(trader, state)
  }
  // The figure is loaded after the page opens, so it is awaited before being kept as the baseline.
  // This needs something to be payable already; with nothing open the wait would run out.
  await expect.poll(() => openPayables(trader)).toBeGreaterThan(0)
  const openBefore = await openPayables(trader)
  async function homeShows(open: number) {
    await goToTab(trader, '首页')
    // The home page also counts payables that belong to other orders, hence the comparison with
    // the baseline plus this test's own share.
    await expect.poll(() => openPayables(trader)).toBe(sum([openBefore, open]))
  }

  await openCredit(trader, id, '货款')
  await applyForPayment(trader, '190000')
  await approveApplication(trader, ...approvers)
  await openNewestPayable(trader)
  await pay(trader, '149999.99')
  // Without an amount the rest is paid: 190000 - 149999.99 = 40000.01.
  await pay(trader)

  await openOwnOrder('待发货')
  await deliver(trader, ['32.517', '18.263'], ['30.948', '18.391'])

  await openCredit(trader, id, '货款')
  // The balance is what the goods are worth less what was paid: 185628.02 - 190000 = -4371.98. A
  // negative balance is money the supplier owes back.
  await creditShows(trader, '待退款', { 实际金额: '185628.02', 挂账金额: '-4371.98' })
  await openOwnOrder('待销售')
  await makeReturn(trader)

  await trader.tap('修改')
  await trader.type(ADJUSTMENT, '-6000')
  // The goods sent back are worth 5779.17, so a larger deduction would make the return negative.
  // The refused value stays in the field instead of being cut to the limit.
  await isRefused(trader, '调整金额不能小于-5779.17元')
  await keeps(trader, ADJUSTMENT, '-6000')
  await trader.type(ADJUSTMENT, '120.5')
  // 5779.17 for the goods, 134.23 freight and the adjustment of 120.50 make 6033.90.
  await trader.sees('退货总金额（含运杂费）：6033.90元')
  await trader.tap('保存提交')
  await trader.isAt(RETURN_PAGE)
  await trader.sees('退货总金额（含运杂费）6033.90', '总金额：6033.90元', '总金额：509.53元')
  await approve('采购退补货审批')

  await openCredit(trader, id, '货款')
  // The adjustment raises the return to 5779.17 + 120.50 = 5899.67 and lowers the actual amount by
  // as much, to 185507.52. Against the 190000 paid, that leaves 4492.48 to come back.
  await creditShows(trader, '待退款', {
    退货金额: '5899.67',
    补货金额: '498.58',
    实际金额: '185507.52',
    挂账金额: '-4492.48',
  })
  await fillRefund(trader)
  // The form proposes the whole refundable amount. One cent more is refused, and exactly that
  // amount is accepted.
  await keeps(trader, AMOUNT, '4492.48')
  await trader.type(AMOUNT, '4492.49')
  await isRefused(trader, '不能大于可退的4492.48元', '确认提交')
  await trader.type(AMOUNT, '4492.48')
  await confirmRefund(trader)
  await approve('采购退款审批')

  await openCredit(trader, id, '货款')
  await creditShows(trader, '已结清', { 已申请退款金额: '4492.48', 挂账金额: '0.00' })
  // Once the refund is approved, this order adds nothing to what is payable.
  await homeShows(0)

  // 4220.95 for what arrived of this order, and 4344.23 for the other.
  await applyForBatch(trader, [id, otherId], '运费')
  await approveApplication(trader, ...approvers)
  // 4220.95 + 4344.23 = 8565.18, paid below in one go for both orders.
  await homeShows(8565.18)
  await openNewestPayable(trader)
  await pay(trader)
  await homeShows(0)

  await openFromWorkbench(trader, '采购挂账')
  for (const orderId of [id, otherId]) {
    const settled = /已结清.*挂账金额0\.00/
    // The array demands exactly two cards for each order, goods and freight, both settled with a
    // balance of 0.00.
    await expect(trader.card(`采购单号：${orderId}`)).toHaveText([settled, settled])
  }
})

test('a refund that is sent again, or by a colleague too, is asked once', async ({
  phoneOf,
  server,
}) => {
  const { credit } = await server.arrange(overpaidOrder)
  const trader = await phoneOf(PEOPLE.trader, `${CREDIT_PAGE}?id=${credit.id}`)
  const manager = await phoneOf(PEOPLE.manager, `${CREDIT_PAGE}?id=${credit.id}`)
  // The manager's form is filled before the trader sends anything, so it still holds the amount
  // from before that refund.
  await fillRefund(manager)
  await fillRefund(trader)
  await trader.type(AMOUNT, '1000')

  await trader.page.route('**/cloud/ksn-request', async (route) => {
    // The server receives and handles the request, and then the answer is dropped. The phone
    // reports a network failure although the refund exists, which makes the second sending a
    // repeat.
    await route.fetch()
    await route.abort()
  })
  await isRefused(trader, /网络/, '确认提交')
  await trader.page.unrouteAll()
  await confirmRefund(trader)

  // 4371.98 - 1000 = 3371.98 is left. Had the repeated request counted twice, the limit would be
  // 2371.98.
  await isRefused(manager, '不能大于可退的3371.98元', '确认提交')
  await manager.back({ leaving: true })
  await creditShows(manager, '待退款', { 已申请退款金额: '1000.00', 挂账金额: '-3371.98' })
})

test('a rejected refund is corrected and submitted again', async ({ phoneOf, server }) => {
  const { id } = await server.arrange(async (demo) =>
    demoRefund(demo, (await overpaidOrder(demo)).credit, REVIEW.rejected),
  )
  const trader = await phoneOf(PEOPLE.trader, `${REFUND_PAGE}?id=${id}`)
  await chooseAction(trader, '操作', '修改')
  await trader.type('请输入备注', '余款下月退回')
  await trader.type(AMOUNT, '')
  await isRefused(trader, '退款金额必须大于0！')
  await trader.type(AMOUNT, '4000')
  await trader.tap('保存提交')
  await trader.sees('退款金额4000.00', '余款下月退回')
  await submitForApproval(trader)
  await chooseAction(trader, '操作', '修改')
  // Once submitted for approval, the refund is closed to changes.
  await trader.isTold('此订单当前状态不可修改')
})

test('a customer gets back what it paid too much, and no more', async ({ phoneOf, server }) => {
  const { id } = await server.arrange((demo) => demoReceivable(demo, { received: 234_052.9 }))
  const trader = await phoneOf(
    PEOPLE.trader,
    `/pages/collect-pay/collect-detail/collect-detail?id=${id}`,
  )
  await fillRefund(trader)
  // 234052.90 was received against 234026.98 due, which is 25.92 too much.
  await trader.sees('剩余应退：-25.92元')
  await isRefused(trader, '请选择退款银行', '确认提交')
  await pick(trader, '请选择退款账号', [/银行-/])
  await trader.attach()
  // The amount in the form has not been touched yet; it exceeds the excess and is refused until
  // 25.92 is typed.
  await isRefused(trader, '不能大于多收的25.92元', '确认提交')
  await trader.type(AMOUNT, '25.92')
  await trader.tap('确认提交')
  await trader.isTold('提交成功')
  await trader.sees('收款记录')
  // With the excess returned, there is nothing left to apply for.
  await expect(trader.screen.getByRole('button', { name: '申请退款' })).toBeHidden()
})

test('an offset is made from the order, corrected and submitted', async ({ phoneOf, server }) => {
  const { id } = await server.arrange(overpaidOrder)
  const trader = await phoneOf(PEOPLE.trader, `${ORDER_PAGE}?id=${id}`)
  await makeOffset(trader)
  // The totals come from the delivery: 32.517 - 30.948 = 1.569 short, and 18.391 - 18.263 = 0.128
  // over.
  await trader.sees('退货冲抵合计：1.569吨', '补货冲抵合计：0.128吨')

  // The same offset is opened in its editor by swapping the page name in the address; the query
  // with its id stays.
  await trader.page.goto(trader.page.url().replace('order-text/order-text', 'order/order-edit'))
  await trader.type('请输入退货重量', '40')
  // Only 32.517 t were ordered, so returning 40 would leave less than nothing. With 2.5 the first
  // line keeps 30.017, and 30.017 + 18.391 gives the 48.408 on the card.
  await isRefused(trader, '冲抵后销售重量不能小于0', '确认')
  await trader.type('请输入退货重量', '2.5')
  await trader.sees('冲抵后销售重量30.017', '退货总量2.500')
  await trader.tap('确认')
  await trader.card('销售实际重量48.408').tap()
  await trader.tap('提交审核')
  await trader.tap('提交')
  await trader.sees('等待审批', '撤回审批')
})

test('a delivery is settled by typed weights', async ({ phoneOf, server }) => {
  const { id } = await server.arrange(overpaidOrder)
  const trader = await phoneOf(PEOPLE.trader, `/pages/purchaseplan/return-goods?id=${id}`)
  await trader.type('请输入实际重量', '30.517')
  // Typing the actual weight works out the return: 32.517 - 30.517 = 2.000 t. Emptying the field
  // brings it back to zero, not to the full ordered weight.
  await trader.sees('退货总量：2.000吨', '退货总额：7537.80元')
  await trader.type('请输入实际重量', '')
  await trader.sees('退货总量：0.000吨')
  await trader.type('请输入退货重量', '33')
  // 33 is more than the 32.517 t under contract. Typing the actual weight again replaces the
  // refused return weight.
  await isRefused(trader, '退货重量不能大于合同重量', '确认')
  await trader.type('请输入实际重量', '30.517')
  await trader.tap('确认')
  await trader.isAt('/pages/purchase/purchase-list/purchase-list')

  await trader.page.goto(`/pages/purchaseplan/purchase-offset?id=${id}`)
  await trader.type('请输入退货重量', '2')
  await trader.tap('确认')
  await trader.isTold('操作成功')

  await trader.page.goto('/pages/purchase/purchaseretrieve/purchaseretrieve')
  await expect(trader.card(`采购订单:${id}`)).toContainText('总退款7537.80')
})

test('an uploaded invoice is corrected and approved', async ({ phoneOf, server }) => {
  const { id } = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.awaitsDelivery))
  const trader = await phoneOf(PEOPLE.trader, `${ORDER_PAGE}?id=${id}`)
  await chooseAction(trader, '操作', '上传发票')
  await trader.attach()
  await trader.type('请输入发票金额', '1900')
  await trader.type('请输入发票号码', '0071')
  await trader.tap('确认上传')
  await trader.isTold('上传成功')

  await openFromWorkbench(trader, '采购发票')
  await trader.card(`采购订单：${id}`).tap()
  await chooseAction(trader, '操作', '修改')
  // The first amount was entered wrongly on purpose; the correction must reach the invoice before
  // it goes for approval.
  await trader.type('请输入发票金额', '190722.7')
  await trader.tap('保存提交')
  await trader.sees('发票金额190722.70', '合同总额119600.00')
  await submitForApproval(trader)
  const manager = await phoneOf(PEOPLE.manager)
  await approveTodo(manager, '采购发票审批', '票面无误')
})
