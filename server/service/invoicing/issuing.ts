import { z } from 'zod'
import { roundMoney, sum } from '@common/decimal'
import { splitFiles } from '@common/files'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { applicationFlow, applications, invoices, type Application } from './records'

const money = field.number.transform(roundMoney)

const batch = z.object({
  images: field.longText,
  list: field.list(z.object({ totalAmount: money, invoiceNumber: field.text })),
})
const correction = z.object({ totalAmount: money, invoiceNum: field.text })

function checkInvoice(call: Call, invoice: z.output<typeof correction> & { id?: number }) {
  const { id, totalAmount, invoiceNum } = invoice
  const holder = invoices.first(call, { firm: call.firmId, invoiceNum })
  insist([
    [totalAmount > 0, '发票金额必须大于0'],
    [invoiceNum, '请输入发票号码'],
    [!holder || holder.id === id, `发票号码${invoiceNum}重复`],
  ])
}

function addUpInvoices(call: Call, application: Application) {
  const invoicesPrice = invoices.sumMoney(call, 'totalAmount', { applyId: application.id })
  applications.update(call, application, { invoicesPrice })
}

/** Each row becomes an invoice of its own, with the file at the same position. */
export function addInvoices(call: Call) {
  const application = applications.own(call, call.input.applyId)
  applicationFlow.check(call, application, 'invoice')
  const { images, list } = parse(batch, call.body)
  const files = splitFiles(images)
  insist([[list.length && list.length === files.length, '请先上传发票']])

  const { id: applyId, project, buyerName: purchaserName } = application
  for (const [at, { totalAmount, invoiceNumber }] of list.entries()) {
    const invoice = { totalAmount, invoiceNum: invoiceNumber }
    checkInvoice(call, invoice)
    invoices.create(call, { ...invoice, applyId, project, purchaserName, images: files[at] })
  }
  addUpInvoices(call, application)
}

/** An empty number leaves the stored one. A closed application still lets a number be put right. */
export function correctInvoice(call: Call) {
  const invoice = invoices.own(call, call.input.id)
  const application = applications.get(call, invoice.applyId)
  const { totalAmount, invoiceNum } = parse(correction, call.body)
  const corrected = { ...invoice, totalAmount, invoiceNum: invoiceNum || invoice.invoiceNum }
  checkInvoice(call, corrected)
  if (totalAmount !== invoice.totalAmount) applicationFlow.check(call, application, 'correct')
  invoices.update(call, invoice, corrected)
  addUpInvoices(call, application)
}

/** Keeps the difference to the invoices, so that later ones add to the figure that was typed. */
export function correctInvoiced(call: Call) {
  const application = applications.own(call, call.input.id)
  const { invoiceAlreadyAmount } = parse(z.object({ invoiceAlreadyAmount: money }), call.body)
  applicationFlow.move(call, application, 'correct', {
    correction: sum([invoiceAlreadyAmount, -application.invoicesPrice]),
  })
}
