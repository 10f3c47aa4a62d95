/*
 * Takes sales bills through their life from both sides: the trader works on `BILL_PATH`, the
 * customer on `PURCHASE_BILL_PATH`, and both reach the same records. One service is started as the
 * module loads and serves all the tests, so what one test makes is still there for the next. Each
 * test therefore makes its own orders and bills with the demo helpers, and looks for them by id or
 * by the change in a count. Refusals are recognised by a fragment of their message.
 */
import { expect, test } from 'vitest'
import { APPROVAL, BUSINESS_RECORD } from '@common/approval'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { BILL, type Bill } from '@common/sales-bill'
import { BILLED, SALES_ORDER, type SalesOrder } from '@common/sales-order'
import { BUYING_FIRM } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { demoContract } from '../contracts/demo'
import { PROJECTS } from '../contracts/seed'
import type { Actor } from '../core/demo'
import { demoPayee } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { PARTNERS } from '../partners/seed'
import { demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { SALES_ORDER_PATH } from '../sales-orders/records'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { statements } from '../statements/records'
import { testService } from '../testing'
import { demoBill, demoBillForm, type DemoBillStatus } from './demo'
import { BILL_PATH, PURCHASE_BILL_PATH } from './records'

const { demo, trader, manager, supplierTrader: customer } = await testService()

const approvedOrder = () => demoSalesOrder(demo, SALES_ORDER.approved)
const readOrder = (id: number) => trader.get<SalesOrder>(`${SALES_ORDER_PATH}/${id}`)
const read = (id: number) => trader.get<Bill>(`${BILL_PATH}/${id}`)
const save = (form: object) => trader.post(`${BILL_PATH}/salesOrderStatement`, form)
const edit = (bill: object) => trader.post(`${BILL_PATH}/salesbillListUpdate`, bill)
const asSeller = (step: string, id: number) => trader.post(`${BILL_PATH}/${step}/${id}`)
const asCustomer = (step: string, id: number) =>
  customer.post(`${PURCHASE_BILL_PATH}/${step}/${id}`)
const removeLine = (line: { id: number }, by = trader) =>
  by.del(`/steel/steel/goodsitem/${line.id}`)
/**
 * Answers ids alone, so that a test can ask whether its own bill is listed without minding those
 * of other tests.
 */
const idsIn = async (reader: Actor, path: string, query = {}) =>
  (await reader.get<Bill[]>(`${path}/list`, query)).map(({ id }) => id)
const customersIds = (query = {}) => idsIn(customer, PURCHASE_BILL_PATH, query)
const sellersIds = (query = {}) => idsIn(trader, BILL_PATH, query)

/** A bill whose customer works on the service itself. */
async function billToFirm(status: DemoBillStatus) {
  // The purchase carries the contract with a firm on the service, and the order and the bill are
  // then built on that purchase. All three are answered, so that a test can look for traces of the
  // first two in what the customer sees.
  const purchase = await demoDelivered(demo, {
    ...demoPayee(trader, 'seller', PARTNERS.supplier),
    contractId: demoContract(trader, CONTRACT_WITH_FIRM).id,
  })
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase] })
  return { purchase, order, bill: await demoBill(demo, status, { orders: [order] }) }
}

test('a bill copies the checked lines with what was typed, and the order keeps its own', async () => {
  const order = await approvedOrder()
  const interest = { statementInterest: '12.345' }
  // Two terms check the first two of the order's three lines, 28.508 of 60.323 in weight. The
  // interest goes on top of each line's price in the bill, while the order's total stays at
  // 234026.98.
  const first = await demoBill(demo, BILL.draft, { orders: [order], terms: [interest, interest] })
  expect(first).toMatchObject({ totalWeight: 28.508, totalPrice: 113450.09 })
  expect(await readOrder(order.id)).toMatchObject({
    statementStatus: BILLED.some,
    totalPrice: 234026.98,
  })

  // `demoBillForm` skips billed lines, so the first entry now falls on the third line. Its price
  // is 3801 + 12.345 = 3813.345, and 3813.345 × 31.785 = 121207.1708, rounded to 121207.17. The
  // order has 60.323 - 28.508 = 31.815 for this line, so the result shows that the typed weight
  // counts.
  const rest = await demoBill(demo, BILL.draft, {
    orders: [order],
    terms: [{ ...interest, statementWeight: '31.785' }],
  })
  expect(rest.itemList).toMatchObject([
    { statementPrice: 3813.345, statementTotalPrice: 121207.17 },
  ])
  expect((await readOrder(order.id)).statementStatus).toBe(BILLED.all)
  await expect(demoBillForm(trader, [order.id])).rejects.toThrow('已全部结算')
})

