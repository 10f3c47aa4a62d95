/*
 * Follows purchase invoices through upload, review and correction, and checks the invoice status
 * that their order shows as a result. The status compares the sum of the counted invoices with
 * what the supplier is owed, so the tests move both sides: invoices are added, rejected and
 * corrected, while deliveries, returns and a change of supplier alter the debt. The service is
 * shared, but each test makes its own orders, and so invoice numbers can repeat between tests.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { approvalOf } from '../approvals/demo'
import { PROJECTS } from '../contracts/seed'
import { PARTNERS } from '../partners/seed'
import { demoApply, demoCredit } from '../payments/demo'
import { PAYMENT_APPLICATION_PATH } from '../payments/records'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { completeDelivery } from '../purchase/progress'
import { INVOICE_STATUS, ORDER_PATH } from '../purchase/records'
import { demoReturn, demoUnevenDelivery } from '../returns/demo'
import { testService } from '../testing'
import { PURCHASE_INVOICE_PATH, purchaseInvoices } from './records'

const { context, demo, trader, manager, supplierTrader } = await testService()

type Row = [totalAmount: number | string, invoiceNumber: string]

/**
 * Worth 3000.3, which three invoices of 1000.1 cover exactly.
 */
const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 1, 3000.3)]
const storedFor = (id: number) => purchaseInvoices.all(context, { purchaseOrderId: id })

/**
 * Files are named by the position of their row, so a test can tell that each invoice got its own.
 */
const upload = (purchaseOrderId: number, rows: Row[], by = trader) =>
  by.post(PURCHASE_INVOICE_PATH, {
    purchaseOrderId,
    images: rows.map((_, at) => `/files/${at}.png`).join(','),
    list: rows.map(([totalAmount, invoiceNumber]) => ({ totalAmount, invoiceNumber })),
  })

test('invoice status and list filter follow the invoices and the delivery', async () => {
  // Its contract has another project too.
  const form = { itemList, project: PROJECTS.school }
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, form)
  // The search by id narrows the list to this order, so an empty answer means that it has another
  // invoice status.
  const listedUnder = (invoiceStatus: number) =>
    trader.get(`${ORDER_PATH}/list`, { invoiceStatus, searchName: id })

  // One amount is text and the other a number; both must be stored as numbers.
  await upload(id, [
    ['1000.1', '0071'],
    [1000.1, '0072'],
  ])
  expect(storedFor(id)).toMatchObject([
    {
      invoicePrice: 1000.1,
      invoiceNum: '0071',
      invoiceContent: '/files/0.png',
      project: form.project,
    },
    { invoicePrice: 1000.1, invoiceNum: '0072', invoiceContent: '/files/1.png' },
  ])
  // Two invoices make 2000.2 of 3000.3, so the order is listed as partly invoiced (2) and not as
  // lacking invoices (1).
  expect([await listedUnder(1), await listedUnder(2)]).toMatchObject([[], [{ id }]])

  await upload(id, [[1000.1, '0073']])
  expect(await listedUnder(3)).toMatchObject([{ id }])

  // Delivering 1.2 instead of 1 raises the debt to 3600.36, so the 3000.3 invoiced is only a part
  // again.
  completeDelivery(trader.call, { id }, () => 1.2)
  expect(await listedUnder(2)).toMatchObject([{ id }])
})

// Where the second row is at fault, the first is valid by itself. That nothing is stored
// afterwards shows that the rows before a refusal are undone as well.
test.each<[string, Row[]]>([
  ['请先上传发票', []],
  [
    '发票金额必须大于0',
    [
      [10, '1'],
      [-5, '2'],
    ],
  ],
  ['请输入发票号码', [[10, '']]],
  [
    '发票号码7重复',
    [
      [10, '7'],
      [20, '7'],
    ],
  ],
])('an upload is refused whole with %s', async (refusal, rows) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  await expect(upload(id, rows)).rejects.toThrow(refusal)
  expect(storedFor(id)).toEqual([])
})

test('only the buyer uploads invoices, and only after the contract', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  await expect(upload(id, [[10, '1']])).rejects.toThrow('上传合同后才能上传发票')
  const underContract = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  await approvalOf(demo, APPROVAL.purchaseOrder, underContract.id).requestModification()
  await expect(upload(underContract.id, [[10, '1']])).rejects.toThrow('修改申请正在审批')

  const pushUserId = supplierTrader.call.user.id
  // The first order now gets its contract and is pushed to the supplier, so what stops the
  // supplier is that the order is not its own, and no longer the order's state.
  await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
  await trader.post(`${ORDER_PATH}/pushOrderToSupplier`, { pushOrderId: id, pushUserId })
  await expect(upload(id, [[10, '1']], supplierTrader)).rejects.toThrow('无权查看')
})

