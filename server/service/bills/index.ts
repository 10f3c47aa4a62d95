import { BILL } from '@common/sales-bill'
import type { Area } from '../core/area'
import { resource } from '../core/resource'
import { get, post } from '../core/route'
import { SALES_ORDER_PATH, WITH_LINES } from '../sales-orders/records'
import { addBill, editBill, prepareBill, preparedBill } from './editing'
import { BILL_PATH, billApproval, bills, PURCHASE_BILL_PATH } from './records'
import { seedBills } from './seed'
import {
  confirmReceived,
  listReceived,
  noteConfirmed,
  recallBill,
  receivedBill,
  sendBill,
  sendBillBack,
} from './sending'
import { billRow, billView, sharedView } from './views'

/**
 * A bill copies lines of approved sales orders of one customer, and marks them as billed. Lines
 * that are deleted can be billed anew. Anyone of the selling firm prepares and sends it, so that no
 * draft holds goods while its handler is away.
 *
 * One record is the seller's sales bill and, once it is sent, the purchase bill of the firm with
 * the customer's tax number. That firm reads it only while it is sent, confirmed or returned, and
 * only through `sharedView`. A customer who doesn't answer holds up nothing: the seller may confirm
 * in its place, and both read who did.
 */
export const billsArea: Area = {
  name: 'bills',
  routes: [
    post(`${SALES_ORDER_PATH}/statementSalesorder/:ids`, prepareBill),
    post(`${SALES_ORDER_PATH}/getSalesBillInfo/:uuid`, (call) => ({
      salesBill: preparedBill(call),
    })),
    post(`${BILL_PATH}/salesOrderStatement`, addBill),
    post(`${BILL_PATH}/salesbillListUpdate`, editBill),
    ...resource(BILL_PATH, bills, { list: { only: WITH_LINES, row: billRow } }),
    get(`${BILL_PATH}/:id`, (call) => billView(call, bills.own(call, call.path.id))),
    post(`${BILL_PATH}/pushSalesbill/:id`, sendBill),
    post(`${BILL_PATH}/confirmSalesbill/:id`, noteConfirmed),
    post(`${BILL_PATH}/backSalesbill/:id`, recallBill),

    get(`${PURCHASE_BILL_PATH}/list`, listReceived),
    get(`${PURCHASE_BILL_PATH}/:id`, (call) => sharedView(call, receivedBill(call))),
    post(`${PURCHASE_BILL_PATH}/confirmSalesbill/:id`, confirmReceived),
    post(`${PURCHASE_BILL_PATH}/backSalesbill/:id`, sendBillBack),
  ],
  approvals: [billApproval],
  dictionaries: {
    sales_bill_status: [
      [BILL.draft, '待提交', 'primary'],
      [BILL.inApproval, '审批中', 'warning'],
      [BILL.approved, '待发送', 'primary'],
      [BILL.rejected, '已驳回', 'danger'],
      [BILL.sent, '待确认', 'primary'],
      [BILL.confirmed, '已确认', 'success'],
      [BILL.returned, '已退回', 'danger'],
      [BILL.inModificationApproval, '修改审批中', 'warning'],
      [BILL.reopened, '待修改', 'info'],
    ],
  },
  counters: (call) => ({ DZDCount: bills.count(call, { firm: call.firmId, ...WITH_LINES }) }),
  seed: seedBills,
}