test('only approved orders of one customer are billed, at the save as at the start', async () => {
  const [order, running] = [
    await approvedOrder(),
    await demoSalesOrder(demo, SALES_ORDER.inApproval),
  ]
  const { order: ofAnother } = await billToFirm(BILL.draft)
  await expect(demoBillForm(trader, [order.id, running.id])).rejects.toThrow('审批通过')
  await expect(demoBillForm(trader, [order.id, ofAnother.id])).rejects.toThrow('不同的客户')

  // The form is started while the order is still approved. The request for modification then takes
  // the order out of that state, so the save has to check it again and cannot rely on the check at
  // the start.
  const form = await demoBillForm(trader, [order.id])
  await approvalOf(demo, APPROVAL.salesOrder, order.id).requestModification()
  await expect(save(form)).rejects.toThrow('审批通过')
})

test('a line is billed once, and a refused draft can be saved again', async () => {
  const [order, stranger] = [await approvedOrder(), await approvedOrder()]
  // Both forms are started before either is saved, so `other` still offers the line that `one` is
  // about to bill. The terms `[{}]` check the first line as it is, and leave the rest unchecked.
  const [one, other] = [
    await demoBillForm(trader, [order.id], [{}]),
    await demoBillForm(trader, [order.id]),
  ]
  const [first, second] = other.itemList
  // These are tried once `one` is saved, which is why `first` is taken by then. Each row breaks
  // one rule: a line already billed, a line given twice, a line of an order outside the form,
  // nothing checked, no weight, a negative weight, and a deduction that takes the price below
  // zero.
  const refusals: [lines: object[], reason: string][] = [
    [[first, second], `销售单${order.id}中`],
    [[second, second], '重复'],
    [[{ ...stranger.itemList[0], checked: true }], '已有变动'],
    [[{ ...second, checked: false }], '不能为空'],
    [[{ ...second, statementWeight: '' }], `${second.goodsSpec}：请输入结算重量`],
    [[{ ...second, statementWeight: -1 }], '结算重量不能小于0'],
    [[{ ...second, statementTrimprice: -5000 }], '结算价不能小于0'],
  ]

  await save(one)
  await expect(save(one)).rejects.toThrow('已提交')
  for (const [itemList, reason] of refusals) {
    await expect(save({ ...other, itemList })).rejects.toThrow(reason)
  }
  // None of the refused saves may use up the draft or bill `second`, although most of them
  // contained it; otherwise this save would fail too.
  await save({ ...other, itemList: [second] })
})

test('an edit takes prices and the remark, and only while the bill is open', async () => {
  const bill = await demoBill(demo, BILL.reopened)
  const line = {
    ...bill.itemList[0],
    statementInterest: '12.345',
    statementWeight: 1,
    statementTotalPrice: 1,
  }
  // The interest adds 12.345 × 10.245 = 126.47 to the first line, so the total goes from 234026.98
  // to 234153.45. The weight of 1, the line total of 1 and the status are sent along to show that
  // an edit ignores them.
  await edit({ ...bill, itemList: [line], remark: '含贴息', status: BILL.confirmed })
  expect(await read(bill.id)).toMatchObject({
    status: BILL.reopened,
    remark: '含贴息',
    totalWeight: 60.323,
    totalPrice: 234153.45,
  })
  await expect(asSeller('pushSalesbill', bill.id)).rejects.toThrow('不可操作')

  // Each stage closes the bill with its own advice: under approval the way back is to withdraw,
  // once sent it is to have the bill returned. Removing a line is bound by the same rule as an
  // edit.
  const approval = approvalOf(demo, APPROVAL.salesBill, bill.id)
  await approval.submit()
  await expect(edit(bill)).rejects.toThrow('请先撤回审批')
  await expect(removeLine(line)).rejects.toThrow('请先撤回审批')
  await approval.approve()
  await asSeller('pushSalesbill', bill.id)
  await expect(edit(bill)).rejects.toThrow('点击“退回”')
})

