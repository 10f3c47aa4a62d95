/*
 * Takes in purchase invoices, as new uploads and as corrections, and holds both to the same
 * checks. An upload copies supplier and project from its order, while a correction can change only
 * amount, number and files. `readCorrection` stores nothing itself but returns the changes to its
 * caller.
 */
import { z } from 'zod'
import { splitFiles } from '@common/files'
import { PURCHASE_ORDER, PURCHASE_ORDER_INVOICEABLE } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { checkEditable } from '../approvals/review'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { projectOf, purchaseOrders } from '../purchase/records'
import { parseInvoices } from '../recognition/batch'
import { numberChecks, purchaseInvoices, type InvoiceFields, type InvoiceRecord } from './records'

function checkInvoice(call: Call, invoice: InvoiceFields & { id?: number }) {
  // Nobody deletes an invoice, but a rejected one counts for nothing.
  const isCounted = invoice.id && invoice.status !== REVIEW.rejected
  // A new upload has no id, so the hint on getting rid of an invoice is added only for a stored
  // one that still counts.
  const wayOut = isCounted ? '。传错采购单的，提交审核并被驳回后，即不再计入' : ''
  insist([
    [invoice.invoicePrice > 0, `发票金额必须大于0${wayOut}`],
    [invoice.invoiceNum, '请输入发票号码'],
    ...numberChecks(call, invoice),
    [splitFiles(invoice.invoiceContent).length, '请先上传发票'],
  ])
}

export function addInvoices(call: Call) {
  const order = purchaseOrders.own(call, call.input.purchaseOrderId)
  const isReopening = order.status === PURCHASE_ORDER.inModificationApproval
  insist([
    [!isReopening, '采购单的修改申请正在审批，审批结束后才能上传发票'],
    [PURCHASE_ORDER_INVOICEABLE.includes(order.status), '采购单上传合同后才能上传发票'],
  ])

  for (const { totalAmount, invoiceNumber, file } of parseInvoices(call.body)) {
    const invoice = {
      status: REVIEW.draft,
      purchaseOrderId: order.id,
      supplierId: order.sellerId,
      supplierFullName: order.sellerFullName,
      project: projectOf(order),
      invoicePrice: totalAmount,
      invoiceNum: invoiceNumber,
      invoiceContent: file,
    }
    // Each invoice is stored before the next is checked, so a number repeated within one upload is
    // found: of two rows numbered 7, the second meets the first.
    checkInvoice(call, invoice)
    purchaseInvoices.create(call, invoice)
  }
}

const correction = z.object({
  invoicePrice: field.money,
  invoiceNum: field.text,
  invoiceContent: field.longText,
})

export function readCorrection(invoice: InvoiceRecord, call: Call) {
  checkEditable(purchaseInvoices, invoice)
  const changes = parse(correction, call.body)
  // The changes are checked on top of the stored record, whose id keeps `numberChecks` from taking
  // the invoice for its own duplicate.
  checkInvoice(call, { ...invoice, ...changes })
  return changes
}
