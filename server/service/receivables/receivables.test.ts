/*
 * Takes goods from delivery through sale, settlement, invoicing and payment, and checks the
 * receivable against its statement and the home page figures along the way. The first test is one
 * long chain in which every step builds on the records of the step before, so its steps cannot be
 * reordered. The shorter tests cover refused receipts, a receivable that empties and fills again,
 * and one that reopens when its statement is raised. All of them work on one shared service.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { sum, sumOf } from '@common/decimal'
import { INVOICING } from '@common/invoicing'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { RECEIVABLE } from '@common/receivable'
import { SALES_ORDER } from '@common/sales-order'
import { approvalOf } from '../approvals/demo'
import { creditsOf } from '../credits/records'
import {
  demoInvoiceApplication,
  demoClose,
  demoInvoices,
  readInvoiceApplication,
} from '../invoicing/demo'
import { ownCompany, partnerById } from '../partners/views'
import { purchaseOrders } from '../purchase/records'
import { demoRefundTerms } from '../refunds/demo'
import { SALES_REFUND_PATH } from '../refunds/records'
import { demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { demoAnalyse, demoCorrect, demoStatement, readStatement } from '../statements/demo'
import { testService } from '../testing'
import { demoReceipt, demoReceivable, receivableOf } from './demo'
import { RECEIPT_PATH, RECEIVABLE_PATH } from './records'

/**
 * Started once for the whole file, so records of one test are still there in the next. Tests
 * therefore make their own records or measure against figures that they read first.
 */
const { demo, trader, supplierTrader } = await testService()

/**
 * Needs nothing but an id, so a refund from the receipts' list can be removed through it as well.
 */
const removeReceipt = ({ id }: { id: number }) => trader.del(`${RECEIPT_PATH}/dell/${id}`)

/**
 * Merges the answers of two routes into one record; if both carried the same name, the second
 * answer would win.
 */
const homeFigures = async (): Promise<Record<string, number>> => ({
  ...(await trader.post('/steel/steel/getIndexInfo')),
  ...(await trader.post('/steel/steel/getSysIndexInfo')),
})

// Every figure was worked out by hand. The goods and their prices are the demo helpers' usual ones.
test('a delivery is sold, settled, invoiced and paid, to the cent', async () => {
  // Read before anything is made. Later rises count from here and not from the previous check,
  // which is why DSKAmount is expected at 234374.18, then 84374.08, then 0.
  const before = await homeFigures()
  async function homeHasRisenBy(rises: Record<string, number>) {
    const now = await homeFigures()
    // Looks at the named figures alone, so a check says nothing about the others. The subtraction
    // goes through sum because toEqual is exact, and plain floating point would leave residues in
    // the cents.
    const risen = Object.keys(rises).map((name) => [name, sum([now[name], -before[name]])])
    expect(Object.fromEntries(risen)).toEqual(rises)
  }

  const purchase = await demoDelivered(demo)
  const order = await demoSalesOrder(demo, SALES_ORDER.approved, { purchases: [purchase] })
  expect(order).toMatchObject({ totalWeight: 60.323, totalPrice: 234026.98 })
  expect(purchaseOrders.get(trader.call, purchase.id).status).toBe(PURCHASE_ORDER.sold)
  await homeHasRisenBy({ salesTotalMoney: 234026.98, salesDJSCount: 1, DSKCount: 0 })

  // The same interest goes on three lines, and the third is also settled at a lower weight: 60.323
  // ordered less 60.293 settled is 0.030.
  const interest = { statementInterest: 12.345 }
  const terms = [interest, interest, { ...interest, statementWeight: 31.785 }]
  const statement = await demoStatement(demo, { orders: [order], terms })
  expect(statement).toMatchObject({ totalWeight: 60.293, totalPrice: 234657.26 })

  // This correction takes the total from 234657.26 down to 234374.18, which is 39067.72 + 74099.29
  // + 121207.17.
  await demoCorrect(trader, statement, {}, { statementTrimprice: 0 })
  await demoAnalyse(trader, statement)
  // Profit is the settled total less the purchase price: 234374.18 - 224938.64 = 9435.54. The
  // sales price stays at the order's 234026.98 and does not follow the correction.
  expect(await readStatement(trader, statement)).toMatchObject({
    itemList: [39067.72, 74099.29, 121207.17].map((amount) => ({ statementTotalPrice: amount })),
    totalPrice: 234374.18,
    totalSalesPrice: 234026.98,
    totalPurchasePrice: 224938.64,
    totalProfitPrice: 9435.54,
  })
  // The purchase side must agree: the credits of the purchase add up to the statement's purchase
  // price.
  expect(sumOf(creditsOf(trader.call, purchase), (it) => it.actualPrice)).toBe(224938.64)
  await homeHasRisenBy({ salesDJSCount: 0, DZDCount: 1, JSDCount: 1, DSKAmount: 234374.18 })

  const application = await demoInvoiceApplication(demo, INVOICING.draft, [statement])
  await approvalOf(demo, APPROVAL.invoiceApplication, application.id).approve()
  const invoicing = () => readInvoiceApplication(trader, application)
  // Leaves 234374.18 - 99999.99 = 134374.19 to invoice.
  await demoInvoices(trader, application, { 1001: 99999.99 })
  expect(await invoicing()).toMatchObject({ status: INVOICING.underWay, invoiceResidue: 134374.19 })
  // One cent above the residue is refused. The exact residue passes right after, so the refused
  // attempt has used up nothing.
  await expect(demoInvoices(trader, application, { 1002: 134374.2 })).rejects.toThrow(
    '最多还可开票134374.19元',
  )
  await demoInvoices(trader, application, { 1002: 134374.19 })
  await demoClose(trader, application)
  expect(await invoicing()).toMatchObject({ status: INVOICING.closed, invoiceResidue: 0 })

  const receivable = await receivableOf(trader, statement)
  // Status and received sum are kept on both the receivable and its statement, so both are read
  // anew; what is in more is expected of the receivable alone.
  async function stands(status: number, receivedPrice: number, more: object) {
    expect(await receivableOf(trader, statement)).toMatchObject({ status, receivedPrice, ...more })
    expect(await readStatement(trader, statement)).toMatchObject({ status, receivedPrice })
  }
  const withInterest = { otherAmount: '88.80', remark1: '贴息' }
  // The balance falls by the price alone: 234374.18 - 150000.10 = 84374.08. The other amount of
  // 88.80 is recorded beside it and pays off nothing.
  const first = await demoReceipt(trader, receivable, '150000.10', withInterest)
  await stands(RECEIVABLE.partlyPaid, 150000.1, { balancePrice: 84374.08, otherAmount: 88.8 })
  await homeHasRisenBy({ JSDCount: 0, DSKCount: 1, DSKAmount: 84374.08 })

  // Brings the received sum to 234400.10, which is 25.92 over the total. The receivable shows
  // -25.92, yet the home page amount stops at 0.
  await demoReceipt(trader, receivable, 84400)
  await stands(RECEIVABLE.paid, 234400.1, { balancePrice: -25.92 })
  await homeHasRisenBy({ DSKCount: 0, DSKAmount: 0 })

  // Removing the earlier receipt undoes its price and its other amount together: 84400 stays
  // received, 149974.18 is open again, and the status steps back from paid.
  await removeReceipt(first)
  await stands(RECEIVABLE.partlyPaid, 84400, { balancePrice: 149974.18, otherAmount: 0 })
  await homeHasRisenBy({ DSKCount: 1, DSKAmount: 149974.18 })
})

