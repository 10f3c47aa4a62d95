/*
 * Checks what a person can do between a tap and the reply to it: type on, tap again, go back or
 * change tabs. All tests but one hold the app's calls back with `holdReplies`, act while nothing
 * is answered, then release them and look at the screen or the stored record. Those calls are held
 * before they reach the server, so until the release it has not carried them out either. The one
 * with a route of its own lets a deletion be carried out, but keeps its reply from the page.
 */
import { APPROVAL } from '@common/approval'
import { today } from '@common/days'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { approvalOf } from '@server/service/approvals/demo'
import { demoApply, demoCredit, demoPay, demoPrepaidOrder } from '@server/service/payments/demo'
import { payableOf } from '@server/service/payments/records'
import { demoOrder } from '@server/service/purchase/demo'
import { ORDER_PATH } from '@server/service/purchase/records'
import { demoReceivable } from '@server/service/receivables/demo'
import { RECEIVABLE_PATH } from '@server/service/receivables/records'
import { fillPayment, PAYABLE_PAGE } from './support/deal/payment'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { chooseAction, goodsLine, openFromWorkbench } from './support/steps'

// Whoever stands in a yard does not wait for the reply before they go on.

const ORDER_PAGE = '/pages/purchase/purchase-detail/purchase-detail'

/** From now on no such call is answered, until the function that this answers is called. */
async function holdReplies(phone: Phone, call = /./) {
  // Replaced at once by the promise's resolver, since an executor runs synchronously; what is
  // returned below is therefore the resolver, not this empty function.
  let release = () => {}
  const released = new Promise<void>((resolve) => (release = resolve))
  await phone.page.route('**/cloud/ksn-request', async (route) => {
    // The calls share one address and name their target in the body, so `call` is matched against
    // that. After the release the promise stays resolved, and later calls pass without a stop.
    if (call.test(route.request().postDataJSON().url)) await released
    // Falls back rather than continues, so that a second hold on the same phone gets its turn too.
    await route.fallback()
  })
  return release
}

test('a receipt is stored as it stood at the tap, whatever is typed until the reply', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(demoReceivable)
  const phone = await phoneOf(PEOPLE.trader, `/pages/collect-pay/collect-add/collect-add?id=${id}`)
  await phone.type('收款日期：', today())
  await phone.type('请输入收款金额', '50000')
  await phone.attach()
  await phone.settle()
  const amount = phone.screen.getByPlaceholder('请输入收款金额')
  const keyboard = await phone.page.context().newCDPSession(phone.page)

  const release = await holdReplies(phone)
  await phone.screen.getByRole('button', { name: '确定收款' }).tap()
  await amount.tap()
  await phone.isTold('正在处理，请稍候')
  // As where the field has kept the focus, and the keyboard stands open.
  await amount.focus()
  await phone.page.keyboard.type('8')
  // An input method writes by composition, which a page cannot cancel as it can a key press, so
  // the field has to keep its value against both.
  const composed = { text: '8', selectionStart: 1, selectionEnd: 1 }
  await keyboard.send('Input.imeSetComposition', composed)
  await expect(amount).toHaveValue('50000')

  release()
  await phone.isTold('提交成功')
  const stored = await server.arrange((demo) =>
    demo.as(PEOPLE.trader).get(`${RECEIVABLE_PATH}/${id}`),
  )
  expect(stored.receivedPrice).toBe(50000)
})

test('a payment is sent as it stood at the tap, though a colleague has paid some of it', async ({
  server,
  phoneOf,
}) => {
  const applied = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const id = await demoApply(trader, demoCredit(trader, await demoPrepaidOrder(demo)))
    await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
    return { id, payableId: payableOf(trader.call, { id })!.id }
  })
  const phone = await phoneOf(PEOPLE.trader, `${PAYABLE_PAGE}?id=${applied.payableId}`)
  await fillPayment(phone)
  await phone.settle()
  // The page is in the background while a colleague pays 40000, so the form still holds the old
  // rest of 190908.61.
  await phone.setHidden(true)
  await server.arrange((demo) => demoPay(demo.as(PEOPLE.manager), applied.id, 40_000))

  // Two holds, so that the two readings can be answered one after the other. The payable alone
  // already shows 190908.61 - 40000 = 150908.61; the refusal is awaited only once the payments are
  // let through too.
  const readPayable = await holdReplies(phone, /payable\/\d+$/)
  const readPayments = await holdReplies(phone, /payrecord\/listLink/)
  await phone.setHidden(false)
  await phone.screen.getByRole('button', { name: '确定付款' }).tap()
  readPayable()
  await phone.sees('未付金额：150908.61元')
  readPayments()
  await phone.isTold('付款金额不能大于剩余应付金额')
  // The amount is not cut down to the new rest in silence; the person still sees what was refused.
  await expect(phone.screen.getByPlaceholder('请输入付款金额')).toHaveValue('190908.61')
})