test('while its handler is away, a colleague puts a wrong bill right, and its goods are billed anew', async () => {
  const orders = [await approvedOrder()]
  const bill = await demoBill(demo, BILL.draft, { orders })
  const [wrong, ...others] = bill.itemList
  await expect(removeLine(wrong, customer)).rejects.toThrow('无权查看')
  // The trader made the bill, yet the manager may correct and submit it, being of the same firm.
  // The removed line weighs 60.323 - 50.078 = 10.245, and its order is partly billed again.
  await removeLine(wrong, manager)
  expect(await read(bill.id)).toMatchObject({ totalWeight: 50.078, totalPrice: 195085.73 })
  expect((await readOrder(orders[0].id)).statementStatus).toBe(BILLED.some)
  await manager.post(`${BILL_PATH}/salesbillListUpdate`, { ...bill, itemList: others })
  await approvalOf(demo, APPROVAL.salesBill, bill.id).submit(manager)

  // The removed line is the only unbilled one of the order, so the single entry falls on it: 10 ×
  // 3801 = 38010.
  const terms = [{ statementWeight: 10 }]
  expect(await demoBill(demo, BILL.sent, { orders, terms })).toMatchObject({ totalPrice: 38010 })
})

test('goods that are sold name the corrected steel mill until they are billed', async () => {
  const purchase = await demoDelivered(demo)
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase] })
  // The purchase has to be open again before its lines can be corrected, here twice: once before
  // the bill is made and once after.
  await trader.post(`${ORDER_PATH}/edit`, { id: purchase.id, status: PURCHASE_ORDER.reopened })
  const correct = (goodsSteelmill: string) => {
    const itemList = purchase.itemList.map((line) => ({ ...line, goodsSteelmill }))
    return trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...purchase, itemList })
  }
  const millsIn = async (record: Promise<Bill | SalesOrder>) =>
    (await record).itemList.map((line) => line.goodsSteelmill)

  // The first correction comes before the bill and reaches it through the order. The second comes
  // after, so billed lines keep the earlier name, and only the line taken off the bill follows the
  // purchase again.
  await correct('沙钢')
  const { id, itemList } = await demoBill(demo, BILL.draft, { orders: [order] })
  await correct('永钢')
  expect(await millsIn(read(id))).toEqual(['沙钢', '沙钢', '沙钢'])
  await removeLine(itemList[0])
  expect(await millsIn(readOrder(order.id))).toEqual(['永钢', '沙钢', '沙钢'])
})

test('a bill without lines is in no list or counter, and cannot be submitted', async () => {
  const listed = async () => {
    const { DZDCount } = await trader.post('/steel/steel/getIndexInfo')
    // The total counts beyond the page, so a page of one row is enough. `send` is used here
    // because the total stands beside the rows.
    return [DZDCount, (await trader.send('get', `${BILL_PATH}/list`, { pageSize: 1 })).total]
  }
  const [before] = await listed()
  const { id, itemList } = await demoBill(demo, BILL.reopened)
  // Counter and list are both held against the counter's earlier value, so they must agree with
  // each other as well as grow by one.
  expect(await listed()).toEqual([before + 1, before + 1])
  for (const line of itemList) await removeLine(line)
  expect(await listed()).toEqual([before, before])
  await expect(approvalOf(demo, APPROVAL.salesBill, id).submit()).rejects.toThrow('没有产品')
})

test('the seller answers for a customer who is not on the service', async () => {
  const { id } = await demoBill(demo, BILL.returned)
  // A returned bill has to be sent again before it can be confirmed, and once confirmed it can no
  // longer be sent back.
  await expect(asSeller('confirmSalesbill', id)).rejects.toThrow('对账单的状态已变动')
  await asSeller('pushSalesbill', id)
  await asSeller('confirmSalesbill', id)
  expect((await read(id)).status).toBe(BILL.confirmed)
  await expect(asSeller('backSalesbill', id)).rejects.toThrow('对账单的状态已变动')
})

test('the seller may confirm for a customer who does not answer, and both read who did', async () => {
  const { id } = (await billToFirm(BILL.sent)).bill
  await asSeller('confirmSalesbill', id)
  await expect(asCustomer('backSalesbill', id)).rejects.toThrow('对账单的状态已变动')
  // The names are those of who really confirmed, here the seller's own firm and trader, and both
  // sides read the same. The confirmation also leaves exactly one statement for the bill.
  const confirmed = {
    status: BILL.confirmed,
    confirmFirmName: BUYING_FIRM.entName,
    confirmUserName: trader.call.user.nickName,
  }
  expect(await read(id)).toMatchObject(confirmed)
  expect(await customer.get(`${PURCHASE_BILL_PATH}/${id}`)).toMatchObject(confirmed)
  expect(statements.count(trader.call, { billId: id })).toBe(1)
})

