import { splitFiles } from '@common/files'
import { PAYABLE } from '@common/payment'
import { PAY_TYPE, PAY_TYPE_LABELS, PAYMENT_APPLICATION } from '@common/payment-application'
import { LAPSED_STATE } from '../approvals/lapsing'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { follow } from '../core/kind'
import { rowsReply } from '../core/reply'
import { filterNumber, listPage, resource } from '../core/resource'
import { del, get, post, put } from '../core/route'
import { applicationIdsOf } from '../credits/claims'
import { CREDIT_PATH, credits } from '../credits/records'
import { purchaseOrders } from '../purchase/records'
import {
  applyOnCredits,
  applyOnOrder,
  editPaymentApplication,
  paymentApplicationView,
} from './applying'
import { paymentApplicationApproval } from './approval'
import { keepAfterPayment, keepApplication, lapseApplications } from './keeping'
import { closePayable, deletePayment, recordPayment } from './paying'
import {
  PAYMENT_APPLICATION_PATH,
  paymentApplications,
  PAYABLE_PATH,
  payables,
  PAYMENT_PATH,
  payments,
} from './records'
import { seedPayments } from './seed'

/** The supplier that an order was pushed to sees the order, but nothing of how it is paid. */
function applicationIds(call: Call) {
  const order = purchaseOrders.visible(call, call.input.purchaseOrderId)
  return order.firmId === call.firmId ? applicationIdsOf(call, order) : []
}

/** All of them, newest first. */
function applicationsOfOrder(call: Call) {
  const ids = applicationIds(call).sort((one, other) => other - one)
  return rowsReply(ids.map((id) => paymentApplications.get(call, id)))
}

/** Those of one payable, or else of one order. */
function linkedPayments(call: Call) {
  const payableId = filterNumber(call.input.payableId)
  const payapplyId = payableId ? payables.own(call, payableId).payapplyId : applicationIds(call)
  return listPage(call, payments, { firm: call.firmId, payapplyId })
}

/**
 * How credits are paid: an application, once approved, makes the payable that takes the payments.
 * An application has a share of each of its credits, which is checked when it is saved, submitted
 * and approved. Reopened, its payable shrinks to what was paid, and without a payment it is gone until
 * the next approval. `keeping.ts` works out payable and claims anew each time that an application or a
 * payment is stored or deleted.
 *
 * A draft that has nothing left to ask for lapses: it claims nothing and is out of the counters
 * until its credits have room again.
 */
export const paymentsArea: Area = {
  name: 'payments',
  routes: [
    put(`${CREDIT_PATH}/creditApply`, applyOnCredits('id'), { adds: true }),
    put(`${CREDIT_PATH}/creditBatchApply`, applyOnCredits('ids')),
    post(`${PAYMENT_APPLICATION_PATH}/addPurchaseOrderPayapply`, applyOnOrder),
    put(`${PAYMENT_APPLICATION_PATH}/updateAmount`, editPaymentApplication),
    get(`${PAYMENT_APPLICATION_PATH}/listByPurchaseOrderId`, applicationsOfOrder),
    ...resource(PAYMENT_APPLICATION_PATH, paymentApplications, {
      list: {},
      getVisible: paymentApplicationView,
    }),

    ...resource(PAYABLE_PATH, payables, { list: {}, getVisible: (payable) => payable }),
    post(`${PAYABLE_PATH}/payOver/:id`, closePayable),

    ...resource(PAYMENT_PATH, payments, {
      list: {},
      getVisible: (payment) => ({ ...payment, imageList: splitFiles(payment.agreementContent) }),
      add: recordPayment,
    }),
    get(`${PAYMENT_PATH}/listLink`, linkedPayments),
    del(`${PAYMENT_PATH}/dell/:id`, deletePayment),
  ],
  approvals: [paymentApplicationApproval],
  follows: [
    follow(paymentApplications, keepApplication),
    follow(payments, keepAfterPayment),
    follow(credits, lapseApplications),
  ],
  dictionaries: {
    capital_pay_type: Object.values(PAY_TYPE).map((way) => [way, PAY_TYPE_LABELS[way]]),
    capital_payapply_status: [
      [PAYMENT_APPLICATION.draft, '待提交', 'primary'],
      [PAYMENT_APPLICATION.inApproval, '审批中', 'warning'],
      [PAYMENT_APPLICATION.rejected, '已驳回', 'danger'],
      [PAYMENT_APPLICATION.approved, '审批通过', 'success'],
      [PAYMENT_APPLICATION.reopened, '待修改', 'info'],
      ...LAPSED_STATE,
    ],
    payable_money_status: [
      [PAYABLE.unpaid, '待付款', 'warning'],
      [PAYABLE.paying, '付款中', 'primary'],
      [PAYABLE.closed, '已完成', 'success'],
    ],
  },
  counters: (call) => ({
    CGFKCount: paymentApplications.count(call, {
      firm: call.firmId,
      status: PAYMENT_APPLICATION.draft,
    }),
    CGFKAmount: payables.sumMoney(call, 'balancePrice', { firm: call.firmId, isDue: true }),
  }),
  seed: seedPayments,
}
