/*
 * Describes how a payment application moves through approval and which checks run on the way. The
 * shares are checked on submission and again on approval, because the credits may have changed in
 * between.
 */
import { APPROVAL } from '@common/approval'
import {
  PAYMENT_APPLICATION as STATUS,
  PAYMENT_APPLICATION_EDITABLE,
} from '@common/payment-application'
import { defineApproval } from '../approvals/rule'
import { insist } from '../core/fields'
import { paymentApplications, paidOn } from './records'
import { checkShares } from './shares'

export const paymentApplicationApproval = defineApproval({
  type: APPROVAL.paymentApplication,
  kind: paymentApplications,
  by: 'handler',
  submittedFrom: PAYMENT_APPLICATION_EDITABLE,
  running: STATUS.inApproval,
  approved: STATUS.approved,
  rejected: STATUS.rejected,
  withdrawn: STATUS.draft,
  modification: { from: [STATUS.approved], running: STATUS.inApproval, adopted: STATUS.reopened },
  summary: ({ supplierName, totalPrice }) => ({ customer: supplierName, price: totalPrice }),
  // A draft may lack account, date or way of payment, so they are demanded here.
  onSubmitted(call, application) {
    insist([
      [application.supplierBankId, '请先修改申请，选择收款银行'],
      [application.payEndTime, '请先修改申请，选择最后付款时间'],
      [application.payType, '请先修改申请，选择付款方式'],
    ])
    checkShares(call, application, '请先修改申请')
  },
  onApproved: (call, application) => checkShares(call, application, '请驳回，由经办人修改'),
  // Strictly less: with 10000 paid of 10000 a request to modify is refused.
  onModificationRequested: (call, application) =>
    insist([
      [
        paidOn(call, application) < application.totalPrice,
        '该申请已付清，不能再修改。付款记错的，请先在“应付账款”中删除该付款',
      ],
    ]),
})
