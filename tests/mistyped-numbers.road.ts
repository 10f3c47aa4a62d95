/*
 * Runs one deal between three firms on three phones, from the customer's contract to the
 * supplier's payment, starting without demo data. Firms reach each other by tax number, and each
 * number is wrong somewhere at first, so a step is tried, the number is put right and the step is
 * repeated. Documents keep the partner's details they were saved with, which is why a correction
 * in the directory has to be followed by picking the partner again. The steps share the phones and
 * the order's id and cannot be reordered.
 */
import { addUser, firms } from '@server/service/account/people'
import { hashPassword } from '@server/service/account/passwords'
import { answerBill, billIs, openBill, saveBill, startBill } from './support/deal/bill'
import { isIn, YEAR } from './support/deal/contract'
import {
  fillInvoice,
  INVOICING_LIST,
  openNewestInvoicing,
  saveInvoicing,
  startInvoicing,
  uploadInvoices,
} from './support/deal/invoicing'
import {
  openOrder,
  ORDER_LIST,
  orderIs,
  pushToSupplier,
  uploadContract,
} from './support/deal/order'
import {
  applyForPayment,
  creditShows,
  openCredit,
  openNewestApplication,
  openNewestPayable,
  pay,
} from './support/deal/payment'
import { openNewestReceivable, receive } from './support/deal/receipt'
import { openSalesOrder, priceLines, saveSale, startSale } from './support/deal/sale'
import { openNewestStatement } from './support/deal/statement'
import { deliver } from './support/deal/waybill'
import { addPartner, addProjectName, addTruck } from './support/directories'
import type { Phone } from './support/phone'
import { test } from './support/road'
import { DEMO_PASSWORD } from './support/server'
import {
  chooseAction,
  confirmAction,
  fillIn,
  giveOpinion,
  goToTab,
  openFromWorkbench,
  pick,
  pickPartner,
  submitForApproval,
} from './support/steps'

// 20 t arrive, bought at 3700 and sold at 4000.

test.use({ demo: false, loose: false })

const TRADER = {
  entName: '杭州启岚钢铁有限公司',
  taxNumber: '91330109MA2KS00099',
  head: '孙启',
  phone: '13600000001',
}
const SUPPLIER = {
  entName: '嘉兴南湖管业有限公司',
  taxNumber: '91330400MA9KS00002',
  head: '周敏',
  phone: '13600000002',
}
const CUSTOMER = {
  entName: '嘉兴禾川建设有限公司',
  taxNumber: '91330400MA9KS00001',
  head: '沈一',
  phone: '13600000003',
}
/**
 * Differs from the customer's real name in one character. The trader's directory holds it with the
 * right tax number until the invoice step.
 */
const MISSPELT = '嘉兴和川建设有限公司'
const TRUCK = { carrier: '嘉兴通远物流有限公司', truckNum: '浙F12345', drivers: ['马成'] }
const CONTRACT = '云湖隧道采购合同'
const NUMBER = '统一社会信用代码'
const NOT_REACHED = '对方尚未入驻，请线下发送'

/**
 * Swaps the last character for an X, so the length stays the same: ...00099 becomes ...0009X. The
 * number given must not end in X itself.
 */
const mistyped = (taxNumber: string) => `${taxNumber.slice(0, -1)}X`

/** On the page of a record: its only member, the firm's head, submits and approves it. */
async function approve(phone: Phone) {
  await submitForApproval(phone)
  await giveOpinion(phone, '审核通过', '同意')
}

/** From anywhere: puts right what one field holds of a partner. */
async function correctPartner(
  phone: Phone,
  entry: string,
  name: string,
  field: '公司名称' | '统一社会信用代码',
  text: string,
) {
  await openFromWorkbench(phone, entry)
  await phone.tap(name)
  await phone.tap('修改信息')
  await phone.type(field, text)
  await phone.tap('立即修改')
  // Waits for the new text to show, so the next step does not start before the correction is in.
  await phone.sees(text)
}

/**
 * The same contract name serves both sides: the customer finds it among purchases and the trader
 * among sales.
 */
async function openContract(phone: Phone, entry: string) {
  await openFromWorkbench(phone, entry)
  await phone.card(CONTRACT).tap()
  await phone.sees('合同名称')
}

