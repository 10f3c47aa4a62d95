/*
 * Drives a service through random steps and, after one is carried out or refused, recounts the
 * books from the lines up. stepsFrom builds the steps around a seeded generator, the test draws
 * them, and checkSales and checkSettlement compare stored states and sums with the records beneath
 * them. takenOff is a small model, kept beside the service, of invoices that no longer count: the
 * steps that type an invoiced sum update it and checkSettlement reads it, so these have to change
 * together.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { sum, sumOf } from '@common/decimal'
import {
  INVOICING,
  INVOICING_EDITABLE,
  INVOICING_IN_APPROVAL,
  INVOICING_OPEN,
} from '@common/invoicing'
import { PURCHASE_ORDER, type PurchaseOrder } from '@common/purchase-order'
import { RECEIVABLE, RECEIVABLE_OPEN } from '@common/receivable'
import { BILL, BILL_EDITABLE, BILL_IN_APPROVAL, BILL_SENDABLE } from '@common/sales-bill'
import { isBilled, salesFigures, salesTotals } from '@common/sales-line'
import {
  BILLED,
  SALES_ORDER,
  SALES_ORDER_EDITABLE,
  SALES_ORDER_IN_APPROVAL,
} from '@common/sales-order'
import { awaitsApplication, correctionCheck } from '@common/statement'
import { seededRandom } from '../../../tests/support/random'
import { approvalOf } from '../approvals/demo'
import { answerBill, demoBillForm } from '../bills/demo'
import { BILL_PATH, billLines, bills } from '../bills/records'
import { demoContract } from '../contracts/demo'
import type { FirmKind } from '../core/kind'
import { Refusal } from '../core/reply'
import { credits } from '../credits/records'
import {
  demoClose,
  demoInvoices,
  demoInvoicingForm,
  readInvoiceApplication,
} from '../invoicing/demo'
import {
  INVOICE_APPLICATION_PATH,
  invoiceApplications,
  INVOICE_PATH,
  invoices,
} from '../invoicing/records'
import { partnerById } from '../partners/views'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { demoRefundTerms } from '../refunds/demo'
import { SALES_REFUND_PATH } from '../refunds/records'
import { demoDelivered, demoSaleForm, type Prices } from '../sales-orders/demo'
import { SALES_ORDER_PATH, salesOrderLines, salesOrders } from '../sales-orders/records'
import { CONTRACT_WITH_FIRM } from '../sales-orders/seed'
import { demoAnalyse, demoCorrect, readStatement } from '../statements/demo'
import { statementLines, statements } from '../statements/records'
import { testService } from '../testing'
import { tripOf } from '../waybills/demo'
import { waybills } from '../waybills/records'
import { demoReceipt } from './demo'
import { RECEIPT_PATH, receipts, receivables } from './records'

// Random steps from the sale of delivered goods to their receipts, whether or not they are allowed.

const { demo, trader, manager } = await testService()
const { call } = trader
/**
 * An id drawn before the first step parts seeded records from those of the run. This relies on ids
 * rising across all kinds of record.
 */
const lastSeeded = call.store.nextId()

/** The records that the run has made. */
const made = <Fields extends object>(kind: FirmKind<Fields>) =>
  kind.all(call, { firm: call.firmId }).filter(({ id }) => id > lastSeeded)

const soldLines = () => made(salesOrders).flatMap((order) => salesOrderLines.of(call, order))
const settledLines = () => made(statements).flatMap((it) => statementLines.of(call, it))

const isUnique = (values: unknown[]) => new Set(values).size === values.length

