/*
 * Follows money owed to suppliers from a credit through application, approval and payable to the
 * recorded payments. Most steps go through the phone, while server.arrange creates orders,
 * applications and payments directly when they are just the starting point. The later tests cut
 * off replies or change data behind an open form, and then count records and open amounts to show
 * that nothing was paid or applied for twice.
 */
import { APPROVAL } from '@common/approval'
import { sum } from '@common/decimal'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { approvalOf } from '@server/service/approvals/demo'
import { demoApply, demoCredit, demoPay, demoPrepaidOrder } from '@server/service/payments/demo'
import { payableOf } from '@server/service/payments/records'
import { demoOrder } from '@server/service/purchase/demo'
import { openOrder, orderIs } from './support/deal/order'
import {
  APPLICATION_LIST,
  APPLICATION_PAGE,
  applyForBatch,
  applyForPayment,
  approveApplication,
  confirmPayment,
  creditCard,
  creditShows,
  fillPayment,
  fillTerms,
  openCredit,
  openNewestApplication,
  openNewestPayable,
  pay,
  PAYABLE_PAGE,
  PAYMENT_LIST,
  tickCredit,
} from './support/deal/payment'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  chooseAction,
  goToTab,
  isRefused,
  openFromWorkbench,
  pick,
  readFigure,
} from './support/steps'

const openPayables = (phone: Phone) => readFigure(phone, '待付款金额 (元)')

test('a prepaid order is applied for, approved, paid in two parts, and moves on', async ({
  phoneOf,
  server,
}) => {
  const { id } = await server.arrange(demoPrepaidOrder)
  const trader = await phoneOf(PEOPLE.trader)
  // The baseline is read once the figure is above zero; a value taken while the page still loads
  // would put each later comparison off.
  await expect.poll(() => openPayables(trader)).toBeGreaterThan(0)
  const before = await openPayables(trader)

  // Checks the home page and the order together and leaves the trader on the order page. The open
  // amount is relative to the baseline, so payables already in the demo data do not matter.
  async function orderAndHomeShow(state: string, open: number) {
    await goToTab(trader, '首页')
    // The comparison is exact, so the expected figure is built with the decimal helper and not
    // with a plain addition, which could leave a binary rounding error on amounts such as
    // 40000.01.
    await expect.poll(() => openPayables(trader)).toBe(sum([before, open]))
    await openFromWorkbench(trader, '采购订单')
    await openOrder(trader, String(id))
    await orderIs(trader, state)
  }

  await openCredit(trader, id, '货款')
  await creditShows(trader, '挂帐中', { 实际金额: '190908.61', 挂账金额: '190908.61' })
  await applyForPayment(trader, '190000')
  await approveApplication(trader, await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director))
  await orderAndHomeShow('待申请付款', 190_000)

  await openNewestPayable(trader)
  // 190000 less 149999.99 leaves 40000.01, so a slip of one cent would show in the next two
  // checks.
  await pay(trader, '149999.99')
  await trader.sees('未付金额40000.01')
  await orderAndHomeShow('待申请付款', 40_000.01)

  await openNewestPayable(trader)
  // Without an amount the form's preset is paid, here the remaining 40000.01.
  await pay(trader)
  await trader.tap('付款完成')
  await trader.sees('已完成')
  await orderAndHomeShow('待发货', 0)
  // The pattern also fixes the order of the payments: the later one, 40000.01, stands before the
  // earlier 149999.99.
  await trader.sees('申请金额:190000.00', /付款金额:40000\.01.*付款金额:149999\.99/)

  await openCredit(trader, id, '货款')
  // The credit stays open, because 190908.61 less the 190000 applied for leaves 908.61.
  await creditShows(trader, '挂帐中', {
    已申请金额: '190000.00',
    已付金额: '190000.00',
    挂账金额: '908.61',
  })
})