test('the customer sees its bill only while that is sent or answered', async () => {
  const { id } = (await billToFirm(BILL.approved)).bill
  const approval = approvalOf(demo, APPROVAL.salesBill, id)
  // Hidden means hidden by every way in: the plain list, the list filtered by the very status the
  // bill has now, the page, and the answer. The reason differs: a bill never sent does not exist
  // for the customer, one sent before has been taken back.
  async function isHidden(reason: string) {
    expect(await customersIds()).not.toContain(id)
    expect(await customersIds({ status: (await read(id)).status })).toEqual([])
    await expect(customer.get(`${PURCHASE_BILL_PATH}/${id}`)).rejects.toThrow(reason)
    await expect(asCustomer('confirmSalesbill', id)).rejects.toThrow(reason)
  }

  await isHidden('不存在')
  await asSeller('pushSalesbill', id)
  // The seller's own trader is not the customer, so the customer's path does not know the bill for
  // him even while it is sent.
  await expect(trader.post(`${PURCHASE_BILL_PATH}/confirmSalesbill/${id}`)).rejects.toThrow(
    '不存在',
  )
  await asCustomer('backSalesbill', id)
  expect(await customersIds({ status: BILL.returned })).toContain(id)

  // The request alone hides the bill. The first approval grants the modification and the second
  // approves the bill anew, but neither shows it to the customer: only the next sending does.
  await approval.requestModification()
  await isHidden('已被对方收回')
  await approval.approve()
  await isHidden('已被对方收回')
  await approval.approve()
  await asSeller('pushSalesbill', id)
  await asCustomer('confirmSalesbill', id)
  await expect(asCustomer('confirmSalesbill', id)).rejects.toThrow('对账单的状态已变动')
})

test('the customer learns nothing of our purchase, our order or our approvals', async () => {
  const { purchase, order, bill } = await billToFirm(BILL.confirmed)
  const { id } = bill

  const seen = await customer.get<Bill>(`${PURCHASE_BILL_PATH}/${id}`)
  expect(seen).toMatchObject({ totalPrice: 234026.98, supplierName: BUYING_FIRM.entName })
  // Collects the field names of the bill and its lines, so a new field with a telling name makes
  // this fail. The dot in `.Id$` wants a character before the "id", which lets the plain `id`
  // pass.
  const fields = [seen, ...seen.itemList].flatMap(Object.keys)
  expect(
    fields.filter((name) => /.Id$|purchase|profit|project|examine|actual|unit/i.test(name)),
  ).toEqual(['sysUserId'])
  expect(seen.itemList.map((line) => line.statementBasicprice)).toEqual([3736, 3960, 3736])

  for (const path of [`${BILL_PATH}/${id}`, `${SALES_ORDER_PATH}/${order.id}`]) {
    await expect(customer.get(path)).rejects.toThrow('不存在')
  }
  const lines = { bissinessType: APPROVAL.salesBill, bissinessId: id }
  await expect(customer.get('/steel/steel/goodsitem/list', lines)).rejects.toThrow('不存在')
  // The timeline answers the customer with an empty list where the other paths refuse, so it has
  // to be checked by its content.
  const task = { type: APPROVAL.salesBill, id, taskFrom: BUSINESS_RECORD }
  expect(await trader.post('/steel/steel/common/getWorkTimeline', task)).toHaveLength(1)
  expect(await customer.post('/steel/steel/common/getWorkTimeline', task)).toEqual([])

  const { supplierName, customerName } = seen
  expect(await customersIds({ searchName: supplierName })).toContain(id)
  for (const searchName of [customerName, PROJECTS.depot]) {
    expect(await sellersIds({ searchName }), searchName).toContain(id)
  }
  // Their own names stand on each of their bills, and so tell none from the others.
  expect(await sellersIds({ searchName: supplierName })).toEqual([])
  // The customer cannot see these in the bill, so a search for them must find nothing: a hit would
  // tell that the project, supplier or number belongs to it.
  const unknown = [PROJECTS.depot, PARTNERS.supplier, purchase.id, order.id]
  for (const searchName of [customerName, ...unknown]) {
    expect(await customersIds({ searchName }), String(searchName)).toEqual([])
  }
})