test('an order is not saved with a line that is just being deleted', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.draft))
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-edit/purchase-edit?orderId=${id}`,
  )
  await phone.settle()
  const release = await holdReplies(phone)
  const deletion = goodsLine(phone, 0).getByText('删除')
  await deletion.tap()
  await phone.page.getByRole('dialog').getByText('确定', { exact: true }).tap()
  // Waits until the deletion is under way, or the tap on save could come before it.
  await expect(deletion).toHaveAttribute('aria-busy', 'true')
  await phone.screen.getByText('保存提交').tap()
  await phone.isTold('正在处理，请稍候')

  release()
  await phone.isTold('删除成功')
  await phone.tap('保存提交')
  await phone.isTold('采购单修改成功')
  const { itemList } = await server.arrange((demo) =>
    demo.as(PEOPLE.trader).get(`${ORDER_PATH}/${id}`),
  )
  expect(itemList).toHaveLength(1)
})

test('a line whose deletion comes late is not stored again by a form that was opened meanwhile', async ({
  loose,
  server,
  phoneOf,
}) => {
  test.skip(loose, 'only the embedded service tells who has saved a record')
  const { id } = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.draft))
  const phone = await phoneOf(PEOPLE.trader, `${ORDER_PAGE}?id=${id}`)
  await chooseAction(phone, '操作', '修改')
  await phone.settle()
  let arrive = () => {}
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  // It is carried out then, but its reply stays on the way.
  const carriedOut = new Promise<unknown>((resolve) =>
    phone.page.route('**/cloud/ksn-request', async (route) => {
      if (route.request().postDataJSON().method !== 'delete') return route.fallback()
      await arrival
      // This sends the deletion to the server, but the route is never fulfilled, so the page gets
      // no reply. `carriedOut` resolves once the server has answered.
      resolve(await route.fetch())
    }),
  )
  await goodsLine(phone, 0).getByText('删除').tap()
  await phone.page.getByRole('dialog').getByText('确定', { exact: true }).tap()
  await phone.screen.getByRole('button', { name: '返回' }).tap()
  await phone.isAt(ORDER_PAGE)
  await chooseAction(phone, '操作', '修改')
  // The form opened anew still has both lines, because the deletion has not been sent on yet.
  await expect(goodsLine(phone, 1)).toBeVisible()

  arrive()
  // The line has to be gone from the server before the save, or the form would not be out of date.
  await carriedOut
  await phone.screen.getByText('保存提交').tap()
  await phone.isTold('内容已被修改，现在显示的是最新内容')
  await expect(goodsLine(phone, 0)).toBeVisible()
  await expect(goodsLine(phone, 1)).toBeHidden()
})

test('a tab leads away from a deletion, which ends all the same', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.director, '/pages/msg/conversation')
  await phone.screen.getByText('申澜业务群').click({ delay: 1200 })
  const release = await holdReplies(phone)
  await phone.screen.getByText('删除', { exact: true }).tap()
  await phone.screen.locator('.tab-bar').getByText('工作台').tap()
  await phone.isAt('/pages/works/works')

  release()
  await phone.isTold('成功删除会话')
})

test('whoever goes back before the reply finds it in the list', async ({ server, phoneOf }) => {
  const { id } = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.inApproval))
  const phone = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(phone, '采购订单')
  const card = phone.card(String(id)).first()
  await expect(card).toContainText('审批中')
  await card.tap()
  await phone.sees('等待审批')
  await chooseAction(phone, '审批', '撤回审批')

  // Only the withdrawal waits; the list's own reading must get through, so that it shows the old
  // state before the release.
  const release = await holdReplies(phone, /cancelTask/)
  await phone.page.getByRole('dialog').getByText('确定', { exact: true }).tap()
  await phone.back()
  // By then the list has been read again, as it was before.
  await phone.settle()
  release()
  await expect(card).toContainText('待提交')
})
