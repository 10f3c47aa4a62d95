/*
 * Plays one sale from start to finish: delivered goods are priced, billed, put on a statement,
 * invoiced and paid for. Trader, approvers and customer each work on their own phone, and the
 * trader's home page is compared with the figures it showed before the sale. The steps form a
 * chain: the sales order's result is needed for the bill, and later steps open whatever statement
 * or receivable is newest. They cannot be reordered or run alone, and a changed price or weight
 * alters the sums that follow.
 */
import { sum } from '@common/decimal'
import { demoContract } from '@server/service/contracts/demo'
import { demoDelivered } from '@server/service/sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '@server/service/sales-orders/seed'
import {
  answerBill,
  approveBill,
  billIs,
  openBill,
  saveBill,
  sendBill,
  startBill,
} from './support/deal/bill'
import {
  approveInvoicing,
  closeInvoicing,
  fillInvoice,
  saveInvoicing,
  startInvoicing,
  uploadInvoices,
} from './support/deal/invoicing'
import { deleteReceipt, openNewestReceivable, receive } from './support/deal/receipt'
import {
  approveSalesOrder,
  openSalesOrder,
  priceLines,
  saveSale,
  startSale,
} from './support/deal/sale'
import { analyseStatement, correctStatement, openNewestStatement } from './support/deal/statement'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { goodsLine, goToTab, isRefused, readFigure, submitForApproval } from './support/steps'

// Every figure below was worked out by hand. Two trucks have brought 10.245 t of rebar with
// 18.263 t of coil, and 31.815 t of rebar; the customer is the other demo firm.

const HOME_LABELS = {
  sold: '总销售 (元)',
  toInvoice: '待开票',
  owed: '待收款金额 (元)',
  debts: '待收款',
}

/**
 * The answers come in the order of HOME_LABELS, and homeHasRisenBy lists its rises in that same
 * order.
 */
const homeFigures = (phone: Phone) =>
  Promise.all(Object.values(HOME_LABELS).map((label) => readFigure(phone, label)))

