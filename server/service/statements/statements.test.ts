/*
 * Tests how a confirmed bill becomes a statement and what later corrections, deletions, purchases
 * and returns do to its totals and analysis. Amounts are compared to the cent, and the same demo
 * bill recurs: its three lines come to 234026.98. Where a receivable belongs to the statement, its
 * figures are checked too, because they must move along with it.
 */
import { expect, test } from 'vitest'
import { sumOf } from '@common/decimal'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { BILL, type Bill } from '@common/sales-bill'
import { isBilled } from '@common/sales-line'
import { SALES_ORDER, type SalesOrder } from '@common/sales-order'
import { answerBill, demoBill } from '../bills/demo'
import { BILL_PATH } from '../bills/records'
import { demoContract } from '../contracts/demo'
import { creditsOf } from '../credits/records'
import { demoInvoicingForm } from '../invoicing/demo'
import { demoOrderLine } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { receivableOf } from '../receivables/demo'
import { demoReturn } from '../returns/demo'
import { demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { SALES_ORDER_PATH } from '../sales-orders/records'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { testService } from '../testing'
import { demoAnalyse, demoCorrect, demoStatement, readStatement } from './demo'
import { STATEMENT_PATH, statements } from './records'

const { demo, trader, manager, supplierTrader } = await testService()

/**
 * Lines are deleted by their own id on a route shared by goods lines, not through the statement.
 * `by` lets a colleague or another firm try it.
 */
const removeLine = (line: { id: number }, by = trader) =>
  by.del(`/steel/steel/goodsitem/${line.id}`)

test("the customer's confirmation makes one statement and receivable, both the seller's", async () => {
  const contractId = demoContract(trader, CONTRACT_WITH_FIRM).id
  const purchases = [await demoDelivered(demo, { contractId })]
  const orders = [await demoSalesOrder(demo, SALES_ORDER.approved, { purchases })]
  const bill = await demoBill(demo, BILL.sent, { orders })
  const found = () => trader.get(`${STATEMENT_PATH}/list`, { searchName: bill.id })
  expect(await found()).toEqual([])

  const confirm = () => answerBill(demo, trader, bill.id, 'confirmSalesbill')
  await confirm()
  // A second confirmation finds the bill's status already moved on. The single row below shows
  // that it made no second statement.
  await expect(confirm()).rejects.toThrow('对账单的状态已变动')

  const ours = { totalPrice: bill.totalPrice, sysUserId: trader.call.user.id, status: 1 }
  const rows = await found()
  // toMatchObject also compares the length of an array, so this means exactly one statement.
  expect(rows).toMatchObject([ours])
  expect(await receivableOf(trader, rows[0])).toMatchObject(ours)
  for (const kind of ['statement', 'receivable']) {
    expect(await supplierTrader.get(`/steel/capital/${kind}/list`)).not.toContainEqual(
      expect.objectContaining({ totalPrice: bill.totalPrice }),
    )
  }
})

// The save sends forged totals, states and goods along with one real change, a weight of 10. Only
// the first line is sent, and the others must survive, since editStatement goes through the held
// lines rather than the sent ones.
test('a save takes weights and prices alone, and leaves the confirmed bill', async () => {
  const statement = await demoStatement(demo)
  const [first, ...others] = statement.itemList
  const forged = { statementTotalPrice: 1, goodsCate: '黄金', statementWeight: '10' }
  await trader.put(STATEMENT_PATH, {
    ...statement,
    status: 3,
    invoiceStatus: 2,
    totalPrice: 1,
    receivedPrice: 9,
    totalProfitPrice: 9,
    itemList: [{ ...first, ...forged }],
  })
  expect(await readStatement(trader, statement)).toMatchObject({
    status: 1,
    invoiceStatus: 1,
    receivedPrice: 0,
    totalProfitPrice: 0,
    totalPrice: 233095.73,
    itemList: [
      { goodsCate: '螺纹钢', statementTotalPrice: 38010 },
      ...others.map(({ id }) => ({ id })),
    ],
  })
  // The first line drops to 38010, which takes 931.25 off the total: 234026.98 - 931.25 =
  // 233095.73. The receivable follows, and the bill keeps the old sum.
  expect((await receivableOf(trader, statement)).totalPrice).toBe(233095.73)
  const { billId } = statements.get(trader.call, statement.id)
  expect((await trader.get<Bill>(`${BILL_PATH}/${billId}`)).totalPrice).toBe(234026.98)
})

// Each change goes onto the first line alone. The weight of 100 in the fifth case is within the
// limit of 200 tonnes, so that it is the amount that gets refused. In the last case the id is not
// among the statement's lines.
test.each([
  [{ statementWeight: -1 }, '结算重量不能小于0'],
  [{ statementWeight: null }, '结算重量不能为空'],
  [{ statementWeight: 10_245 }, '结算重量不能超过200吨'],
  [{ statementTrimprice: -5000 }, '结算价不能小于0'],
  [{ statementWeight: 100, statementBasicprice: 1e11 }, '金额过大'],
  [{ id: 1 }, '已有变动'],
])('a line with %o is refused', async (change, reason) => {
  const statement = await demoStatement(demo)
  await expect(demoCorrect(trader, statement, change as object)).rejects.toThrow(reason)
})

test('a colleague may correct a statement, but only its handler analyses it', async () => {
  const statement = await demoStatement(demo)
  await demoCorrect(manager, statement, { statementFreight: 0 })
  await removeLine(statement.itemList[1], manager)
  // Deleting the second line alone leaves 159870.07, as the last test shows. The first line's
  // freight, now 0, takes off another 870.83, which gives 158999.24.
  expect((await readStatement(trader, statement)).totalPrice).toBe(158999.24)
  // The manager is of the same firm and may correct, but analyse compares the caller with the
  // statement's sysUserId. The supplier's trader is of another firm and is refused at the line
  // itself.
  await expect(demoAnalyse(manager, statement)).rejects.toThrow('仅经办人')
  await expect(removeLine(statement.itemList[0], supplierTrader)).rejects.toThrow('无权查看')
})

test('a statement without lines is in no list or counter, and cannot be invoiced', async () => {
  // Answers the counter and the list's total together, as both must leave out empty statements.
  // One row per page is enough, because only the total is read.
  const listed = async () => {
    const { JSDCount } = await trader.post('/steel/steel/getIndexInfo')
    return [JSDCount, (await trader.send('get', `${STATEMENT_PATH}/list`, { pageSize: 1 })).total]
  }
  const before = await listed()
  const statement = await demoStatement(demo)
  for (const line of statement.itemList) await removeLine(line)
  // `before` was taken ahead of the new statement, so equal numbers mean that the emptied one
  // counts nowhere.
  expect(await listed()).toEqual(before)
  await expect(demoInvoicingForm(trader, [statement])).rejects.toThrow('没有产品')
  expect(await receivableOf(trader, statement)).toMatchObject({ totalPrice: 0, balancePrice: 0 })
})

test('an analysis outlasts a save that changes nothing, but no change of a line', async () => {
  const statement = await demoStatement(demo)
  const profit = async () => (await readStatement(trader, statement)).totalProfitPrice
  await demoAnalyse(trader, statement)
  // Sends the lines back just as they were read. The analysis must survive this, or opening and
  // saving a statement would lose it.
  await demoCorrect(trader, statement)
  expect(await profit()).toBe(9088.34)
  await demoCorrect(trader, statement, { statementFreight: 80 })
  expect(await profit()).toBe(0)
})

// The analysis is judged on reading, so its stored figures stay in place while the purchase
// changes. They show as 0 while the cost differs and come back without a new analysis once it is
// the same again.
test('an analysis holds for as long as the goods cost what they did', async () => {
  const purchase = await demoDelivered(demo)
  const orders = [await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase] })]
  const statement = await demoStatement(demo, { orders })
  await demoAnalyse(trader, statement)
  // `purchase` is the order as first read, so an edit with no changes puts the old freight back.
  const edit = (path: string, changes: object) =>
    trader.post(`${ORDER_PATH}/${path}`, { ...purchase, ...changes })
  // Reads the profit from the list and from the single statement, which each apply
  // withCurrentAnalysis on their own.
  const profits = async () => {
    const rows = await trader.get(`${STATEMENT_PATH}/list`, { searchName: statement.id })
    return [rows[0], await readStatement(trader, statement)].map((it) => it.totalProfitPrice)
  }

  await edit('edit', { status: PURCHASE_ORDER.reopened })
  const itemList = purchase.itemList.map((line) => ({ ...line, freight: 105 }))
  await edit('purchaseOrderEdit', { itemList })
  expect(await profits()).toEqual([0, 0])
  await edit('purchaseOrderEdit', {})
  expect(await profits()).toEqual([9088.34, 9088.34])
  await edit('purchaseOrderEdit', { itemList })
  await demoAnalyse(trader, statement)
  // The dearer freight raises the cost by 1206.46, and the profit falls by as much: 9088.34 -
  // 1206.46 = 7881.88.
  expect(await profits()).toEqual([7881.88, 7881.88])
})