test('a rejected invoice does not count, a corrected one does, against what a return has left owed', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const invoiceStatus = async () => (await trader.get(`${ORDER_PATH}/${order.id}`)).invoiceStatus
  await demoUnevenDelivery(trader, order, [1])
  await upload(order.id, [[3000.3, '1']])
  const [invoice] = storedFor(order.id)
  const approval = approvalOf(demo, APPROVAL.purchaseInvoice, invoice.id)
  // Sends the amount as text. The old status in the body has no effect, because a correction reads
  // only amount, number and files.
  const correct = () => trader.put(PURCHASE_INVOICE_PATH, { ...invoice, invoicePrice: '2900' })

  await approval.submit()
  await expect(correct()).rejects.toThrow('不能修改')
  await approval.reject()
  // With its only invoice rejected, the order counts as having none, although invoices are due.
  expect(await invoiceStatus()).toBe(1)

  await correct()
  await approval.approve()
  // 2900 of 3000.3 is a part.
  expect(await invoiceStatus()).toBe(2)

  // The return takes 100.3 off the 3000.3 owed. That leaves 2900, which the corrected invoice
  // covers in full without being touched.
  await demoReturn(demo, order, REVIEW.approved, [100.3])
  expect(await invoiceStatus()).toBe(3)
})

test('a rejected invoice leaves its number to the corrected scan of a colleague', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  await upload(id, [[10, '1']])
  const approval = approvalOf(demo, APPROVAL.purchaseInvoice, storedFor(id)[0].id)
  // The duplicate is found although a colleague uploads it, since numbers are compared by order
  // and supplier and not by user.
  await expect(upload(id, [[20, '1']], manager)).rejects.toThrow('发票号码1重复')
  await approval.submit()
  await approval.reject()
  await upload(id, [[20, '1']], manager)
  // The number now belongs to the second invoice, so the rejected one cannot come back with it.
  // This is why the check runs again on submission.
  await expect(approval.submit()).rejects.toThrow('发票号码1重复')
})

test("a replaced supplier's invoices cover nothing of what the new one is owed", async () => {
  const from = (supplier: string) => ({ ...demoPayee(trader, 'seller', supplier), itemList })
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, from(PARTNERS.supplier))
  const invoiceStatus = async () => (await trader.get(`${ORDER_PATH}/${order.id}`)).invoiceStatus
  const paidFor = await demoApply(trader, demoCredit(trader, order))
  const hasInvoice = async () =>
    (await trader.get(`${PAYMENT_APPLICATION_PATH}/${paidFor}`)).hasInvoice
  expect(await hasInvoice()).toBe('0')
  await upload(order.id, [[3000.3, '1']])
  expect([await invoiceStatus(), await hasInvoice()]).toEqual([INVOICE_STATUS.all, '1'])

  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  // An order under contract is changed in steps: the modification is requested and approved, the
  // order is edited, and the edit is approved in turn.
  await approval.requestModification()
  await approval.approve()
  const changed = { ...order, ...from(PARTNERS.settledSupplier) }
  await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, changed)
  await approval.approve()
  // With a new contract the order is due for invoices again, so the status is `none` and not
  // `notDue`. The old supplier's 3000.3 is left out of the sum.
  await trader.post(`${ORDER_PATH}/gentLetsign`, order)
  expect(await invoiceStatus()).toBe(INVOICE_STATUS.none)

  // Number 1 can be used again because the earlier invoice with it is from another supplier.
  await upload(order.id, [[1000, '1']])
  expect(await invoiceStatus()).toBe(INVOICE_STATUS.some)
  await upload(order.id, [[2000.3, '2']])
  // The new supplier's 1000 and 2000.3 cover the order, yet the payment application made before
  // the change no longer shows an invoice.
  expect([await invoiceStatus(), await hasInvoice()]).toEqual([INVOICE_STATUS.all, '0'])
})

test.each([
  [{ invoicePrice: '' }, '发票金额必须大于0'],
  [{ invoiceNum: ' ' }, '请输入发票号码'],
  [{ invoiceNum: '2' }, '发票号码2重复'],
  [{ invoiceContent: null }, '请先上传发票'],
  [{ invoiceContent: ',' }, '请先上传发票'],
])('the correction %j is refused like an upload', async (changes, refusal) => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  await upload(id, [[10, '1']])
  // The second invoice is there for the case that changes the first one's number to 2.
  await upload(id, [[10, '2']])
  const body = { ...storedFor(id)[0], ...changes }
  await expect(trader.put(PURCHASE_INVOICE_PATH, body)).rejects.toThrow(refusal)
})
