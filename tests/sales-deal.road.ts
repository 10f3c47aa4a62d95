import { sum } from '@common/decimal'
import { demoStatement } from '@server/service/statements/demo'
import {
  approveInvoicing,
  closeInvoicing,
  fillInvoice,
  saveInvoicing,
  startInvoicing,
  uploadInvoices,
} from './support/deal/invoicing'
import { deleteReceipt, openNewestReceivable, receive } from './support/deal/receipt'
import { analyseStatement, correctStatement, openNewestStatement } from './support/deal/statement'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { goToTab, isRefused } from './support/steps'

// Every figure below was worked out by hand. 42 t of rebar were bought at 3580 and 18 t of coil at
// 3795; one truck unloaded 10.245 t of rebar and 18.263 t of coil, another 31.815 t of rebar.

const HOME_LABELS = {
  sold: '总销售 (元)',
  toInvoice: '待开票',
  owed: '待收款金额 (元)',
  debts: '待收款',
}

const homeFigures = (phone: Phone) =>
  Promise.all(
    Object.values(HOME_LABELS).map(async (label) =>
      Number(await phone.screen.locator(`dt:text-is("${label}") + dd`).innerText()),
    ),
  )

test('a delivery is sold, billed, invoiced and paid, and its figures agree to the cent', async ({
  phoneOf,
  server,
}) => {
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  const manager = await phoneOf(PEOPLE.manager)
  const director = await phoneOf(PEOPLE.director)
  await expect.poll(() => homeFigures(trader)).not.toContain(0)
  const before = await homeFigures(trader)

  async function homeHasRisenBy({ toInvoice = 0, owed = 0 }) {
    await goToTab(trader, '首页')
    const rises = [234026.98, toInvoice, owed, owed ? 1 : 0]
    await expect
      .poll(() => homeFigures(trader))
      .toEqual(before.map((figure, at) => sum([figure, rises[at]])))
  }

  const interest = { statementInterest: 12.345 }
  const terms = [interest, interest, { ...interest, statementWeight: 31.785 }]
  await server.arrange((demo) => demoStatement(demo, { terms }))

  await test.step('the statement is corrected and analysed', async () => {
    await openNewestStatement(trader)
    await trader.sees('结算总额234657.26', /39067\.72.*74382\.37.*121207\.17/)
    await correctStatement(trader, '盘螺', { 请输入调整幅度: '0' })
    await trader.sees('结算总额234374.18', /39067\.72.*74099\.29.*121207\.17/)
    await analyseStatement(trader)
    await trader.sees('60.293采购金额224938.64销售金额234026.98', '利润9435.54')
    await homeHasRisenBy({ toInvoice: 1, owed: 234374.18 })
  })

  await test.step('its invoices are applied for, and that is approved', async () => {
    await openNewestStatement(trader)
    await startInvoicing(trader)
    await trader.sees('总重量：60.293吨总金额：234374.18元')
    await saveInvoicing(trader)
    await approveInvoicing(trader, manager, director)
    await trader.sees('待开票', '剩余金额234374.18')
  })

  await test.step('two invoices cover it, and not a cent more', async () => {
    await fillInvoice(trader, '26310000000000000101', '99999.99')
    await uploadInvoices(trader)
    await trader.sees('开票中', '已开票金额99999.99剩余金额134374.19')

    await fillInvoice(trader, '26310000000000000102', '134374.20')
    await isRefused(trader, '不能大于含税额234374.18元', '确认上传')
    await trader.type('请输入发票金额', '134374.19')
    await uploadInvoices(trader)
    await closeInvoicing(trader)
    await trader.sees('开票完成', '已开票金额234374.18剩余金额0.00')
    await expect(trader.screen.locator('.file-tile')).toHaveCount(2)
  })

  const withInterest = { '请输入价差利息金额 :元': '88.80', 请输入价差利息备注: '逾期三天' }
  const overpaid = '已收账款234400.1未收账款-25.92价差利息金额88.8收款状态已收款'

  await test.step('the money comes in two parts', async () => {
    await openNewestReceivable(trader)
    await receive(trader, '150000.10', withInterest)
    await trader.sees('未收账款84374.08价差利息金额88.8收款状态部分收款')
    await receive(trader, '84400')
    await trader.sees(overpaid, '申请退款')
  })

  await test.step('the first receipt is deleted, and entered again', async () => {
    await deleteReceipt(trader, '150000.1')
    await trader.sees('已收账款84400未收账款149974.18收款状态部分收款')
    await homeHasRisenBy({ owed: 149974.18 })

    await openNewestReceivable(trader)
    await receive(trader, '150000.10', withInterest)
    await trader.sees(overpaid)
    await homeHasRisenBy({})
    await openNewestStatement(trader)
    await trader.sees('已收款234400.10', '结算单状态已收款发票状态已申请')
  })
})
