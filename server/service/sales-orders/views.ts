/*
 * Shapes stored sales orders for lists, for the detail page and for the waybills behind them;
 * lines and waybills are read from their own records at each call.
 */
import type { SalesOrder, SalesOrderRow, SoldWaybill } from '@common/sales-order'
import type { Context } from '../core/call'
import { waybillRow, waybills } from '../waybills/records'
import { salesOrderLines, type SalesOrderRecord } from './records'

export const salesOrderRow = (order: SalesOrderRecord): SalesOrderRow => ({ ...order, source: 0 })

export function salesOrderView(order: SalesOrderRecord, context: Context): SalesOrder {
  const { purchaseOrderIds: ids, contracts, receiveAddressList } = order
  // Purchase ids [7] give purchaseOrderId 7, while [7, 9] give purchaseOrderIdMultiple '7,9'.
  // Without contracts, contractId is undefined.
  return {
    ...salesOrderRow(order),
    ...(ids.length > 1 ? { purchaseOrderIdMultiple: ids.join(',') } : { purchaseOrderId: ids[0] }),
    contractId: contracts[0]?.id,
    receiveAddressList,
    itemList: salesOrderLines.of(context, order),
  }
}

/** Those that brought the order's lines. */
export function waybillsOf(context: Context, order: SalesOrderRecord): SoldWaybill[] {
  // The set makes a waybill with several sold lines appear once.
  const ids = new Set(salesOrderLines.of(context, order).map((line) => line.waybillId))
  return [...ids].map((id) => waybillRow(waybills.get(context, id)))
}
