/*
 * Puts a bill, a refund and an invoice right after a mistake, using the app's own pages. Each test
 * first has the server arrange a deal that has already come far enough, then opens the pages as
 * the people concerned and checks the sums that remain. The steps depend on their order: a
 * document has to reach a certain state, often by the approval of the manager and then the
 * director, before the next action is offered or refused.
 */
import { BILL } from '@common/sales-bill'
import { demoBill } from '@server/service/bills/demo'
import { demoContract } from '@server/service/contracts/demo'
import { demoInvoiceApplication } from '@server/service/invoicing/demo'
import { demoReceivable } from '@server/service/receivables/demo'
import { demoDelivered, demoSalesOrder } from '@server/service/sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '@server/service/sales-orders/seed'
import { demoStatement } from '@server/service/statements/demo'
import { INVOICING } from '@common/invoicing'
import { SALES_ORDER } from '@common/sales-order'
import { billIs, openBill, saveBill, sendBill, startBill } from './support/deal/bill'
import { fillInvoice, openNewestInvoicing, uploadInvoices } from './support/deal/invoicing'
import { deleteReceipt, openNewestReceivable } from './support/deal/receipt'
import { fillRefund } from './support/deal/refund'
import { openNewestStatement, correctStatement } from './support/deal/statement'
import { expect, PEOPLE, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  giveOpinion,
  goodsLine,
  openFromWorkbench,
  openTodo,
  pick,
  sheetCloses,
  submitForApproval,
  tapAndConfirm,
} from './support/steps'

// How the mistakes of a sale are put right, each from its own pages.

test('a colleague takes a wrong line off a bill, and confirms it for a silent customer', async ({
  server,
  phoneOf,
}) => {
  // The bill starts with the whole order, 60.323 t for 234026.98. Taking one line off leaves
  // 42.060 t for 159870.07, and the 18.263 t for 74156.91 that came off can be billed again
  // further down.
  const order = await server.arrange(async (demo) => {
    const contractId = demoContract(demo.as(PEOPLE.trader), CONTRACT_WITH_FIRM).id
    const purchases = [await demoDelivered(demo, { contractId })]
    const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases })
    await demoBill(demo, BILL.draft, { orders: [order] })
    return order
  })
  const colleague = await phoneOf(PEOPLE.manager)
  const director = await phoneOf(PEOPLE.director)
  await openFromWorkbench(colleague, '对账单')
  // The arranged bill is known by its heading on the list; every later step finds it by this
  // number.
  const bill = (await colleague.card('待提交').first().getByRole('heading').innerText()).trim()

  await openBill(colleague, bill)
  await chooseAction(colleague, '操作', '修改')
  await tapAndConfirm(colleague, '删除', goodsLine(colleague, 1))
  await colleague.sees('总重量：42.060吨总金额：159870.07元')
  await colleague.tap('保存提交')
  await billIs(colleague, '待提交')
  await submitForApproval(colleague)
  await approveTodo(colleague, '对账单审批', '同意')
  await approveTodo(director, '对账单审批', '同意')
  await openBill(colleague, bill)
  await sendBill(colleague)
  // Once the bill is with the customer, an edit is refused until the bill has been taken back.
  await chooseAction(colleague, '操作', '修改')
  await colleague.isTold('请先“退回”')

  await chooseAction(colleague, '操作', '确认')
  const dialog = colleague.page.getByRole('dialog', { name: '是否确认对账单？' })
  // The dialog must warn that the customer has not answered, because the seller is confirming in
  // its place.
  await expect(dialog).toContainText('客户尚未答复')
  await colleague.tap('确定', dialog)
  await billIs(colleague, '已确认')
  const customer = await phoneOf(PEOPLE.supplierTrader)
  await openBill(customer, bill, '采购结算')
  await customer.sees(/确认人上海申澜钢铁贸易有限公司/)

  // The line that was taken off is billed by itself.
  const trader = await phoneOf(PEOPLE.trader)
  await startBill(trader, String(order.id))
  await trader.tap('全选')
  await trader.sees('总重量：18.263吨总金额：74156.91元')
  const second = await saveBill(trader)

  await openBill(trader, second)
  await chooseAction(trader, '操作', '修改')
  // Without a goods line to look in, this deletes the whole bill, not one line of it.
  await tapAndConfirm(trader, '删除')
  await openFromWorkbench(trader, '对账单')
  await expect(trader.card(second)).toHaveCount(0)
})

