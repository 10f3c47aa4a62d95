/*
 * Follows invoice applications through the service's own requests, from the prepared form to the
 * correction of issued invoices. Most tests start with `applied`, which makes a new statement,
 * takes an application over it to a given status and returns the operations on it. The tests cover
 * what the form may decide, what each status allows, and how the invoiced sum moves with
 * statements, invoices and changes by hand. Expected sums depend on the order of the steps within
 * a test.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { INVOICING, type SalesInvoice } from '@common/invoicing'
import { SALES_ORDER } from '@common/sales-order'
import { approvalOf } from '../approvals/demo'
import { demoContract } from '../contracts/demo'
import { partners } from '../partners/records'
import { demoReceipt, receivableOf } from '../receivables/demo'
import { demoDelivered, demoSalesOrder } from '../sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { demoCorrect, demoStatement, readStatement } from '../statements/demo'
import { testService } from '../testing'
import {
  demoInvoiceApplication,
  demoClose,
  demoInvoices,
  demoInvoicingForm,
  readInvoiceApplication,
  type DemoInvoicingStatus,
} from './demo'
import { INVOICE_APPLICATION_PATH, INVOICE_PATH, invoices } from './records'

const { demo, trader } = await testService()

/** An application over 234026.98 yuan, and what can be done with it. */
async function applied(status: DemoInvoicingStatus) {
  const statement = await demoStatement(demo)
  const application = await demoInvoiceApplication(demo, status, [statement])
  const { id } = application
  return {
    ...application,
    statement,
    // The fields spread above are those from when the application was made, so later changes show
    // only through this.
    read: () => readInvoiceApplication(trader, application),
    // Sends the whole application, as the page does, with the changes laid over it.
    edit: (changes = {}) => trader.put(INVOICE_APPLICATION_PATH, { ...application, ...changes }),
    upload: (amounts: Record<string, number>) => demoInvoices(trader, application, amounts),
    setInvoiced: (invoiceAlreadyAmount: number | string) =>
      trader.post(`${INVOICE_APPLICATION_PATH}/editResidue`, { id, invoiceAlreadyAmount }),
    /** The first one, unless `invoiceNum` names another. */
    correctInvoice(changes: Partial<SalesInvoice>, invoiceNum?: string) {
      const invoice = invoices.first(trader.call, { applyId: id, invoiceNum })!
      const { id: invoiceId, totalAmount } = invoice
      // The present amount is sent along unless `changes` has another, so that a change of the
      // number alone leaves the amount as it is.
      return trader.put(INVOICE_PATH, { id: invoiceId, totalAmount, ...changes })
    },
  }
}

test('statements of one customer become one application, under its prepared number', async () => {
  const settled = [await demoStatement(demo), await demoStatement(demo)]
  // The first statement is named twice but must count once: the total below is 2 × 234026.98, and
  // there are six lines, three for each statement.
  const form = await demoInvoicingForm(trader, [...settled, settled[0]])
  form.itemList![1].taxRate = '9'
  // None of these may be taken from the body: status and sums are set by the service, and the name
  // and account number come from the holder of the chosen account.
  const forged = { status: 5, invoiceTotalPrice: 1, invoiceAlreadyAmount: 1, buyerName: '别家' }
  await trader.post(INVOICE_APPLICATION_PATH, { ...form, ...forged, buyerBankNum: '1' })

  const saved = await readInvoiceApplication(trader, form)
  expect(saved).toMatchObject({
    status: INVOICING.draft,
    invoiceTotalPrice: 468053.96,
    invoiceResidue: 468053.96,
    buyerName: form.buyerName,
    buyerBankNum: form.buyerBankNum,
  })
  expect(saved.itemList!.map((line) => line.taxRate)).toEqual([13, 9, 13, 13, 13, 13])
  // The last statement is checked, to show that not only the first one is marked.
  expect((await readStatement(trader, settled[1])).invoiceStatus).toBe(2)
})

test('a statement is applied for once, however many forms are open or sent again', async () => {
  const statement = await demoStatement(demo)
  const prepare = () => demoInvoicingForm(trader, [statement])
  // Two drafts with numbers of their own over one statement. Preparing holds nothing back, so both
  // succeed.
  const [first, second] = [await prepare(), await prepare()]
  await trader.post(INVOICE_APPLICATION_PATH, first)
  // This is refused because its draft is spent, and the second form because its statement is
  // taken.
  await expect(trader.post(INVOICE_APPLICATION_PATH, first)).rejects.toThrow('已提交')
  await expect(trader.post(INVOICE_APPLICATION_PATH, second)).rejects.toThrow('已申请开票')
  // Here the refusal comes while preparing, and it must name the statement at fault among the two.
  const together = demoInvoicingForm(trader, [await demoStatement(demo), statement])
  await expect(together).rejects.toThrow(`结算单${statement.id}已申请开票`)
})

