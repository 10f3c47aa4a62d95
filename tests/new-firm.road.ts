/*
 * Takes one firm through a whole deal in a single test. Two phones, the founder's and the
 * colleague's, stay in use from their registration on: the colleague enters and submits, and the
 * founder approves. The steps run in order and build on the records of those before, so a failure
 * early on ends the test. The order number is handed from step to step, while partners, goods and
 * contract are found again by the constants below.
 */
import {
  certifyPerson,
  COMPANY_LIST,
  enter,
  fillLicence,
  logInAfterRegistering,
  proveBySmsCode,
  register,
} from './support/account'
import { approveBill, billIs, openBill, saveBill, startBill } from './support/deal/bill'
import {
  addLine,
  isIn,
  openContract,
  SALES_LIST,
  startContract,
  YEAR,
} from './support/deal/contract'
import {
  approveInvoicing,
  fillInvoice,
  saveInvoicing,
  startInvoicing,
  uploadInvoices,
} from './support/deal/invoicing'
import { approveOrder, openOrder, ORDER_LIST, orderIs, uploadContract } from './support/deal/order'
import {
  applyForPayment,
  approveApplication,
  creditShows,
  openCredit,
  openNewestPayable,
  pay,
} from './support/deal/payment'
import { openNewestReceivable, receive } from './support/deal/receipt'
import {
  approveSalesOrder,
  openSalesOrder,
  priceLines,
  saveSale,
  startSale,
} from './support/deal/sale'
import { openNewestStatement } from './support/deal/statement'
import { deliver } from './support/deal/waybill'
import { addPartner, addProjectName, addTruck } from './support/directories'
import { expect, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  confirmAction,
  fillIn,
  goToTab,
  openFromWorkbench,
  pick,
  pickPartner,
  submitForApproval,
} from './support/steps'

// Every figure below was worked out by hand: 29.98 t arrive, bought at 3700 with a freight of 50,
// and sold at 4000.

test.use({ demo: false, loose: false })

/**
 * The firm comes into being when the founder fills these into the licence form. The admin commands
 * then refer to it by them: the member by the name, the account by the tax number.
 */
const FIRM = { name: '杭州启岚钢铁有限公司', taxNumber: '91330109MA2KS00099' }
const FOUNDER = { name: '孙启', number: '13600000001' }
const COLLEAGUE = { name: '周敏', number: '13600000002' }
const PASSWORD = 'steel-2030'
const ACCOUNT = '571900001234'
const CUSTOMER = '嘉兴禾川建设有限公司'
const SUPPLIER = '嘉兴南湖管业有限公司'
const TRUCK = { carrier: '嘉兴通远物流有限公司', truckNum: '浙F12345', drivers: ['马成'] }
/**
 * A tuple, so that it can be spread into the admin command as three arguments; the contract line
 * has to name the same goods.
 */
const GOODS: [string, string, string] = ['方管', 'Q235B', '40×40×2']
const ORIGIN = '钱塘钢铁'
const PROJECT = { name: '云湖隧道', address: '嘉兴南湖' }