/**
 * Belongs to another firm than trader. The last case below uses it to name a bank account that
 * exists but is not the receiving firm's.
 */
const { call } = supplierTrader
test.each([
  [{ receivePrice: '0.004' }, '金额有误'],
  [{ receivePrice: -5 }, '金额有误'],
  [{ receiveTime: '' }, '请选择收款日期'],
  [{ agreementContent: '' }, '请上传收款凭证'],
  [{ agreementContent: ',' }, '请上传收款凭证'],
  [{ otherAmount: 5 }, '价差利息备注'],
  [{ receiveBankId: ownCompany(call, call.firmId).bankList[0].id }, '请重新选择'],
])('a receipt with %o is refused', async (changes, reason) => {
  // Starts from a valid receipt of 5 and spoils it with the changes, so the expected reason can
  // come from nothing else.
  await expect(demoReceipt(trader, await demoReceivable(demo), 5, changes)).rejects.toThrow(reason)
})

test('a receivable without goods leaves the list once all that was received has gone back', async () => {
  const receivable = await demoReceivable(demo)
  // Searches by id, which is among the fields that a receivable's search covers.
  const isListed = async () => {
    const rows = await trader.get(`${RECEIVABLE_PATH}/list`, { searchName: receivable.id })
    return rows.length > 0
  }
  const receipt = await demoReceipt(trader, receivable, 100)
  const { itemList } = await readStatement(trader, { id: receivable.statementId })
  // Without goods the total is 0, but 100 is still received. A receivable counts as empty only
  // when both are 0, so it stays listed.
  for (const line of itemList) await trader.del(`/steel/steel/goodsitem/${line.id}`)
  expect(await isListed()).toBe(true)

  await trader.post(SALES_REFUND_PATH, {
    ...demoRefundTerms(100),
    receivableId: receivable.id,
    customerBankId: partnerById(trader.call, receivable.customerId).bankList[0].id,
  })
  expect(await isListed()).toBe(false)
  // It was given back by mistake.
  const [refund] = await trader.get(`${RECEIPT_PATH}/listLink`, { receivableId: receivable.id })
  // The refund is itself a receipt of -100, so removing it brings the received sum from 0 back to
  // 100, and the receivable reappears.
  await removeReceipt(refund)
  expect(await isListed()).toBe(true)
  await removeReceipt(receipt)
  expect(await isListed()).toBe(false)
})

test('a paid receivable takes no receipt until its statement is raised', async () => {
  // The received sum equals the total, so the balance is 0 and even a small receipt is refused.
  const receivable = await demoReceivable(demo, { received: 234026.98 })
  await expect(demoReceipt(trader, receivable, 5)).rejects.toThrow('已收清')
  const statement = await readStatement(trader, { id: receivable.statementId })
  await demoCorrect(trader, statement, { statementFreight: 86 })
  // The higher freight lifts the total to 234037.22, and 234037.22 - 234026.98 leaves 10.24 open.
  // That reopens the receivable, and the receipt refused before is now taken.
  expect(await receivableOf(trader, statement)).toMatchObject({ status: 2, balancePrice: 10.24 })
  await demoReceipt(trader, receivable, 5)
})