test('two customers cannot share an application', async () => {
  // The usual demo statements share a customer, so the other one needs a contract, a delivered
  // purchase and a sales order of its own.
  const contractId = demoContract(trader, CONTRACT_WITH_FIRM).id
  const purchases = [await demoDelivered(demo, { contractId })]
  const orders = [await demoSalesOrder(demo, SALES_ORDER.approved, { purchases })]
  const settled = [await demoStatement(demo), await demoStatement(demo, { orders })]
  await expect(demoInvoicingForm(trader, settled)).rejects.toThrow('同一客户')
})

test('a refused form can be put right and saved', async () => {
  const statement = await demoStatement(demo)
  const form = await demoInvoicingForm(trader, [statement])
  // In turn: an id that is no draft's, an account that belongs to the other party, a type that
  // does not exist, and a rate above 100.
  for (const [change, reason] of [
    [{ id: statement.id }, '已失效'],
    [{ buyerBankId: form.tenantBankId }, '请重新选择'],
    [{ invoiceType: 77 }, '请选择发票类型'],
    [{ itemList: [{ ...form.itemList![0], taxRate: 101 }] }, '税率'],
  ] as const) {
    await expect(trader.post(INVOICE_APPLICATION_PATH, { ...form, ...change })).rejects.toThrow(
      reason,
    )
  }
  // The same draft still works after four refusals, so a refused save must not use it up. Type and
  // account may both stay blank until later.
  await trader.post(INVOICE_APPLICATION_PATH, { ...form, invoiceType: null, buyerBankId: null })
  expect(await readInvoiceApplication(trader, form)).toMatchObject({
    buyerBankNum: '',
    invoiceType: null,
  })
})

test.each([
  [INVOICING.draft, 'edit statement line amount'],
  [INVOICING.rejected, 'edit statement line amount'],
  [INVOICING.reopened, 'edit statement line amount'],
  [INVOICING.inApproval, ''],
  [INVOICING.inModificationApproval, ''],
  [INVOICING.approved, 'upload close amount'],
  [INVOICING.underWay, 'upload close amount'],
  [INVOICING.closed, ''],
])('state %i allows "%s", and always a receipt', async (status, allowed) => {
  const it = await applied(status)
  // All are tried in this order on one application, so one that succeeds can change the status for
  // the next. Closing comes last, because it would shut out the others.
  const attempts = {
    edit: () => it.edit({ remark: '加急' }),
    statement: () => demoCorrect(trader, it.statement, { statementFreight: 90 }),
    // Deletes one line of three, so that the statement still has something to invoice.
    line: () => trader.del(`/steel/steel/goodsitem/${it.statement.itemList[2].id}`),
    upload: () => it.upload({ 1001: 5 }),
    amount: () => it.setInvoiced(7),
    close: () => demoClose(trader, it),
  }
  // Holds the name of each attempt that went through and an empty text for each that was refused,
  // whatever the reason.
  const taken = []
  for (const [name, attempt] of Object.entries(attempts)) {
    taken.push(
      await attempt().then(
        () => name,
        () => '',
      ),
    )
  }
  // Splitting an empty text gives one empty entry, which has to be filtered out for the states
  // that allow nothing.
  expect(taken.filter(Boolean).sort()).toEqual(allowed.split(' ').filter(Boolean).sort())
  // Money can come in at any stage of invoicing, so this must succeed in all eight states.
  await demoReceipt(trader, await receivableOf(trader, it.statement), 100)
})

type Applied = Awaited<ReturnType<typeof applied>>
const approvalFor = ({ id }: Applied) => approvalOf(demo, APPROVAL.invoiceApplication, id)
/**
 * A request alone changes nothing for the statement. It can be corrected only once the request is
 * approved.
 */
async function reopen(it: Applied) {
  await approvalFor(it).requestModification()
  await approvalFor(it).approve()
}

// Each row has a status, the advice that the refusal must contain, and the steps that follow this
// advice. The test takes the advice at its word: after these steps the same correction must
// succeed.
test.each<[DemoInvoicingStatus, string, (it: Applied) => Promise<unknown>]>([
  [INVOICING.inApproval, '由经办人撤回审批', (it) => approvalFor(it).withdraw()],
  [INVOICING.approved, '提交修改审核', reopen],
  [
    INVOICING.underWay,
    '将“已开票金额”修改为0，再提交修改审核',
    async (it) => {
      // A modification cannot be requested while anything is invoiced, so the sum has to go down
      // to 0 first.
      await it.setInvoiced(0)
      await reopen(it)
    },
  ],
  [INVOICING.inModificationApproval, '等待修改审批通过', (it) => approvalFor(it).approve()],
])('at %i its statement tells the way to a correction: %s', async (status, way, follow) => {
  const it = await applied(status)
  // A function, because each check needs an attempt of its own.
  const correct = () => demoCorrect(trader, it.statement, { statementFreight: 90 })
  await expect(correct()).rejects.toThrow(`打开发票申请${it.id}，`)
  await expect(correct()).rejects.toThrow(way)
  await follow(it)
  await correct()
})

