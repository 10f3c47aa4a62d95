import { z } from 'zod'
import { roundMoney } from '@common/decimal'
import { splitFiles } from '@common/files'
import { PURCHASE_ORDER, PURCHASE_ORDER_UNDER_CONTRACT } from '@common/purchase-order'
import type { Area } from '../core/area'
import type { Call, Context } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { follow } from '../core/kind'
import { post } from '../core/route'
import { INVOICE_STATUS, orders, type Order } from '../purchase/records'
import { purchaseInvoices, UNSUBMITTED } from './records'

const upload = z.object({
  images: field.longText,
  list: field.list(z.object({ totalAmount: field.number, invoiceNumber: field.text })),
})

/** Each row becomes an invoice of its own, with the file at the same position. */
function addInvoices(call: Call) {
  const order = orders.own(call, call.input.purchaseOrderId)
  const { images, list } = parse(upload, call.body)
  const files = splitFiles(images)
  insist([
    [order.status > PURCHASE_ORDER.awaitsContract, '采购单上传合同后才能上传发票'],
    [list.length && list.length === files.length, '请先上传发票'],
  ])

  const ofOrder = { purchaseOrderId: order.id }
  for (const [at, { totalAmount, invoiceNumber }] of list.entries()) {
    const invoicePrice = roundMoney(totalAmount)
    const isNew = !purchaseInvoices.first(call, { ...ofOrder, invoiceNum: invoiceNumber })
    insist([
      [invoicePrice > 0, '发票金额必须大于0'],
      [invoiceNumber, '请输入发票号码'],
      [isNew, `发票号码${invoiceNumber}重复`],
    ])
    purchaseInvoices.create(call, {
      status: UNSUBMITTED,
      purchaseOrderId: order.id,
      supplierFullName: order.sellerFullName,
      project: order.project,
      invoicePrice,
      invoiceNum: invoiceNumber,
      invoiceContent: files[at],
    })
  }
  const invoicedPrice = purchaseInvoices.sumMoney(call, 'invoicePrice', ofOrder)
  orders.update(call, order, { invoicedPrice })
}

function invoiceStatusOf({ status, invoicedPrice, goodsValue }: Order) {
  if (invoicedPrice) return invoicedPrice < goodsValue ? INVOICE_STATUS.some : INVOICE_STATUS.all
  return PURCHASE_ORDER_UNDER_CONTRACT.includes(status)
    ? INVOICE_STATUS.none
    : INVOICE_STATUS.notDue
}

function keepInvoiceStatus(context: Context, order: Order) {
  const invoiceStatus = invoiceStatusOf(order)
  if (invoiceStatus !== order.invoiceStatus) orders.update(context, order, { invoiceStatus })
}

/** The invoices that suppliers have issued for the firm's orders. */
export const purchaseInvoicesArea: Area = {
  name: 'purchase-invoices',
  routes: [post('/steel/purchase/purchaseinvoice', addInvoices)],
  follows: [follow(orders, keepInvoiceStatus)],
}