test("a carrier's credits of two orders are paid in one batch", async ({ phoneOf, server }) => {
  const ids = await server.arrange(async (demo) => [
    (await demoPrepaidOrder(demo)).id,
    (await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)).id,
  ])
  const trader = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(trader, '采购挂账')
  await trader.tap('选择挂帐单')
  await tickCredit(trader, ids[0], '运费')
  await tickCredit(trader, ids[1], '货款')
  // The freight of one order and the goods of the other are owed to different suppliers, and a
  // batch may have just one.
  await isRefused(trader, '请选择同一个供应商', '批量付款')

  await applyForBatch(trader, ids, '运费')
  await approveApplication(trader, await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director))
  await openNewestPayable(trader)
  // 4344.23 and 4314.60
  await trader.sees('应付金额8658.83', `关联采购ID${ids.join(',')}`)
  await fillPayment(trader)
  // The amount of a batch cannot be typed over, so the payment settles both credits in full, as
  // the checks below expect.
  await expect(trader.screen.getByPlaceholder('请输入付款金额')).toBeDisabled()
  await confirmPayment(trader)

  await openFromWorkbench(trader, '采购挂账')
  for (const id of ids) {
    await expect(creditCard(trader, id, '运费')).toContainText(/已结清.*挂账金额0\.00/)
  }
})

test('a credit that a colleague has applied for drops out of a batch, and the rest goes on', async ({
  phoneOf,
  server,
}) => {
  const [kept, taken] = await server.arrange(async (demo) => [
    await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery),
    await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery),
  ])
  const trader = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(trader, '采购挂账')
  await trader.tap('选择挂帐单')
  for (const { id } of [kept, taken]) await tickCredit(trader, id, '货款')
  await trader.tap('批量付款')
  await pick(trader, '请选择收款银行', [/银行-/])
  await fillTerms(trader)
  await trader.type('请输入付款事由', '按合同')

  // While the trader's form is open with both credits ticked, the manager applies for one of them,
  // so the form now holds a credit with nothing left to apply for.
  await server.arrange((demo) => {
    const manager = demo.as(PEOPLE.manager)
    return demoApply(manager, demoCredit(manager, taken))
  })
  // The first submit is refused and names the order concerned. The form then drops that credit and
  // shows 190722.70 for the other one, so the same button succeeds on the second tap with the
  // reason still filled in.
  await isRefused(trader, `采购单${taken.id}已没有可申请的挂账金额`, '确认提交')
  await trader.sees('挂账金额：190722.70')
  await trader.tap('确认提交')
  await openNewestApplication(trader)
  await trader.sees('申请付款金额190722.70', '付款事由按合同')
})

test('a refused change of an application keeps what was typed', async ({ phoneOf, server }) => {
  const id = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    return demoApply(trader, demoCredit(trader, await demoPrepaidOrder(demo)), 1000)
  })
  const trader = await phoneOf(PEOPLE.trader, `${APPLICATION_PAGE}?id=${id}`)
  await chooseAction(trader, '操作', '修改')
  // One cent above the credit of 190908.61, so it must be refused, while the limit itself is
  // accepted below. The application's own 1000 does not reduce what it may be changed to.
  await trader.type('请输入申请金额', '190908.62')
  await trader.tap('支票')
  await trader.type('请输入内容', '尾款 <b>另行</b> 申请')
  await isRefused(trader, '最多190908.61元', '确认提交')
  await trader.type('请输入申请金额', '190908.61')
  await trader.tap('确认提交')
  await trader.isAt(APPLICATION_PAGE)
  await trader.sees('申请付款金额190908.61', '付款方式支票', '尾款 另行 申请')
})