test('delivered goods are sold, billed, invoiced and paid, and the figures agree to the cent', async ({
  server,
  phoneOf,
}) => {
  // Playwright triples the time limit for this test, which a chain this long needs.
  test.slow()
  const purchase = await server.arrange((demo) =>
    demoDelivered(demo, {
      contractId: demoContract(demo.as(PEOPLE.trader), CONTRACT_WITH_FIRM).id,
    }),
  )
  const trader = await phoneOf(PEOPLE.trader)
  const approvers = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  const customer = await phoneOf(PEOPLE.supplierTrader)
  // A zero may mean that a figure has not loaded yet, so the baseline waits until none of the four
  // is zero. That requires existing data behind every one of them.
  await expect.poll(() => homeFigures(trader)).not.toContain(0)
  const before = await homeFigures(trader)

  async function homeHasRisenBy({ toInvoice = 0, owed = 0 }) {
    await goToTab(trader, '首页')
    // The sales figure stays at the order's 234026.98, even after the bill and the statement
    // arrive at other totals. The last entry counts debts: one while money is owed, otherwise
    // none.
    const rises = [234026.98, toInvoice, owed, owed ? 1 : 0]
    await expect
      .poll(() => homeFigures(trader))
      .toEqual(before.map((figure, at) => sum([figure, rises[at]])))
  }

  const order =
    await test.step('the delivered lines are priced, and become a sales order', async () => {
      await startSale(trader, purchase.id)
      await priceLines(trader, [
        ['3736', '-20', '85'],
        ['3960', '15.5', '85'],
      ])
      // The unit price is 3736 - 20 + 85 = 3801.00, and 10.245 × 3801 = 38941.245 rounds up to
      // 38941.25. The second line, 18.263 × 4060.50 = 74156.91, brings the total to 113098.16.
      await trader.sees('单价3801.00总价38941.25', '总重量：28.508吨总金额：113098.16元')
      // The third line has no price yet, so the order is refused.
      await isRefused(trader, '请输入调整幅度')
      // A telephone call must not cost what was typed.
      await trader.setHidden(true)
      await trader.setHidden(false)
      // Filling starts at the third line, so the total below is right only if the first two lines
      // outlived the interruption.
      await priceLines(trader, [['3736', '-20', '85']], 2)
      await trader.sees('总重量：60.323吨总金额：234026.98元')
      return saveSale(trader)
    })

  await test.step('the manager and the director approve it', async () => {
    await openSalesOrder(trader, order)
    await trader.sees('38941.25', '74156.91', '120928.82', '234026.98', '关联物流')
    await submitForApproval(trader)
    for (const [at, phone] of approvers.entries()) await approveSalesOrder(phone, `同意销售${at}`)
  })

  const bill =
    await test.step('it is billed with interest, one truck at a lower weight', async () => {
      await startBill(trader, order)
      await isRefused(trader, '结算数据不能为空~-~')
      await trader.tap('全选')
      for (const at of [0, 1, 2]) await trader.type('贴息费', '12.345', goodsLine(trader, at))
      await trader.type('结算重量:吨', '31.785', goodsLine(trader, 2))
      // Interest is added per tonne: 3801 + 12.345 = 3813.345, and times 10.245 that is 39067.72.
      // The third line is billed at 31.785 t instead of 31.815, hence 60.293 t in all.
      await trader.sees('39067.72', '74382.37', '121207.17', '总重量：60.293吨总金额：234657.26元')
      return saveBill(trader)
    })

  await test.step('the bill is approved and sent', async () => {
    await openBill(trader, bill)
    await submitForApproval(trader)
    for (const [at, phone] of approvers.entries()) await approveBill(phone, `同意对账${at}`)
    await openBill(trader, bill)
    await sendBill(trader)
  })

  await test.step('the customer returns it, and confirms it when it is sent again', async () => {
    await answerBill(customer, bill, '退回')
    await customer.sees('3813.345', '总重量：60.293吨总金额：234657.26元')
    // The customer's view must show neither the approval and its opinions nor the two figures
    // listed here.
    await expect(customer.screen).not.toContainText(/审批|审核|同意对账|3580|3795/)

    await openBill(trader, bill)
    await billIs(trader, '已退回')
    // A returned bill can be sent again as it stands, without a second round of approval.
    await sendBill(trader)
    await answerBill(customer, bill, '确认')
  })

  await test.step('the statement is corrected and analysed', async () => {
    await openNewestStatement(trader)
    await trader.sees('结算总额234657.26', /39067\.72.*74382\.37.*121207\.17/)
    await correctStatement(trader, '盘螺', { 请输入调整幅度: '0' })
    // Dropping the adjustment of 15.5 on 18.263 t takes 283.08 off the second line, and the total
    // falls from 234657.26 to 234374.18.
    await trader.sees('结算总额234374.18', /39067\.72.*74099\.29.*121207\.17/)
    await analyseStatement(trader)
    // Profit is measured from the corrected statement, not from the sales amount beside it:
    // 234374.18 - 224938.64 = 9435.54.
    await trader.sees('60.293采购金额224938.64销售金额234026.98', '利润9435.54')
    await homeHasRisenBy({ toInvoice: 1, owed: 234374.18 })
  })

  await test.step('its invoices are applied for, and that is approved', async () => {
    await openNewestStatement(trader)
    await startInvoicing(trader)
    await trader.sees('总重量：60.293吨总金额：234374.18元')
    await saveInvoicing(trader)
    await approveInvoicing(trader, ...approvers)
    await trader.sees('待开票', '剩余金额234374.18')
  })

  await test.step('two invoices cover it, and not a cent more', async () => {
    await fillInvoice(trader, '26310000000000000101', '99999.99')
    await uploadInvoices(trader)
    await trader.sees('开票中', '已开票金额99999.99剩余金额134374.19')

    await fillInvoice(trader, '26310000000000000102', '134374.20')
    // 234374.18 - 99999.99 leaves 134374.19, so one cent more is refused. Retyping the amount is
    // enough, as the rest of the form is kept.
    await isRefused(trader, '最多还可开票134374.19元', '确认上传')
    await trader.type('请输入发票金额', '134374.19')
    await uploadInvoices(trader)
    await closeInvoicing(trader)
    await trader.sees('开票完成', '已开票金额234374.18剩余金额0.00')
    await expect(trader.screen.locator('.file-tile')).toHaveCount(2)
  })

  const withInterest = { '请输入价差利息金额 :元': '88.80', 请输入价差利息备注: '逾期三天' }
  const overpaid = '已收账款234400.10未收账款-25.92价差利息金额88.80收款状态已收款'

  await test.step('the money comes in two parts', async () => {
    await openNewestReceivable(trader)
    await receive(trader, '150000.10', withInterest)
    // The 88.80 interest is recorded separately and does not reduce the debt: 234374.18 -
    // 150000.10 = 84374.08.
    await trader.sees('未收账款84374.08价差利息金额88.80收款状态部分收款')
    await receive(trader, '84400')
    await trader.sees(overpaid, '申请退款')
  })

  await test.step('the first receipt is deleted, and entered again', async () => {
    // The receipt is looked up without its trailing zero. Its interest disappears with it, and
    // 234374.18 - 84400 = 149974.18 is owed again.
    await deleteReceipt(trader, '150000.1')
    await trader.sees('已收账款84400.00未收账款149974.18收款状态部分收款')
    await homeHasRisenBy({ owed: 149974.18 })

    await openNewestReceivable(trader)
    await receive(trader, '150000.10', withInterest)
    await trader.sees(overpaid)
    // The customer has now paid 25.92 too much. The home page must count that as nothing owed, not
    // as a negative debt.
    await homeHasRisenBy({})
    await openNewestStatement(trader)
    await trader.sees('已收款234400.10', '结算单状态已收款发票状态已申请')
  })
})
