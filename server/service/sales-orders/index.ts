import { UNFINISHED_SHOWN } from '@common/home'
import { pick } from '@common/loose'
import { BILLED, SALES_ORDER, SALES_ORDER_IN_APPROVAL } from '@common/sales-order'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { follow } from '../core/kind'
import type { Query } from '../core/query'
import { resource } from '../core/resource'
import { get, post } from '../core/route'
import { lineKind } from '../goods-lines/lines'
import type { OrderLine } from '../purchase/lines'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { carriageOf, waybills } from '../waybills/records'
import { buyForOrder, goodsToBuy } from './buying'
import { salesOrderDraftOf, selectionOf } from './drafts'
import { editSalesOrder } from './editing'
import { followPurchaseOrder, followSalesOrder, followWaybill, keepOrigin } from './offer'
import {
  SALES_ORDER_PATH as PATH,
  salesOrderApproval,
  salesOrders,
  WITH_LINES,
  type SalesOrderRecord,
} from './records'
import { seedSalesOrders } from './seed'
import { purchaseToSell, sellPurchase, sellWaybills } from './selling'
import { salesOrderRow, salesOrderView, waybillsOf } from './views'

function counters(call: Call) {
  const firm = call.firmId
  const count = (query?: Query<SalesOrderRecord>) =>
    salesOrders.count(call, { ...query, ...WITH_LINES, firm })
  const toBill = (statementStatus: number) =>
    count({ status: SALES_ORDER.approved, statementStatus })
  return {
    salesTotalCount: count(),
    salesDTJCount: count({ status: SALES_ORDER.draft }),
    salesDQRCount: count({ status: SALES_ORDER_IN_APPROVAL }),
    salesDJSCount: toBill(BILLED.none) + toBill(BILLED.some),
    // Only delivered goods are sold, so no order waits for a purchase.
    salesDCGCount: 0,
    // This one reads every order, so it waits until it is asked for.
    get salesTotalMoney() {
      return salesOrders.sumMoney(call, 'totalPrice', { firm })
    },
  }
}

/** A sale is finished once all of it is billed. */
function unfinished(call: Call) {
  const statementStatus = [BILLED.none, BILLED.some]
  const query = { firm: call.firmId, statementStatus, ...WITH_LINES }
  const newest = salesOrders.all(call, query, { descending: true, limit: UNFINISHED_SHOWN })
  return {
    remainSalesOrderList: newest.map((order) => pick(order, ['id', 'buyerFullName', 'status'])),
  }
}

/**
 * Each line of a sales order sells one unloaded line of a waybill, once. A line that is deleted is on
 * offer again. An order, bill or statement without any left is in no list or counter, and goes no
 * further.
 *
 * The earlier areas know nothing of sales. The followers in `offer.ts` keep a purchase order at
 * 待销售, 部分销售 or 已销售, and refuse to reweigh or return what is sold. Orders, bills and
 * statements work out their amounts with `common/sales-line.ts`; only on an order may an amount be
 * typed.
 */
export const salesOrdersArea: Area = {
  name: 'sales-orders',
  routes: [
    // The key of a draft is the ids of its purchase orders.
    post(`${ORDER_PATH}/verifyMultiplePurchaseorderTosale`, (call) =>
      selectionOf(call, call.body)
        .purchases.map(({ id }) => id)
        .join(','),
    ),
    post(`${ORDER_PATH}/getMultiplePurchaseorderTosale/:key`, (call) =>
      salesOrderDraftOf(selectionOf(call, call.path.key.split(','))),
    ),
    post(`${PATH}/multiplePurchaseOrder2Sale`, sellWaybills),
    get(`${ORDER_PATH}/getPurchaseorderTosale/:id`, purchaseToSell),
    post(`${PATH}/purchaseOrder2Sale`, sellPurchase),

    ...resource(PATH, salesOrders, {
      list: { equal: ['statementStatus'], only: WITH_LINES, row: salesOrderRow },
      getVisible: salesOrderView,
    }),
    post(`${PATH}/salesorderEdit`, editSalesOrder),
    get(`${PATH}/selectWaybillBySaleOrder/:id`, (call) =>
      waybillsOf(call, salesOrders.own(call, call.path.id)),
    ),
    post(`${PATH}/getSalesOrderInfoToBuy/:id`, goodsToBuy),
    post(`${ORDER_PATH}/salesOrderToBuy`, buyForOrder),
  ],
  approvals: [salesOrderApproval],
  follows: [
    follow(salesOrders, followSalesOrder),
    follow(purchaseOrders, followPurchaseOrder),
    follow(lineKind<OrderLine>(), keepOrigin),
    follow(waybills, followWaybill, carriageOf),
  ],
  dictionaries: {
    sales_order_status: [
      [SALES_ORDER.draft, '待提交', 'primary'],
      [SALES_ORDER.inApproval, '审批中', 'warning'],
      [SALES_ORDER.rejected, '已驳回', 'danger'],
      [SALES_ORDER.approved, '审批通过', 'success'],
      [SALES_ORDER.inModificationApproval, '修改审批中', 'warning'],
      [SALES_ORDER.reopened, '待修改', 'info'],
    ],
    salesorder_statement_status: [
      [BILLED.none, '未结算', 'warning'],
      [BILLED.some, '部分结算', 'primary'],
      [BILLED.all, '已结算', 'success'],
    ],
  },
  counters,
  unfinished,
  seed: seedSalesOrders,
}