test('a refund to a customer that was typed wrongly is deleted and entered again', async ({
  server,
  phoneOf,
}) => {
  // The customer has paid 25.92 too much, so what is outstanding starts at -25.92.
  await server.arrange((demo) => demoReceivable(demo, { received: 234_052.9 }))
  const trader = await phoneOf(PEOPLE.trader)
  await openNewestReceivable(trader)
  // The first round enters the wrong amount and deletes it, the second enters the right one. A
  // refund of 2.59 moves the outstanding sum from -25.92 to -23.33, its deletion moves it back,
  // and 25.92 brings it to 0.00.
  for (const amount of ['2.59', '25.92']) {
    await fillRefund(trader)
    await trader.type('请输入退款金额', amount)
    await pick(trader, '请选择退款账号', [/支行/])
    await trader.attach()
    await trader.tap('确认提交')
    await trader.isAt('/pages/collect-pay/collect-detail/collect-detail')
    if (amount === '25.92') break
    await trader.sees('未收账款-23.33', '收款金额：-2.59')
    // A refund is listed as a receipt with a minus sign, so it is deleted as one.
    await deleteReceipt(trader, '-2.59')
    await trader.sees('未收账款-25.92')
  }
  await trader.sees('未收账款0.00收款状态已收款', '收款金额：-25.92')
})

test('after the first invoice the customer deducts something, and the invoice is issued anew', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(async (demo) =>
    demoInvoiceApplication(demo, INVOICING.approved, [await demoStatement(demo)]),
  )
  const trader = await phoneOf(PEOPLE.trader)
  const approvers = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  await openNewestInvoicing(trader)
  await fillInvoice(trader, '8001', '234026.98')
  await uploadInvoices(trader)
  await trader.sees('开票中')

  await openFromWorkbench(trader, '销售发票')
  await trader.card(`发票申请ID:${id}`).tap()
  await trader.tap('修改')
  // An invoice of 0 frees the full 234026.98 again, and the application goes back to waiting for
  // its invoice.
  await trader.type('请输入发票金额', '0')
  await trader.tap('确 定')
  await sheetCloses(trader)

  await openNewestInvoicing(trader)
  await trader.sees('待开票', '剩余金额234026.98')
  await giveOpinion(trader, '提交修改审核', '客户扣款')
  // One after the other, the manager before the director.
  for (const phone of approvers) {
    await openTodo(phone, '发票申请修改审批')
    await giveOpinion(phone, '修改审批通过', '同意修改')
  }
  await openNewestStatement(trader)
  // Without its adjustment the coil costs 283.07 less, which brings the total from 234026.98 to
  // 233743.91.
  await correctStatement(trader, '盘螺', { 请输入调整幅度: '0' })

  await openNewestInvoicing(trader)
  // The earlier approval covered the old total, so the application goes through both approvers
  // again.
  await submitForApproval(trader)
  for (const phone of approvers) await approveTodo(phone, '发票申请审批', '同意开票')
  await openNewestInvoicing(trader)
  await fillInvoice(trader, '8001', '100')
  await uploadInvoices(trader)
  await chooseAction(trader, '操作', '开票完成')
  const dialog = trader.page.getByRole('dialog', { name: '是否确认开票完成?' })
  // 233743.91 less the 100 just invoiced. Finishing with a remainder is possible, but has to be
  // confirmed.
  await expect(dialog).toContainText('还有233643.91元未开票')
  await trader.tap('确定', dialog)
  await trader.sees('开票完成')
})