test('an account that is chosen anew brings its holder’s present name and tax number', async () => {
  const { buyerId, buyerName, read, edit } = await applied(INVOICING.draft)
  const [entName, qualificationNum] = ['中江临港建设有限公司', '91310115MA1KS0002X']
  // Changes the partner behind the application's back, so that the saved copy and the partner now
  // differ.
  partners.update(trader.call, { id: buyerId! }, { entName, qualificationNum })
  // This edit posts the old name and tax number unchanged, which keeps the saved copy. The next
  // one posts the new ones, as a form does after the account is chosen again.
  await edit({ remark: '加急' })
  expect((await read()).buyerName).toBe(buyerName)
  await edit({ buyerName: entName, buyerCode: qualificationNum })
  expect(await read()).toMatchObject({ buyerName: entName, buyerCode: qualificationNum })
})

test('an application follows its statement, but never below what is invoiced', async () => {
  const it = await applied(INVOICING.draft)
  // Leaves 931.25 of the 234026.98 open. At 3801 a ton, lowering the first line to 10 tons takes
  // off just that much, so the residue becomes 0.
  await it.setInvoiced(233095.73)
  await demoCorrect(trader, it.statement, { statementWeight: 10 })
  expect(await it.read()).toMatchObject({
    totalWeight: 60.078,
    invoiceResidue: 0,
    itemList: [{ statementTotalPrice: 38010 }, {}, {}],
  })
  // One kilogram less would take the total some 3.80 below what is invoiced.
  await expect(demoCorrect(trader, it.statement, { statementWeight: 9.999 })).rejects.toThrow(
    '不能大于含税额',
  )
  await approvalOf(demo, APPROVAL.invoiceApplication, it.id).approve()
  // With a sum already invoiced, approval leads straight to the status for invoicing under way.
  expect((await it.read()).status).toBe(INVOICING.underWay)
})

test('an application whose lines are all deleted cannot be submitted', async () => {
  const { id, statement } = await applied(INVOICING.draft)
  // The statement itself remains, and the application with it, but its total falls to 0.
  for (const line of statement.itemList) await trader.del(`/steel/steel/goodsitem/${line.id}`)
  const { submit } = approvalOf(demo, APPROVAL.invoiceApplication, id)
  await expect(submit()).rejects.toThrow('开票金额为0')
})

test('invoices add to a figure that was typed, and their corrections follow', async () => {
  const it = await applied(INVOICING.approved)
  const invoiced = async () => (await it.read()).invoiceAlreadyAmount
  // 1000.1 is invoiced, and typing 400 makes a correction of -600.1. The next invoice adds its 0.2
  // to the 400.
  await it.upload({ 1001: 1000.1 })
  await it.setInvoiced('400')
  await it.upload({ 1002: 0.2 })
  expect(await invoiced()).toBe(400.2)

  // A lower invoice first uses up the 600.1 that were taken off by hand.
  await it.correctInvoice({ totalAmount: 900.1, invoiceNum: '' })
  // The invoices fell by 100 to 900.3, and the correction shrank from -600.1 to -500.1. The blank
  // number that was sent leaves the old one in place, as the list at the end shows.
  expect(await invoiced()).toBe(400.2)
  await it.correctInvoice({ totalAmount: 300 })
  // The invoice fell by 600.1, of which the correction could absorb 500.1. The other 100 comes off
  // the sum.
  expect(await invoiced()).toBe(300.2)
  // Raised again, it adds no more than it took off.
  await it.correctInvoice({ totalAmount: 1000.1 })
  // The invoices are back at 1000.3 and the correction at -600.1.
  expect(await invoiced()).toBe(400.2)
  await it.correctInvoice({ totalAmount: 300 })
  await expect(it.correctInvoice({ totalAmount: -1 })).rejects.toThrow('不能小于0')
  // The number belongs to the other invoice of this application.
  await expect(it.correctInvoice({ invoiceNum: '1002' })).rejects.toThrow('重复')
  const found = await trader.get(`${INVOICE_PATH}/list`, { applyId: it.id, isAsc: 'asc' })
  expect(found).toMatchObject([{ invoiceNum: '1001', totalAmount: 300 }, { invoiceNum: '1002' }])
})