test('three new firms get through a deal, though each tax number was mistyped at first', async ({
  server,
  phoneOf,
}) => {
  test.slow()
  await server.arrange(async ({ context }) => {
    // One hash is enough, as all three heads use the same password.
    const passwordHash = await hashPassword(DEMO_PASSWORD)
    for (const { entName, taxNumber, head, phone } of [TRADER, SUPPLIER, CUSTOMER]) {
      const { id } = firms.insert(context, {
        entName,
        qualificationNum: entName === CUSTOMER.entName ? mistyped(taxNumber) : taxNumber,
        isAuth: 1,
        corporateName: head,
        tel: phone,
        province: '',
        city: '',
        district: '',
        address: '',
      })
      addUser(context, {
        phonenumber: phone,
        nickName: head,
        realName: head,
        isAuth: 1,
        avatar: '',
        firmIds: [id],
        passwordHash,
      })
    }
  })
  const [trader, supplier, customer] = [
    await phoneOf(TRADER.phone),
    await phoneOf(SUPPLIER.phone),
    await phoneOf(CUSTOMER.phone),
  ]

  await test.step('the customer writes a contract before its account is registered', async () => {
    await addPartner(customer, '供应商列表', TRADER.entName, mistyped(TRADER.taxNumber))
    await addProjectName(customer, '云湖隧道', '嘉兴南湖', YEAR)
    await openFromWorkbench(customer, '采购合同')
    await customer.tap(/新增/)
    await fillIn(customer, {
      请输入合同名称: CONTRACT,
      请输入合同编号: 'CG-001',
      请输入签订地点: '嘉兴',
    })
    await pick(customer, '请配置项目名称', ['云湖隧道', '下一步', '嘉兴南湖', YEAR])
    await pickPartner(customer, '请选择供应商', TRADER.entName)
    await customer.attach()
    await customer.sees('银行账户：未登记')
    await customer.tap('保存提交')
    // The account is registered after the contract was saved without one. Opening the contract for
    // editing picks it up, and saving keeps it.
    await server.admin('account', CUSTOMER.entName, '招商银行', '嘉兴分行', '573900001234')

    await openContract(customer, '采购合同')
    await chooseAction(customer, '操作', '修改')
    await customer.sees('573900001234')
    await customer.tap('保存提交')
    await customer.sees('招商银行')
  })

  await test.step('it is pushed to nobody, and then to the trader, who confirms it', async () => {
    await approve(customer)
    await isIn(customer, '审批通过')
    await chooseAction(customer, '操作', '推送')
    // With the mistyped number no firm is found, so the push reaches nobody and the customer is
    // told to send the contract by other means.
    await customer.isTold(NOT_REACHED)
    await correctPartner(customer, '供应商列表', TRADER.entName, NUMBER, TRADER.taxNumber)
    await openContract(customer, '采购合同')
    // The failed push still left the contract waiting for confirmation, so it has to be sent back
    // before it can be pushed again.
    await confirmAction(customer, '待确认合同', '退回')
    await isIn(customer, '已退回')
    await chooseAction(customer, '操作', '推送')
    await customer.isTold('操作成功')

    await openContract(trader, '销售合同')
    await confirmAction(trader, '待确认合同', '确认')
    await isIn(trader, '已确认')
    // Done before the next step, in which the trader enters the customer under the right number.
    await server.admin('company', 'number', CUSTOMER.entName, CUSTOMER.taxNumber)
  })

  const order =
    await test.step('its goods are ordered, and the supplier gets the order', async () => {
      // The name is wrong but the number is right, and the bill still reaches the customer later
      // on.
      await addPartner(trader, '客户列表', MISSPELT, CUSTOMER.taxNumber)
      await addPartner(trader, '供应商列表', SUPPLIER.entName, mistyped(SUPPLIER.taxNumber))
      await addPartner(trader, '承运商', TRUCK.carrier, '91330400MA9KS00003')
      await addTruck(trader, TRUCK)
      await openContract(trader, '销售合同')
      await chooseAction(trader, '操作', '采购')
      await pickPartner(trader, '请选择供应商', SUPPLIER.entName)
      await fillIn(trader, {
        收货单位: CUSTOMER.entName,
        收货经办人: '沈一',
        收货人手机号: '13500000001',
      })
      await trader.chooseRegion('收货省市区', '浙江省', '嘉兴市', '南湖区')
      await trader.type('详细地址', '湖滨路9号')
      await pick(trader, '添加产品', [/螺纹钢-HRB400E-Φ12/])
      await trader.tap('编辑')
      await pick(trader, '请选择产地', ['澜江钢铁'])
      // 20 t at 3700 make the 74000 that the supplier is paid at the end.
      await fillIn(trader, { 重量: '20', 采购单价: '3700' })
      await trader.tap('保存')
      await trader.tap('发货后结算')
      await trader.tap('保存提交')
      await trader.isAt(ORDER_LIST)
      const heading = await trader.card(SUPPLIER.entName).getByRole('heading').innerText()
      // Takes the first run of four or more digits in the card's heading. Without one, exec gives
      // null and the id becomes 0.
      const orderId = Number(/\d{4,}/.exec(heading))

      await correctPartner(trader, '供应商列表', SUPPLIER.entName, NUMBER, SUPPLIER.taxNumber)
      await openFromWorkbench(trader, '采购订单')
      await openOrder(trader, SUPPLIER.entName)
      await chooseAction(trader, '操作', '修改')
      // The order keeps the number it was saved with, though the directory is already right.
      // Picking the supplier again brings in the corrected one, which the push below depends on.
      await trader.sees(mistyped(SUPPLIER.taxNumber))
      await pickPartner(trader, '供应商', SUPPLIER.entName)
      await trader.sees(SUPPLIER.taxNumber)
      await trader.tap('保存提交')
      await approve(trader)
      await pushToSupplier(trader, SUPPLIER.head)
      await uploadContract(trader)
      await orderIs(trader, '待发货')

      await openFromWorkbench(supplier, '采购订单')
      // Finding the order by the trader's id shows that it arrived at the right firm.
      await openOrder(supplier, `采购单号：${orderId}`)
      return orderId
    })

  await test.step('a truck delivers them', async () => {
    // The same 20 t are loaded and unloaded, so no difference in weight enters the sums.
    await deliver(trader, ['20'], ['20'], TRUCK)
  })

  await test.step('they are sold, and the customer confirms the bill', async () => {
    await startSale(trader, order)
    await priceLines(trader, [['4000', '0', '0']])
    const sale = await saveSale(trader)
    await openSalesOrder(trader, sale)
    await approve(trader)
    await startBill(trader, sale)
    // Nothing else has been sold in this test, so selecting everything takes in just this sale.
    await trader.tap('全选')
    const bill = await saveBill(trader)
    await openBill(trader, bill)
    await approve(trader)
    await confirmAction(trader, '操作', '发送账单')
    await trader.isTold('发送成功')
    await goToTab(customer, '消息')
    await customer.tap('预警消息')
    await customer.sees(`${TRADER.entName}向贵司发送了对账单`)
    await answerBill(customer, bill, '确认')
    // The trader opens the bill afresh, because the answer was given on the customer's phone.
    await openBill(trader, bill)
    await billIs(trader, '已确认')
  })

  await test.step('an invoice names the customer as it is known by then', async () => {
    await server.admin('account', TRADER.entName, '招商银行', '杭州分行', '571900001234')
    await openNewestStatement(trader)
    await startInvoicing(trader)
    await saveInvoicing(trader)
    await correctPartner(trader, '客户列表', MISSPELT, '公司名称', CUSTOMER.entName)
    await openNewestInvoicing(trader)
    // The application was saved before the correction and still shows the old name.
    await trader.sees(MISSPELT)
    await chooseAction(trader, '操作', '修改')
    // The bank field is looked for inside the buyer's card, since the seller's card has one with
    // the same label. Choosing the buyer's bank again also brings in the corrected name.
    const buyer = trader.screen.locator('.info-card', { hasText: '购买方' })
    await pick(trader, '银行名称：', [/华岳银行/], buyer)
    await trader.sees(CUSTOMER.entName)
    await trader.tap('保存提交')
    await trader.isAt(INVOICING_LIST)
    await openNewestInvoicing(trader)
    await trader.sees(CUSTOMER.entName)
    await approve(trader)
    // 20 t at 4000 make 80000, which is invoiced and then received in full.
    await fillInvoice(trader, '26330000000000000001', '80000')
    await uploadInvoices(trader)
    await openNewestReceivable(trader)
    await receive(trader, '80000')
  })

  await test.step('the supplier is paid', async () => {
    await openCredit(trader, order, '货款')
    await applyForPayment(trader, '74000')
    await openNewestApplication(trader)
    await approve(trader)
    await openNewestPayable(trader)
    await pay(trader)
    // The credit is opened again after the payment, and the 74000 must have moved from owed to
    // paid, leaving 0.00.
    await openCredit(trader, order, '货款')
    await creditShows(trader, '已结清', { 已付金额: '74000.00', 挂账金额: '0.00' })
  })
})