test('a payment whose reply is lost is made once, though the server dies meanwhile', async ({
  phoneOf,
  server,
  loose,
}) => {
  test.skip(loose, 'only the embedded service knows a repeat after a crash')
  const payable = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const id = await demoApply(trader, demoCredit(trader, await demoPrepaidOrder(demo)), 9000)
    await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
    return payableOf(trader.call, { id })!
  })
  const trader = await phoneOf(PEOPLE.trader, `${PAYABLE_PAGE}?id=${payable.id}`)
  // Submits the payment so that the server handles it but the phone gets no answer. The form must
  // be filled in beforehand, and the route is removed afterwards so that later requests are
  // answered again.
  async function payUnanswered() {
    await trader.page.route('**/cloud/ksn-request', async (route) => {
      // Other calls share this address, so the one that pays is told apart by a field in its body,
      // and the rest pass through.
      if (!route.request().postData()?.includes('payPrice')) return route.continue()
      // The request must reach the server before the abort; aborting alone would test a payment
      // that was never made.
      await route.fetch()
      await route.abort()
    })
    await isRefused(trader, /网络/, '确定付款')
    await trader.page.unrouteAll()
  }
  await fillPayment(trader, '2000.5')
  await payUnanswered()
  await server.kill()
  await server.start()

  // Shown again, the form learns what is left to pay, and keeps the typed amount.
  await trader.setHidden(true)
  await trader.setHidden(false)
  // 9000 less 2000.50: the payment did arrive, although the phone was told of a network failure.
  await trader.sees('未付金额：6999.50元')
  await trader.tap('确定付款')
  // The user insists on submitting, yet the checks below find one payment of 2000.50. The repeat
  // was recognised as the same submission, even though the server was killed and started in
  // between.
  await trader.tap('仍要提交')
  await trader.isAt(PAYMENT_LIST)
  await trader.back()
  await trader.sees('已付金额2000.50')
  await expect(trader.card('线下支付')).toHaveCount(1)

  // Filled in anew after a restart of the app, it would be a second payment: the user is asked.
  await trader.page.reload()
  await fillPayment(trader, '2000.50')
  await trader.tap('确定付款')
  // After the reload the form no longer counts as the same submission, so the server's record of
  // an equal amount leads to a question, and cancelling leaves the paid total unchanged.
  await expect(
    trader.page.getByRole('dialog').filter({ hasText: '付款2000.50元的记录' }),
  ).toBeVisible()
  await trader.tap('取消')
  await trader.back({ leaving: true })
  await trader.sees('已付金额2000.50')

  const dialog = trader.page.getByRole('dialog')
  await trader.tap('删除')
  await expect(dialog).toContainText('付款金额：2000.50元')
  await trader.tap('确认', dialog)
  // Deleting the sole payment returns the whole 9000.00 to the open amount.
  await trader.sees('待付款', '未付金额9000.00', '暂无数据')

  // The form presets what is left to pay, which is nothing by now.
  await fillPayment(trader)
  await payUnanswered()
  await trader.sees('未付金额：0.00元')
  await trader.tap('确定付款')
  await trader.tap('仍要提交')
  await trader.isAt(PAYMENT_LIST)
})

test('a reopened application loses its payable with its last payment', async ({
  server,
  phoneOf,
}) => {
  // Leaves an application of 100 with 40 paid, which was approved and then reopened through a
  // request for modification. Its payable now exists just for the sake of that payment.
  const id = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const credit = demoCredit(trader, await demoPrepaidOrder(demo))
    const applied = await demoApply(trader, credit, 100)
    const approval = approvalOf(demo, APPROVAL.paymentApplication, applied)
    await approval.approve()
    await demoPay(trader, applied, 40)
    await approval.requestModification()
    await approval.approve()
    return payableOf(trader.call, { id: applied })!.id
  })
  const trader = await phoneOf(PEOPLE.trader, `${PAYABLE_PAGE}?id=${id}`)
  await trader.tap('删除')
  await trader.tap('确认', trader.page.getByRole('dialog'))
  await trader.isTold('删除成功')
  // With the payment gone the payable is gone too, so the page has to be left and must not be
  // loaded again.
  await expect(trader.screen).not.toHaveAttribute('data-route', PAYABLE_PAGE)
  // A count of zero would pass at once, so pending work is given time to finish; otherwise a late
  // message that the record does not exist would go unnoticed.
  await trader.settle()
  await expect(trader.page.locator('.van-toast', { hasText: '不存在' })).toHaveCount(0)
})

test('a form whose reply was lost makes one record, also once it is corrected', async ({
  phoneOf,
  server,
}) => {
  const { id } = await server.arrange(demoPrepaidOrder)
  const trader = await phoneOf(PEOPLE.trader)
  await openCredit(trader, id, '货款')
  await trader.tap('申请付款')
  await fillTerms(trader)
  await trader.type('请输入申请金额', '1234')

  await trader.page.route('**/cloud/ksn-request', async (route) => {
    if (!route.request().postData()?.includes('applyPrice')) return route.continue()
    // The server stores the application of 1234 before the reply is thrown away.
    await route.fetch()
    await route.abort()
  })
  await isRefused(trader, /网络/, '确认提交')
  await trader.page.unrouteAll()

  // The corrected amount makes this a different form from the one stored. It must neither create a
  // second application nor silently pass for the first, so the user is told that the earlier
  // submit succeeded.
  await trader.type('请输入申请金额', '12340')
  await trader.tap('确认提交')
  await expect(
    trader.page.getByRole('dialog').filter({ hasText: '上次提交已经成功' }),
  ).toBeVisible()
  await trader.tap('查看')
  await trader.isAt(APPLICATION_LIST)
  // The text 1234.00 does not occur within 12340.00, so the two counts cannot be confused.
  await expect(trader.card('1234.00')).toHaveCount(1)
  await expect(trader.card('12340.00')).toHaveCount(0)
})
