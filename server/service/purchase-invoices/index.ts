import { PURCHASE_ORDER_UNDER_CONTRACT } from '@common/purchase-order'
import type { Area } from '../core/area'
import type { Context } from '../core/call'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { post } from '../core/route'
import { goodsCreditOf } from '../credits/keeping'
import { INVOICE_STATUS, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { returns } from '../returns/records'
import { addInvoices, readCorrection } from './editing'
import {
  COUNTED,
  invoiceApproval,
  PURCHASE_INVOICE_PATH as PATH,
  purchaseInvoices,
} from './records'
import { seedInvoices } from './seed'

/**
 * The supplier's invoices are due for what it is owed, which a return may have adjusted. Those of a
 * supplier that the order has replaced cover nothing.
 */
function invoiceStatusOf(context: Context, order: PurchaseOrderRecord) {
  const counted = { purchaseOrderId: order.id, supplierId: order.sellerId, status: COUNTED }
  const invoiced = purchaseInvoices.sumMoney(context, 'invoicePrice', counted)
  if (invoiced) {
    const owed = goodsCreditOf(context, order)?.actualPrice ?? order.goodsValue
    return invoiced < owed ? INVOICE_STATUS.some : INVOICE_STATUS.all
  }
  const isDue = PURCHASE_ORDER_UNDER_CONTRACT.includes(order.status)
  return isDue ? INVOICE_STATUS.none : INVOICE_STATUS.notDue
}

function keepInvoiceStatus(context: Context, orderId: number) {
  const order = purchaseOrders.get(context, orderId)
  purchaseOrders.update(context, order, { invoiceStatus: invoiceStatusOf(context, order) })
}

/**
 * The invoices that suppliers have issued for the firm's orders. They move no money. An order's
 * invoice status compares them, except rejected ones and a replaced supplier's, with what its
 * supplier is owed.
 */
export const purchaseInvoicesArea: Area = {
  name: 'purchase-invoices',
  routes: [
    ...resource(PATH, purchaseInvoices, {
      list: {},
      getVisible: (invoice) => invoice,
      update: readCorrection,
    }),
    post(PATH, addInvoices),
  ],
  approvals: [invoiceApproval],
  follows: [
    follow(purchaseInvoices, (context, it) => keepInvoiceStatus(context, it.purchaseOrderId)),
    follow(purchaseOrders, (context, order) => keepInvoiceStatus(context, order.id)),
    follow(returns, (context, record) => keepInvoiceStatus(context, record.purchaseOrderId)),
  ],
  seed: seedInvoices,
}