function checkSales() {
  const sold = soldLines()
  expect(isUnique(sold.map((line) => line.waybillLineId)), 'sold once').toBe(true)
  const unloaded = made(waybills).flatMap(({ purchaseOrderId, itemList }) =>
    itemList.filter((line) => line.dischargeWeight).map((line) => ({ ...line, purchaseOrderId })),
  )
  // A sold line keeps the weight that was unloaded. If its waybill line is gone or has no weight,
  // undefined is compared and the check fails.
  for (const { waybillLineId, actualWeight } of sold) {
    expect(unloaded.find(({ id }) => id === waybillLineId)?.dischargeWeight).toBe(actualWeight)
  }
  for (const { id, status, isSaleClosed } of made(purchaseOrders)) {
    const countIn = (lines: { purchaseOrderId: number }[]) =>
      lines.filter((line) => line.purchaseOrderId === id).length
    // Of 4 unloaded lines, none sold means awaitsSale, 3 sold partlySold, and 4 sold. An order
    // whose sale was closed stands as sold whatever its lines say.
    const { awaitsSale, partlySold } = PURCHASE_ORDER
    const whenSold = countIn(sold) < countIn(unloaded) ? partlySold : PURCHASE_ORDER.sold
    const byItself = countIn(sold) ? whenSold : awaitsSale
    expect(status).toBe(isSaleClosed ? PURCHASE_ORDER.sold : byItself)
  }

  const open = made(bills).filter((bill) => bill.status !== BILL.confirmed)
  // Lines of confirmed bills are left out here because their statements hold them; counting both
  // would show each twice. Comparing whole sorted lists finds a line billed twice as well as one
  // marked as billed that nothing holds.
  const held = [...open.flatMap((bill) => billLines.of(call, bill)), ...settledLines()]
  const billedIds = sold.filter(isBilled).map((line) => line.id)
  expect(held.map((line) => line.salesLineId).sort(), 'billed once').toEqual(billedIds.sort())

  for (const it of made(salesOrders)) {
    expect(it).toMatchObject(salesTotals(salesOrderLines.of(call, it)))
  }
  for (const it of made(bills)) expect(it).toMatchObject(salesTotals(billLines.of(call, it)))
  for (const line of held) expect(line).toMatchObject(salesFigures(line))
  for (const [kind, lines] of [
    [salesOrders, salesOrderLines],
    [bills, billLines],
    [statements, statementLines],
  ] as const) {
    for (const it of made(kind as FirmKind<{ isEmpty?: boolean }>))
      expect(it.isEmpty).toBe(!lines.of(call, it).length)
  }
}

/**
 * By their applications, the invoices that were taken off the invoiced sum as cancelled, with what
 * they held then. An application on which another sum was typed has none.
 */
const takenOff = new Map<number, Map<number, number> | undefined>()

/** What counts of each invoice. */
const countedOf = (applyId: number, off: Map<number, number>) =>
  invoices
    .all(call, { applyId })
    .map(({ id, totalAmount }) => Math.max(0, sum([totalAmount, -(off.get(id) ?? 0)])))

function checkSettlement() {
  const confirmed = made(bills).filter((bill) => bill.status === BILL.confirmed)
  const settled = made(statements)
  expect(settled.map((it) => it.billId).sort()).toEqual(confirmed.map((it) => it.id).sort())
  // Compared unsorted, since the loop below pairs each receivable with its statement by position.
  expect(made(receivables).map((it) => it.statementId)).toEqual(settled.map((it) => it.id))

  for (const [at, receivable] of made(receivables).entries()) {
    const { totalPrice, totalWeight } = salesTotals(statementLines.of(call, settled[at]))
    const receivedPrice = sumOf(
      receipts.all(call, { receivableId: receivable.id }),
      (it) => it.receivePrice,
    )
    const balancePrice = sum([totalPrice, -receivedPrice])
    const whileOpen = receivedPrice ? RECEIVABLE.partlyPaid : RECEIVABLE.unpaid
    // Of a total of 1000, 400 received leaves 600 and the state partlyPaid; 1000 or more leaves
    // nothing open, so paid. A statement without lines has a total of 0 and is paid too.
    const shared = {
      totalPrice,
      receivedPrice,
      status: balancePrice > 0 ? whileOpen : RECEIVABLE.paid,
    }
    expect(receivedPrice).toBeGreaterThanOrEqual(0)
    expect(receivable).toMatchObject({ ...shared, balancePrice })
    expect(settled[at]).toMatchObject({ ...shared, totalWeight })
    // Having no application is all that makes a statement await one, whatever its total or
    // receipts.
    expect(awaitsApplication(settled[at])).toBe(!settled[at].applyId)
  }

  // An invoice corrected to 0 gives its number free, so only those above 0 must differ.
  const invoicesInForce = made(invoices).filter((it) => it.totalAmount > 0)
  expect(isUnique(invoicesInForce.map((it) => it.invoiceNum)), 'invoiced once').toBe(true)
  for (const { id, status, correction, takenTwice = 0, ...figures } of made(invoiceApplications)) {
    const total = sumOf(statements.all(call, { applyId: id }), (it) => it.totalPrice)
    const issued = invoices.all(call, { applyId: id }).map((it) => it.totalAmount)
    // Invoices of 600 and 300 with a correction of -300 must show 600 as invoiced and, of a total
    // of 1000, 400 as residue.
    const invoiced = sum([...issued, correction, takenTwice])
    expect(figures).toMatchObject({
      invoiceTotalPrice: total,
      invoiceAlreadyAmount: invoiced,
      invoiceResidue: sum([total, -invoiced]),
    })
    expect(invoiced >= 0 && invoiced <= total, `${invoiced} of ${total}`).toBe(true)
    if (INVOICING_OPEN.includes(status)) expect(status === INVOICING.underWay).toBe(invoiced > 0)
    for (const it of statements.all(call, { applyId: id })) expect(it.applyStatus).toBe(status)

    // Undefined both for an application never touched and for one with another typed sum; neither
    // is checked by invoice. Otherwise an invoice taken off at 500 counts 200 once corrected to
    // 700, and 0 when corrected to 300.
    const off = takenOff.get(id)
    if (off) expect(figures.invoiceAlreadyAmount).toBe(sum(countedOf(id, off)))
  }
}