test('a sum that was lowered for cancelled invoices follows the corrections of all others', async () => {
  const it = await applied(INVOICING.approved)
  const invoiced = async () => (await it.read()).invoiceAlreadyAmount
  // Together 80,000. The two changes by hand then take off 20,000 and 10,000, which are the
  // amounts of 5001 and 5003.
  await it.upload({ 5001: 20_000, 5002: 50_000, 5003: 10_000 })
  await it.setInvoiced(60_000)
  await it.setInvoiced(50_000)
  await it.upload({ 5004: 5000 })
  await it.correctInvoice({ totalAmount: 30_000 }, '5002')
  await it.correctInvoice({ totalAmount: 4000 }, '5004')
  // 50,000 and the later 5000, less 20,000 and 1000. Both corrections count in full, because what
  // was taken off by hand is matched to 5001 and 5003, not to these two.
  expect(await invoiced()).toBe(34_000)
  await it.correctInvoice({ totalAmount: 0 }, '5001')
  await it.correctInvoice({ totalAmount: 0 }, '5003')
  // These two had already been taken off by hand, so correcting them to 0 only uses up the 30,000.
  expect(await invoiced()).toBe(34_000)

  // Lowered by an amount that is no invoice's, it may stand for any that was there, but for no later one.
  await it.setInvoiced(33_999)
  await it.upload({ 5005: 100 })
  await it.correctInvoice({ totalAmount: 99 }, '5005')
  // 33,999 and 100, less 1: invoice 5005 came after the change by hand, so its correction counts
  // in full.
  expect(await invoiced()).toBe(34_098)
  await it.correctInvoice({ totalAmount: 29_999 }, '5002')
  // Invoice 5002 was there before, so the 1 taken off by hand absorbs this correction.
  expect(await invoiced()).toBe(34_098)
})

test('a cancelled invoice is corrected to 0: its number is free, and the customer can still deduct', async () => {
  const it = await applied(INVOICING.approved)
  const { requestModification, adopt } = approvalOf(demo, APPROVAL.invoiceApplication, it.id)
  await it.upload({ 4001: 1000 })
  // The upload has moved the application on from approved, and a modification can be requested
  // only from there.
  await expect(requestModification()).rejects.toThrow('状态已变动')
  // The sum is often lowered first, which must not count twice.
  await it.setInvoiced(0)
  await it.correctInvoice({ totalAmount: 0 })
  // The sum stays at 0 instead of falling to -1000. With nothing invoiced, the application is
  // approved again and the image is gone.
  expect(await it.read()).toMatchObject({
    status: INVOICING.approved,
    invoiceAlreadyAmount: 0,
    imgs: [],
  })

  // The statement is locked until the request has been adopted twice. After its correction the
  // application needs approval anew before an invoice can be uploaded.
  await requestModification()
  await adopt()
  await adopt()
  await demoCorrect(trader, it.statement, { statementFreight: 80 })
  await approvalOf(demo, APPROVAL.invoiceApplication, it.id).approve()
  await it.upload({ 4001: 800 })
  expect(await it.read()).toMatchObject({ status: INVOICING.underWay, invoiceAlreadyAmount: 800 })
  // This picks the first invoice, the cancelled one. An amount would bring it back to life beside
  // the new holder of its number.
  await expect(it.correctInvoice({ totalAmount: 5 })).rejects.toThrow('发票号码4001重复')
})

test('a batch is stored whole or not at all, and a number only once in the firm', async () => {
  // The number is taken by another application, so the refusal below shows that numbers are unique
  // across the firm, not just within one application.
  await (await applied(INVOICING.approved)).upload({ 2002: 5 })
  const it = await applied(INVOICING.approved)
  // The good invoice comes first in both batches, so it would be left behind if a batch were
  // stored one by one.
  await expect(it.upload({ 2001: 5, 2002: 5 })).rejects.toThrow('发票号码2002重复')
  // 0.004 is above 0 but comes to 0.00 as money.
  await expect(it.upload({ 2001: 5, 2003: 0.004 })).rejects.toThrow('必须大于0')
  const withoutFile = { applyId: it.id, list: [{ totalAmount: 5, invoiceNumber: '2001' }] }
  await expect(trader.post(INVOICE_PATH, withoutFile)).rejects.toThrow('请先上传发票')
  // Still approved and without images, so none of the three attempts left a trace.
  expect(await it.read()).toMatchObject({ status: INVOICING.approved, imgs: [] })
})

test("once closed, an invoice's number can be put right, but not its amount", async () => {
  const it = await applied(INVOICING.closed)
  // The helper sends the unchanged amount along, which must not count as a change of it.
  await it.correctInvoice({ invoiceNum: '3001' })
  await expect(it.correctInvoice({ totalAmount: 5 })).rejects.toThrow('不能修改金额')
  await expect(demoCorrect(trader, it.statement, { statementFreight: 90 })).rejects.toThrow(
    '已开票完成，不能再修改',
  )
})