test('a new firm gets from an empty service to money received and paid', async ({
  server,
  phoneOf,
}) => {
  test.slow()

  /** A visitor who has become a certified person, in the blank company of a new account. */
  async function arrive({ name, number }: typeof FOUNDER) {
    const phone = await phoneOf()
    await phone.tap('注册账号')
    await register(phone, number, PASSWORD)
    await logInAfterRegistering(phone, number, PASSWORD)
    // The blank company is named after the last four digits of the number: 13600000001 gives
    // 用户0001的企业.
    const blank = `用户${number.slice(-4)}的企业`
    await enter(phone, blank)
    await phone.tab('工作台')
    await certifyPerson(phone, name)
    await phone.isAt('/pages/index/new_index')
    // Ends on the company list, where both callers go on: the founder taps the blank company to
    // certify it, and the colleague later picks the firm there.
    await goToTab(phone, '我的')
    await phone.tap('选择企业')
    await phone.isAt(COMPANY_LIST)
    return { phone, blank }
  }

  const founder = await test.step('a person registers, and certifies self and firm', async () => {
    const { phone, blank } = await arrive(FOUNDER)
    await phone.tap(blank)
    await phone.tap('我是企业法定代表人')
    await fillLicence(phone, FIRM.name, FIRM.taxNumber, FOUNDER.name)
    await proveBySmsCode(phone)
    return phone
  })

  const trader = await test.step('the firm gets a colleague, an account and goods', async () => {
    const { phone } = await arrive(COLLEAGUE)
    // Nobody has registered with this number, so the command must fail. The colleague's is
    // accepted below because `arrive` has registered it.
    await expect(server.admin('member', FIRM.name, '13600000003')).rejects.toThrow('must register')
    await Promise.all([
      server.admin('member', FIRM.name, COLLEAGUE.number),
      server.admin('account', FIRM.taxNumber, '招商银行', '杭州分行', ACCOUNT),
      server.admin('goods', ...GOODS),
      server.admin('origin', ORIGIN),
    ])
    // The list on the screen was opened before the colleague became a member, so it is left and
    // opened again to show the firm.
    await phone.back()
    await phone.tap('选择企业')
    await phone.tap(FIRM.name)
    await phone.isAt('/pages/my/my')
    await phone.sees(COLLEAGUE.name, FIRM.name)
    return phone
  })

  await test.step('the colleague adds the first partners, truck and project name', async () => {
    await addPartner(trader, '客户列表', CUSTOMER, '91330400MA9KS00001')
    await addPartner(trader, '供应商列表', SUPPLIER, '91330400MA9KS00002')
    await addPartner(trader, '承运商', TRUCK.carrier, '91330400MA9KS00003')
    await addTruck(trader, TRUCK)
    await addProjectName(trader, PROJECT.name, PROJECT.address, YEAR)
  })

  await test.step('a sales contract is recorded, and the founder approves it', async () => {
    await startContract(trader, '云湖隧道供货合同', 'XS-001')
    await pick(trader, '请配置项目名称', [PROJECT.name, '下一步', PROJECT.address, YEAR])
    await pickPartner(trader, '请选择客户名称', CUSTOMER)
    // 30 t at 4000 make the 120000.00 that the contract shows below. Goods and origin can be
    // chosen because the admin commands have added them.
    await addLine(trader, GOODS, '30', '4000', ORIGIN)
    await trader.tap('保存提交')
    await trader.isAt(SALES_LIST)
    await openContract(trader, 'XS-001')
    await trader.sees(FIRM.name, ACCOUNT, '120000.00元')
    await submitForApproval(trader)
    await approveTodo(founder, '合同审批', '同意签约')
    await isIn(founder, '审批通过')
  })

  const order = await test.step('its goods are ordered', async () => {
    await openContract(trader, 'XS-001')
    await chooseAction(trader, '操作', '采购')
    await trader.sees(FOUNDER.number)
    await pickPartner(trader, '请选择供应商', SUPPLIER)
    await pick(trader, '请选择销售经办人', [COLLEAGUE.name])
    await fillIn(trader, { 收货单位: CUSTOMER, 收货经办人: '沈一', 收货人手机号: '13500000001' })
    await trader.chooseRegion('收货省市区', '浙江省', '嘉兴市', '南湖区')
    await trader.type('详细地址', '湖滨路9号')
    await trader.tap('编辑')
    // Both prices come back in the payments at the end, multiplied by the 29.98 t that arrive and
    // not by the 30 ordered.
    await fillIn(trader, { 采购单价: '3700', 运费: '50' })
    await trader.tap('保存')
    await pickPartner(trader, '请选择承运商', TRUCK.carrier)
    await trader.tap('发货后结算')
    await trader.tap('保存提交')
    await trader.isAt(ORDER_LIST)
    // Read while the list is open, as the sale and the payments need the number to find this
    // order.
    const heading = await trader.card(SUPPLIER).getByRole('heading').innerText()

    await openOrder(trader, SUPPLIER)
    await submitForApproval(trader)
    await approveOrder(founder)
    await openFromWorkbench(trader, '采购订单')
    await openOrder(trader, SUPPLIER)
    await uploadContract(trader)
    await orderIs(trader, '待发货')
    // Takes the first run of at least four digits. Without one the result would be 0, as
    // Number(null) is, and the mistake would show only in a later step.
    return Number(/\d{4,}/.exec(heading))
  })

  await test.step('the truck delivers them', async () => {
    await deliver(trader, ['30'], ['29.98'], TRUCK)
  })

  await test.step('they are sold, and billed to a customer who is not on the service', async () => {
    await startSale(trader, order)
    // 3950 and 50 add up to the 4000 of the contract, and 29.98 × 4000 = 119920 is the sum
    // invoiced and received below.
    await priceLines(trader, [['3950', '0', '50']])
    const sale = await saveSale(trader)
    await openSalesOrder(trader, sale)
    await submitForApproval(trader)
    await approveSalesOrder(founder, '同意销售')

    await startBill(trader, sale)
    await trader.tap('全选')
    const bill = await saveBill(trader)
    await openBill(trader, bill)
    await submitForApproval(trader)
    await approveBill(founder, '同意对账')
    await openBill(trader, bill)
    await confirmAction(trader, '操作', '发送账单')
    // With no customer on the service to answer, the bill still waits after the sending, and the
    // trader confirms it.
    await trader.isTold('对方尚未入驻，请线下发送')
    await billIs(trader, '待确认')
    await confirmAction(trader, '操作', '确认')
    await billIs(trader, '已确认')
  })

  await test.step('the customer gets an invoice, and pays', async () => {
    await openNewestStatement(trader)
    await startInvoicing(trader)
    await saveInvoicing(trader)
    await approveInvoicing(trader, founder)
    await fillInvoice(trader, '26330000000000000001', '119920')
    await uploadInvoices(trader)
    await trader.sees('剩余金额0.00')

    await openNewestReceivable(trader)
    await receive(trader, '119920')
    await trader.sees('已收账款119920.00未收账款0.00', '收款状态已收款')
  })

  // Goods and freight are separate credits of one order, each applied for, approved and paid by
  // itself: 29.98 × 3700 = 110926.00 and 29.98 × 50 = 1499.00.
  for (const [charge, amount] of [
    ['货款', '110926.00'],
    ['运费', '1499.00'],
  ] as const) {
    await test.step(`${charge} is paid`, async () => {
      await openCredit(trader, order, charge)
      await applyForPayment(trader, amount)
      await approveApplication(trader, founder)
      await openNewestPayable(trader)
      await pay(trader)
      await openCredit(trader, order, charge)
      await creditShows(trader, '已结清', { 已付金额: amount, 挂账金额: '0.00' })
    })
  }
})