/** A step that finds no record to take it on. */
const NOTHING_THERE = Symbol()

/**
 * All choices of a run come from this one generator, the drawing of steps included. An added or
 * moved draw therefore changes everything that follows under the same seed.
 */
function stepsFrom(seed: number) {
  const random = seededRandom(seed)
  // Rounds down to the given digits, so the limit itself is not reached: a draw of 0.456 makes
  // below(20, 1) 9.1. Without digits it gives an index.
  const below = (limit: number, digits = 0) =>
    Math.floor(random() * limit * 10 ** digits) / 10 ** digits

  /** Mostly one on which the step is expected to work. */
  function anyOf<Row>(rows: Row[], fits: (row: Row) => unknown = () => true): Row {
    const isFit = (row: Row) => !(row as { isEmpty?: boolean }).isEmpty && fits(row)
    // In 15 of 100 cases the conditions are dropped and emptied records come in too, which is how
    // steps get to be refused.
    const among = random() < 0.85 ? rows.filter(isFit) : rows
    if (!among.length) throw NOTHING_THERE
    return among[below(among.length)]
  }
  // The two choices are independent, so the same record may come twice and the service has to cope
  // with the duplicate.
  const oneOrTwo = <Row>(choose: () => Row) => (random() < 0.7 ? [choose()] : [choose(), choose()])
  const at = (states: number[]) => (row: { status: number }) => states.includes(row.status)
  const typed = () => ({ statementTrimprice: below(80, 3) - 40, statementWeight: below(20, 3) })
  function removeLine({ id }: { id: number }, by = trader) {
    // A run that deletes as often as it makes anything soon has nothing left to take further.
    if (random() < 0.7) throw NOTHING_THERE
    return by.del(`/steel/steel/goodsitem/${id}`)
  }

  /** Forms stay here once they are filled in: to be saved late, out of date, or a second time. */
  const forms: { path: string; body: object; isSent?: boolean }[] = []
  function send(form: (typeof forms)[number]) {
    // Marked before the post, so a refused form counts as sent as well. saveOldForm then picks it
    // less often than a form never tried.
    form.isSent = true
    return trader.post(form.path, form.body)
  }
  function submit(path: string, body: object) {
    forms.push({ path, body })
    // In 3 of 10 cases the form is only kept for saveOldForm. The step returns false without an
    // error and still counts as taken.
    return random() < 0.7 && send(forms.at(-1)!)
  }

  function approval(kind: FirmKind<{ status: number }>, type: number, unapproved: number[]) {
    const step = anyOf(['submit', 'adopt', 'reject', 'withdraw', 'requestModification'] as const)
    // Two in five draws try any approval step on any record, fitting or not. The others approve a
    // record still short of approval, so that enough of them move on to the later steps.
    if (random() < 0.4) return approvalOf(demo, type, anyOf(made(kind)).id)[step]()
    return approvalOf(demo, type, anyOf(made(kind), at(unapproved)).id).approve()
  }

  return {
    random,
    steps: {
      async sell() {
        const ids = oneOrTwo(
          () => anyOf(made(purchaseOrders), (it) => it.status !== PURCHASE_ORDER.sold).id,
        )
        const prices: Prices = [1, 2, 3].map(() => [3700 + below(300, 2), below(20, 1) - 10, 85])
        const form = await demoSaleForm(trader, ids, prices.slice(below(2)))
        return submit(`${SALES_ORDER_PATH}/multiplePurchaseOrder2Sale`, form)
      },
      setSaleState() {
        const { id } = anyOf(made(purchaseOrders))
        // Drawn without regard to what has been sold. checkSales then expects sold while
        // isSaleClosed is set, and otherwise the state that the lines give.
        const status = anyOf([PURCHASE_ORDER.sold, PURCHASE_ORDER.awaitsSale])
        return trader.post(`${ORDER_PATH}/edit`, { id, status })
      },
      saveOldForm: () => send(anyOf(forms, ({ isSent }) => !isSent || random() < 0.3)),
      async reweigh() {
        const { id, itemList } = anyOf(made(waybills))
        const [first, ...others] = itemList
        // Only the first line changes, to between 1 and 13, so it never becomes unweighed. If it
        // has been sold, checkSales still wants both weights equal afterwards.
        await tripOf(trader, id).edit({
          itemList: [{ ...first, dischargeWeight: 1 + below(12, 3) }, ...others],
        })
      },
      approveOrder: () =>
        approval(salesOrders, APPROVAL.salesOrder, [
          ...SALES_ORDER_EDITABLE,
          ...SALES_ORDER_IN_APPROVAL,
        ]),
      async editOrder() {
        const order = anyOf(made(salesOrders), at(SALES_ORDER_EDITABLE))
        const line = { ...anyOf(salesOrderLines.of(call, order)), statementTotalPrice: null }
        const itemList = [{ ...line, ...typed() }]
        await trader.post(`${SALES_ORDER_PATH}/salesorderEdit`, { ...order, itemList })
      },
      unsell: () => removeLine(anyOf(soldLines())),
      async bill() {
        const isDue = (it: { status: number; statementStatus: number }) =>
          it.status === SALES_ORDER.approved && it.statementStatus !== BILLED.all
        const ids = oneOrTwo(() => anyOf(made(salesOrders), isDue).id)
        const terms = [{ statementInterest: below(20, 3) }, random() < 0.5 ? typed() : null]
        return submit(`${BILL_PATH}/salesOrderStatement`, await demoBillForm(trader, ids, terms))
      },
      approveBill: () =>
        approval(bills, APPROVAL.salesBill, [...BILL_EDITABLE, ...BILL_IN_APPROVAL]),
      editBill() {
        const bill = anyOf(made(bills), at(BILL_EDITABLE))
        const itemList = billLines.of(call, bill).map((line) => ({ ...line, ...typed() }))
        return trader.post(`${BILL_PATH}/salesbillListUpdate`, { ...bill, itemList })
      },
      unbill() {
        const bill = anyOf(made(bills), at(BILL_EDITABLE))
        return removeLine(anyOf(billLines.of(call, bill)), manager)
      },
      send: () =>
        trader.post(`${BILL_PATH}/pushSalesbill/${anyOf(made(bills), at(BILL_SENDABLE)).id}`),
      answer() {
        // Confirming is four times as likely, because only confirmed bills become statements and
        // feed the later steps.
        const answer = random() < 0.8 ? 'confirmSalesbill' : 'backSalesbill'
        const { id } = anyOf(made(bills), at([BILL.sent]))
        if (random() < 0.3) return manager.post(`${BILL_PATH}/${answer}/${id}`)
        return answerBill(demo, trader, id, answer)
      },
      correct: async () =>
        demoCorrect(trader, await readStatement(trader, anyOf(made(statements))), typed()),
      unsettle() {
        const statement = anyOf(made(statements), (it) => correctionCheck(it)[0])
        return removeLine(anyOf(statementLines.of(call, statement)))
      },
      async analyse() {
        const statement = anyOf(made(statements))
        // Read before the analysis for comparison. A statement that shows no purchase total yet
        // has nothing to compare, so its first analysis is only carried out.
        const shown = await readStatement(trader, statement)
        await demoAnalyse(trader, statement)
        // What it showed already was up to date.
        if (shown.totalPurchasePrice) {
          expect(await readStatement(trader, statement)).toEqual(shown)
        }
      },
      async reprice() {
        const { id } = anyOf(made(purchaseOrders))
        // The order is read after reopening, so that the form saved below carries its new state.
        // The calls are separate, and checkSales knows no reopened state: a refusal at a later
        // call would leave the order reopened and fail the check.
        await trader.post(`${ORDER_PATH}/edit`, { id, status: PURCHASE_ORDER.reopened })
        const order = await trader.get<PurchaseOrder>(`${ORDER_PATH}/${id}`)
        const itemList = order.itemList.map((line) => ({ ...line, freight: below(100, 2) }))
        await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, itemList })
        await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
        await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
      },
      async apply() {
        const settled = oneOrTwo(() => anyOf(made(statements), awaitsApplication))
        return submit(INVOICE_APPLICATION_PATH, await demoInvoicingForm(trader, settled))
      },
      approveApplication: () =>
        approval(invoiceApplications, APPROVAL.invoiceApplication, [
          ...INVOICING_EDITABLE,
          ...INVOICING_IN_APPROVAL,
        ]),
      async editApplication() {
        const { id } = anyOf(made(invoiceApplications), at(INVOICING_EDITABLE))
        const form = await readInvoiceApplication(trader, { id })
        const itemList = form.itemList?.map((line) => ({ ...line, taxRate: below(120) }))
        // The form brings a state and a total of its own. checkSettlement still wants the total to
        // be the sum of the statements.
        return trader.put(INVOICE_APPLICATION_PATH, {
          ...form,
          itemList,
          status: 5,
          invoiceTotalPrice: 1,
        })
      },
      invoice() {
        const application = anyOf(made(invoiceApplications), at(INVOICING_OPEN))
        // Reaches past what is left: a residue of 1000 gives amounts up to 1300, though no more
        // than the total may end up invoiced. With only 30 keys to draw from, the same one soon
        // comes again.
        const amount = below(application.invoiceResidue * 1.3, 2)
        return demoInvoices(trader, application, { [below(30)]: amount })
      },
      correctInvoice() {
        const { id, totalAmount } = anyOf(made(invoices), ({ applyId }) =>
          at(INVOICING_OPEN)(invoiceApplications.get(call, applyId)),
        )
        const corrected = random() < 0.3 ? 0 : below(totalAmount * 2, 2)
        return trader.put(INVOICE_PATH, { id, totalAmount: corrected })
      },
      async correctInvoiced() {
        // From then on nobody can tell which invoices count.
        if (random() < 0.7) throw NOTHING_THERE
        const { id, invoiceTotalPrice } = anyOf(made(invoiceApplications))
        const invoiceAlreadyAmount = below(invoiceTotalPrice * 1.3, 2)
        await trader.post(`${INVOICE_APPLICATION_PATH}/editResidue`, { id, invoiceAlreadyAmount })
        takenOff.set(id, undefined)
      },
      async takeInvoiceOff() {
        const { applyId, ...cancelled } = anyOf(made(invoices), ({ applyId }) =>
          at(INVOICING_OPEN)(invoiceApplications.get(call, applyId)),
        )
        // An application not in the map starts with an empty one. One that is there with undefined
        // has had another sum typed and must keep that mark, so has and get are told apart.
        const off = takenOff.has(applyId) ? takenOff.get(applyId) : new Map<number, number>()
        if (!cancelled.totalAmount || off?.has(cancelled.id)) throw NOTHING_THERE
        const { invoiceAlreadyAmount: before } = invoiceApplications.get(call, applyId)
        const invoiceAlreadyAmount = sum([before, -cancelled.totalAmount])
        // Posted before the map changes, so a refusal leaves the model as it was. With 900
        // invoiced, taking off an invoice of 300 types 600.
        await trader.post(`${INVOICE_APPLICATION_PATH}/editResidue`, {
          id: applyId,
          invoiceAlreadyAmount,
        })
        // Typing a sum again settles what earlier cancelled invoices hold by now. One taken off at
        // 500 and since corrected to 300 stands at 300 from here on, so raising it to 500 later
        // counts 200.
        for (const { id, totalAmount } of invoices.all(call, { applyId })) {
          const then = off?.get(id)
          if (then) off!.set(id, Math.min(then, totalAmount))
        }
        takenOff.set(applyId, off?.set(cancelled.id, cancelled.totalAmount))
      },
      close: () => demoClose(trader, anyOf(made(invoiceApplications))),
      receive() {
        const receivable = anyOf(made(receivables), at(RECEIVABLE_OPEN))
        // Measured by the total and not by the balance, so receipts often overpay. That gives
        // refund the negative balances it looks for.
        return demoReceipt(trader, receivable, below(receivable.totalPrice * 1.2, 2))
      },
      refund() {
        const { id, customerId, balancePrice } = anyOf(
          made(receivables),
          (it) => it.balancePrice < 0,
        )
        // A balance of -200 gives refunds up to 260, some of them more than was overpaid. The
        // absolute value keeps the amount from being negative when anyOf yields a receivable that
        // is still open.
        return trader.post(SALES_REFUND_PATH, {
          ...demoRefundTerms(below(Math.abs(balancePrice) * 1.3, 2)),
          receivableId: id,
          customerBankId: partnerById(call, customerId).bankList[0].id,
        })
      },
      // Refunds stand among the receipts, so this deletes either.
      unreceive: () => trader.del(`${RECEIPT_PATH}/dell/${anyOf(made(receipts)).id}`),
    },
  }
}

