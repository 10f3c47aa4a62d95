/*
 * Records payments on a payable, deletes them, and closes a payable that is paid. The payable's
 * figures are not written here: they are worked out anew once a payment is stored or removed.
 */
import { z } from 'zod'
import { PAYEE_ACCOUNT_FIELDS } from '@common/credit'
import { joined, pick } from '@common/loose'
import { PAID_OFFLINE, PAYABLE, paymentChecks } from '@common/payment'
import { isBatch, PAYMENT_APPLICATION } from '@common/payment-application'
import { splitFiles } from '@common/files'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { field, insist, parse } from '../core/fields'
import { defineFlow } from '../core/flow'
import { refuse } from '../core/reply'
import { netPaidOf } from '../credits/balance'
import { credits } from '../credits/records'
import { dayAsTime } from './applying'
import { paymentApplications, payables, payments } from './records'

/** Its other moves follow from its payments. */
const payableFlow = defineFlow(payables, {
  close: { from: [PAYABLE.paying], to: PAYABLE.closed },
})

/**
 * A missing day and a file list of nothing but commas both become an empty string, which the
 * checks in `recordPayment` then refuse.
 */
const paymentForm = z.object({
  payPrice: field.money,
  payTime: dayAsTime.transform((time) => time ?? ''),
  agreementContent: field.longText.transform((files) => splitFiles(files).join(',')),
  remark: field.longText,
})

/**
 * The payee and its account are the payable's. Money goes to the account that the page shows, so a
 * payment is refused where that has been changed since.
 */
export function recordPayment(call: Call) {
  const payable = payables.own(call, call.input.payableId)
  const account = pick(payable, PAYEE_ACCOUNT_FIELDS)
  const { id, status, payType } = paymentApplications.get(call, payable.payapplyId)
  const form = parse(paymentForm, call.body)
  // The payable's own account fills in whatever the request leaves out, so just the account fields
  // that were sent can differ.
  insist([
    [status === PAYMENT_APPLICATION.approved, `付款申请${id}正在修改或审批，审批通过后才能付款`],
    [
      keptCopy(account, { ...account, ...call.input }),
      `收款账户已变更为${joined(Object.values(account))}，请核对后再付款`,
    ],
    [payable.balancePrice > 0, '该应付账款已付清'],
    ...paymentChecks(form, payable),
    [!isBatch(payable) || form.payPrice === payable.balancePrice, '批量付款须一次付清'],
  ])
  // The account stored is the payable's, not the request's. payType is set by now, because
  // submission demands it and an application that is not approved was refused above.
  return {
    ...form,
    ...account,
    ...pick(payable, ['payapplyId', 'purchaseOrderId', 'project']),
    payableId: payable.id,
    paySource: PAID_OFFLINE,
    status: payType!,
  }
}

export function deletePayment(call: Call) {
  const payment = payments.own(call, call.path.id)
  // Removed first, so that the net paid of each credit is read without this payment. Below 0, more
  // has been refunded than would remain paid.
  payments.remove(call, payment)
  for (const { creditId } of paymentApplications.get(call, payment.payapplyId).shares) {
    if (netPaidOf(credits.get(call, creditId)) < 0) {
      refuse('这笔付款已有退款，请先在“采购退款”中对该退款单提交修改审核')
    }
  }
}

export function closePayable(call: Call) {
  const payable = payables.own(call, call.path.id)
  // A reopened application's payable can be closed too, as its balance is 0.
  if (payable.balancePrice > 0) refuse('还有剩余未支付金额')
  payableFlow.move(call, payable, 'close')
}
