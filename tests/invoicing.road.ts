/*
 * Walks the trader's phone from statements through an invoice application to invoices and
 * receipts, checking the sums on screen after each step. In the first test the server approves the
 * application directly, while entering, changing and refusing amounts happens on the phone. The
 * second test changes the statement itself, so every later sum follows from the edited total. The
 * steps build on one another: each page opened as the newest relies on the record that the steps
 * before it made.
 */
import { APPROVAL } from '@common/approval'
import { approvalOf } from '@server/service/approvals/demo'
import { demoStatement } from '@server/service/statements/demo'
import {
  fillInvoice,
  INVOICING_LIST,
  openNewestInvoicing,
  saveInvoicing,
  startInvoicing,
  uploadInvoices,
} from './support/deal/invoicing'
import { deleteReceipt, openNewestReceivable, receive } from './support/deal/receipt'
import { editLine, openNewestStatement, STATEMENT_PAGE } from './support/deal/statement'
import { expect, PEOPLE, test } from './support/road'
import {
  chooseAction,
  isRefused,
  openFromWorkbench,
  pick,
  sheetCloses,
  tapAndConfirm,
} from './support/steps'

// The turns that the deal's own road does not take, against a loose service.
test.use({ loose: true })

test('two statements are applied for together, and the amounts are put right', async ({
  phoneOf,
  server,
  service,
}) => {
  // Both are made one after the other, and together they give the 120.646 t and 468053.96 yuan
  // expected below.
  const [first, second] = await server.arrange(async (demo) => [
    await demoStatement(demo),
    await demoStatement(demo),
  ])
  const trader = await phoneOf(PEOPLE.trader)
  const circles = trader.screen.getByRole('checkbox')

  await openFromWorkbench(trader, '结算单')
  await trader.tap('选择结算单')
  await isRefused(trader, '请先选择结算单', '申请开票')
  // Counting starts at zero, so this is the sixth box. It has to belong to a statement already
  // applied for, so a change in the demo data or the list's order can break this line.
  await circles.nth(5).tap()
  await trader.isTold('请选择发票未申请的订单')
  for (const { id } of [first, second]) {
    await trader.card(`结算单号：${id}`).locator('..').getByRole('checkbox').tap()
  }
  await trader.tap('申请开票')
  await trader.sees('总重量：120.646吨总金额：468053.96元')
  await trader.attach()
  await isRefused(trader, '请选择发票类型', '确认提交')
  await trader.tap('增值税普通发票')
  await trader.tap('确认提交')
  await trader.isAt(INVOICING_LIST)
  // The id is kept because both the approval on the server and the invoice's card are found by it
  // later.
  const { id, images } = service!.sent('/invoiceapply')
  expect(images).toMatch(/\.png$/)

  await openNewestInvoicing(trader)
  await chooseAction(trader, '操作', '修改')
  await trader.isAt('/pages/billing/billing-edit/billing-edit')
  await expect(trader.screen.getByRole('radio', { name: '增值税普通发票' })).toBeChecked()
  await pick(
    trader,
    '银行名称：',
    [/城东支行/],
    trader.screen.locator('.info-card', { hasText: '销售方' }),
  )
  // An emptied rate counts as 0, while the other line keeps its own, hence 0% before 13% further
  // down.
  await trader.type('请输入税率', '')
  await trader.type('请输入联系电话', '02158880000')
  await trader.tap('保存提交')
  await trader.isAt(INVOICING_LIST)

  await server.arrange((demo) => approvalOf(demo, APPROVAL.invoiceApplication, id).approve())
  await openNewestInvoicing(trader)
  await trader.sees('增值税普通发票', '城东支行', '02158880000', /税率0%.*税率13%/, '附件')
  await fillInvoice(trader, '7001', '1000')
  await uploadInvoices(trader)

  await openFromWorkbench(trader, '销售发票')
  await trader.card(`发票申请ID:${id}`).tap()
  await trader.tap('修改')
  await trader.type('请输入发票金额', '1200.5')
  await trader.tap('确 定')
  await trader.sees('发票金额1200.5')
  expect(service!.sent('/capital/invoice')).toMatchObject({ invoiceNum: '7001' })

  await openNewestInvoicing(trader)
  await trader.sees('已开票金额1200.50剩余金额466853.46')
  await chooseAction(trader, '操作', '修改')
  // One cent above the total of 468053.96 would leave -0.01 and is refused. The exact total leaves
  // 0.00 and passes.
  await trader.type('请输入已开票金额', '468053.97')
  await isRefused(trader, '剩余金额小于0', '确 定')
  await trader.type('请输入已开票金额', '468053.96')
  await trader.tap('确 定')
  await sheetCloses(trader)
  await trader.sees('已开票金额468053.96剩余金额0.00')
})

test('a statement is edited, applied for and paid, and no refusal loses what was typed', async ({
  phoneOf,
  server,
}) => {
  await server.arrange(demoStatement)
  const trader = await phoneOf(PEOPLE.trader)

  await openNewestStatement(trader)
  await trader.tap('修改')
  await editLine(trader, '盘螺', { 请输入结算重量: '10' })
  await tapAndConfirm(trader, '删除')
  await trader.sees('产品列表(2)', '总金额161533.82', '壹拾陆万壹仟伍佰叁拾叁元捌角贰分')
  // The failed save must leave the edited lines in the form: the next tap saves them without
  // retyping, and the statement then shows the same 161533.82.
  await trader.whileOffline(() => isRefused(trader, /网络/))
  await trader.tap('保存提交')
  await trader.isAt(STATEMENT_PAGE)
  await trader.sees('结算总额161533.82')

  await startInvoicing(trader)
  await trader.type('请输入联系电话', '')
  await isRefused(trader, '购买方联系电话为空')
  await trader.type('请输入联系电话', '02158880000')
  await trader.chooseRegion('单位地址：', '江苏省', '南京市', '江宁区')
  // 130 lies outside the range of 0 to 100. The 9 typed next is accepted and must appear on the
  // application beside the untouched 13%.
  await trader.type('请输入税率', '130')
  await isRefused(trader, '税率应在0到100之间')
  await trader.type('请输入税率', '9')
  await saveInvoicing(trader)
  await trader.back()
  await isRefused(trader, '该订单已申请开票', '申请开票')
  await openNewestInvoicing(trader)
  await trader.sees('02158880000', '江苏省南京市江宁区', /税率9%.*税率13%/)

  await openNewestReceivable(trader)
  await receive(trader, '500', { 请输入备注: '定金' })
  await trader.card('收款金额：500').tap()
  await trader.sees('收款金额500', '收款备注定金')
  await trader.back()
  // Deleting the receipt must give its 500 back to the debt, so the full 161533.82 is open again
  // instead of 161033.82.
  await deleteReceipt(trader, '500')
  await trader.sees('未收账款161533.82', '暂无数据')
})
