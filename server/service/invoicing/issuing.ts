import { z } from 'zod'
import { sum, sumOf } from '@common/decimal'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { parseInvoices } from '../recognition/batch'
import {
  invoiceApplicationFlow,
  invoiceApplications,
  IN_FORCE,
  invoices,
  type InvoiceApplicationRecord,
} from './records'

const correction = z.object({ totalAmount: field.money, invoiceNum: field.text })

function checkInvoice(call: Call, invoice: z.output<typeof correction> & { id?: number }) {
  const { id, totalAmount, invoiceNum } = invoice
  const holder = invoices.first(call, { firm: call.firmId, invoiceNum, ...IN_FORCE })
  insist([
    [totalAmount >= 0, '发票金额不能小于0'],
    [invoiceNum, '请输入发票号码'],
    [!totalAmount || !holder || holder.id === id, `发票号码${invoiceNum}重复`],
  ])
}

export function addInvoices(call: Call) {
  const application = invoiceApplications.own(call, call.input.applyId)
  invoiceApplicationFlow.check(call, application, 'invoice')
  call.touched.add(application.id)

  const { id: applyId, project, buyerName: purchaserName, invoiceResidue } = application
  const uploaded = parseInvoices(call.body)
  const total = sumOf(uploaded, (invoice) => invoice.totalAmount)
  insist([[total <= invoiceResidue, `最多还可开票${invoiceResidue.toFixed(2)}元`]])
  for (const { totalAmount, invoiceNumber, file } of uploaded) {
    const invoice = { totalAmount, invoiceNum: invoiceNumber }
    insist([[totalAmount > 0, '发票金额必须大于0']])
    checkInvoice(call, invoice)
    invoices.create(call, { ...invoice, applyId, project, purchaserName, images: file })
  }
}

/**
 * An empty number leaves the stored one, and an amount of 0 takes the invoice out, so that its
 * number is free. A closed application still lets a number be put right.
 */
export function correctInvoice(call: Call) {
  const invoice = invoices.own(call, call.input.id)
  const application = invoiceApplications.get(call, invoice.applyId)
  const { totalAmount, invoiceNum } = parse(correction, call.body)
  const corrected = { ...invoice, totalAmount, invoiceNum: invoiceNum || invoice.invoiceNum }
  checkInvoice(call, corrected)
  if (totalAmount !== invoice.totalAmount) {
    invoiceApplicationFlow.check(call, application, 'correct')
    call.touched.add(application.id)
  }
  invoices.update(call, invoice, corrected)
}

/**
 * For which invoices `taken` yuan are taken off by hand, with the amount of each. One of just that
 * amount was cancelled, be it alone or after those that were taken off before; else it may be any.
 */
function invoicesTakenOff(call: Call, application: InvoiceApplicationRecord, taken: number) {
  const { id: applyId, amountsThen = {} } = application
  const issued = invoices.all(call, { applyId, ...IN_FORCE })
  const before = issued
    .filter(({ id }) => id in amountsThen)
    .map(({ id, totalAmount }) => ({ id, totalAmount: Math.min(totalAmount, amountsThen[id]) }))
  for (const known of [[], before]) {
    const rest = sum([taken, -sumOf(known, (it) => it.totalAmount)])
    const isNew = ({ id }: { id: number }) => known.every((it) => it.id !== id)
    const cancelled = issued.filter((it) => it.totalAmount === rest && isNew(it))
    if (cancelled.length === 1) return [...known, ...cancelled]
  }
  return issued
}

/** Keeps the difference to the invoices, so that later ones add to the figure that was typed. */
export function correctInvoiced(call: Call) {
  const application = invoiceApplications.own(call, call.input.id)
  const { invoiceAlreadyAmount } = parse(z.object({ invoiceAlreadyAmount: field.money }), call.body)
  invoiceApplicationFlow.check(call, application, 'correct')
  if (invoiceAlreadyAmount === application.invoiceAlreadyAmount) return

  const correction = sum([invoiceAlreadyAmount, -application.invoicesPrice])
  const takenOff = invoicesTakenOff(call, application, -correction)
  invoiceApplications.update(call, application, {
    correction,
    takenTwice: 0,
    amountsThen: Object.fromEntries(takenOff.map((it) => [it.id, it.totalAmount])),
  })
}