/** A run goes on beyond this until each kind of step has been taken, up to four times as far. */
const STEPS = 700

test.each([7, 29])(
  'nothing is sold, billed or invoiced twice, and all sums agree (seed %i)',
  async (seed) => {
    takenOff.clear()
    const trucks = [1, 2, 3, 4].map((at) => [10.245 + at, 4.563 - at / 100])
    const contractId = demoContract(trader, CONTRACT_WITH_FIRM).id
    // No step makes purchase orders, so the goods to be sold come from these deliveries. The
    // weights within one differ, from 11.245 and 4.553 on the first truck to 14.245 and 4.523 on
    // the fourth.
    for (const sketch of [{}, {}, { contractId }]) await demoDelivered(demo, { ...sketch, trucks })

    const { random, steps } = stepsFrom(seed)
    const entries = Object.entries(steps)
    const [taken, refused] = [new Set<string>(), new Set<string>()]
    // The limit is worked out on each pass: 2800 while a kind of step is still to be taken, 700
    // after that. If the last kind succeeds at 1500, the run ends there.
    for (let count = 0; count < (taken.size < entries.length ? 4 : 1) * STEPS; count++) {
      const [name, step] = entries[Math.floor(random() * entries.length)]
      const owed = made(credits)
      try {
        await step()
        taken.add(name)
      } catch (reason) {
        // Thrown before a step has posted anything, so there is nothing new to check. The draw
        // still counts towards the limit.
        if (reason === NOTHING_THERE) continue
        // Only refusals by a rule of the business are expected. Messages of a service error, a
        // wrongly filled field or a value that must be a number end the test, as does any other
        // error, such as a failed expectation inside a step.
        if (!(reason instanceof Refusal) || /服务出错|填写有误|须为数字/.test(reason.message))
          throw reason
        refused.add(name)
      }
      // Checked after refusals too, which finds a refused step that left part of its changes
      // behind.
      checkSales()
      checkSettlement()
      // Only a new weight or a new purchase price may change the credits.
      if (!['reweigh', 'reprice'].includes(name)) expect(made(credits), name).toEqual(owed)
    }

    expect([...taken].sort()).toEqual(Object.keys(steps).sort())
    // Of the 28 kinds of step, at least 15 must have been refused at some time; otherwise the run
    // has hardly tried the rules.
    expect(refused.size).toBeGreaterThan(entries.length / 2)
  },
  120_000,
)