// Against 42 tonnes ordered, 41.2 and 10.4 + 30.1 = 40.5 are short, and 42.9 is over. The cases
// cover both signs in costOf, which takes the return's adjustment off for a shortage and adds it
// for a surplus.
test.each([
  ['less came', [41.2]],
  ['more came', [42.9]],
  ['two trucks brought less', [10.4, 30.1]],
])('where %s, the goods cost what is owed after their return', async (_, unloaded) => {
  const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 42, 3580, { freight: 85 })]
  const trucks = unloaded.map((tonnes) => [tonnes])
  const order = await demoDelivered(demo, { itemList, trucks })
  const orders = [await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [order] })]
  const statement = await demoStatement(demo, { orders })
  // The return has to be approved before the analysis, since costOf looks at approved returns only
  // and the cost is stored at that moment.
  await demoReturn(demo, order, REVIEW.approved, [120.5])
  await demoAnalyse(trader, statement)
  const owed = sumOf(creditsOf(trader.call, order), (credit) => credit.actualPrice)
  // With two trucks, the cost is split by weight and each share is rounded, yet the shares must
  // add up to exactly what the credits say.
  expect((await readStatement(trader, statement)).totalPurchasePrice).toBe(owed)
})

test('a deleted line leaves the receivable, and can be billed again', async () => {
  const order = await demoSalesOrder(demo, SALES_ORDER.approved)
  const statement = await demoStatement(demo, { orders: [order] })
  await removeLine(statement.itemList[1])

  expect((await receivableOf(trader, statement)).balancePrice).toBe(159870.07)
  const { itemList } = await trader.get<SalesOrder>(`${SALES_ORDER_PATH}/${order.id}`)
  // Deleting the statement's line released the sold line behind it, so just the middle one is free
  // to be billed.
  expect(itemList.map(isBilled)).toEqual([true, false, true])
  // The new bill takes the freed line alone: 234026.98 - 159870.07 = 74156.91.
  expect((await demoStatement(demo, { orders: [order] })).totalPrice).toBe(74156.91)
})
