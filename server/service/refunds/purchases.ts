/*
 * Keeps refunds and the credit they draw on in step. New and changed refunds are parsed and
 * checked against what is overpaid, and the check is repeated on submission and approval because
 * the credit can change in between. tellCredit reports a refund to its credit as a claim;
 * lapseRefunds works the other way, when the credit has changed.
 */
import { APPROVAL } from '@common/approval'
import { pick } from '@common/loose'
import { refundChecks } from '@common/refund'
import { REVIEW } from '@common/review'
import { keepLapsed, LAPSED } from '../approvals/lapsing'
import { checkEditable, REVIEW_RULE } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
import type { Call, Context } from '../core/call'
import { insist, parse } from '../core/fields'
import { overOf, roomFor } from '../credits/balance'
import { claimantsOf, postClaim } from '../credits/claims'
import { credits, type Claim, type CreditRecord } from '../credits/records'
import { refundForm } from './forms'
import { refunds, type RefundFields, type RefundRecord } from './records'

const atMost = (most: number) => `退款金额不能大于可退的${most.toFixed(2)}元`

/** Only what was paid too much can be asked back, and only once. */
export function readNewRefund(call: Call): RefundFields {
  const credit = credits.own(call, call.input.creditId)
  const form = parse(refundForm, call.body)
  const over = overOf(credit)
  // With 4000.30 overpaid, 4000.31 is refused. If nothing is left, an existing refund sum on the
  // credit decides which reason is given.
  insist([
    [over > 0, credit.refundPrice ? '多付的款项已申请退款，请勿重复申请' : '该挂账没有多付的款项'],
    ...refundChecks(form),
    [form.totalPrice <= over, atMost(over)],
  ])
  // Order and payee come from the credit, so whatever the request says about them has no effect.
  const ofCredit = pick(credit, ['purchaseOrderId', 'supplierId', 'supplierName', 'project'])
  return { ...form, ...ofCredit, creditId: credit.id, status: REVIEW.draft }
}

/**
 * The refund's own id goes along so that its own claim does not count against it; otherwise a
 * draft for the full excess could never be approved.
 */
const roomOf = (context: Context, { id, creditId }: RefundRecord) =>
  roomFor(credits.get(context, creditId), 'refund', id)

/** What is owed may have risen, or another refund got ahead, since this one was made. */
function checkStillDue(context: Context, refund: RefundRecord, advice = '') {
  const room = roomOf(context, refund)
  insist([
    [room > 0, '该挂账已没有可退的款项，无需再办理此退款'],
    [refund.totalPrice <= room, atMost(room) + advice],
  ])
}

export function readRefundChanges(refund: RefundRecord, call: Call) {
  checkEditable(refunds, refund)
  // The pay type stays as first stored, whatever is posted.
  const changes = { ...parse(refundForm, call.body), payType: refund.payType }
  insist(refundChecks(changes))
  // Merged so that the new amount is checked against the stored refund's credit.
  checkStillDue(call, { ...refund, ...changes })
  return changes
}

export const refundApproval = defineApproval({
  type: APPROVAL.refund,
  kind: refunds,
  by: 'handler',
  ...REVIEW_RULE,
  summary: ({ supplierName, totalPrice }) => ({ customer: supplierName, price: totalPrice }),
  onSubmitted: (call, refund) => checkStillDue(call, refund, '，请先修改退款单'),
  // Gives no advice to edit, since a refund in approval cannot be changed.
  onApproved: (call, refund) => checkStillDue(call, refund),
})

/** Approved means received. */
const STANDINGS: Record<number, Claim['standing']> = {
  [REVIEW.draft]: 'draft',
  [REVIEW.reopened]: 'draft',
  [REVIEW.inApproval]: 'pending',
  [REVIEW.approved]: 'approved',
  [REVIEW.inModificationApproval]: 'approved',
  [REVIEW.rejected]: 'rejected',
  [LAPSED]: 'rejected',
}

export const tellCredit = (context: Context, { id, creditId, status, totalPrice }: RefundRecord) =>
  postClaim(context, creditId, {
    id,
    way: 'refund',
    standing: STANDINGS[status],
    amount: totalPrice,
  })

export function lapseRefunds(context: Context, credit: CreditRecord) {
  for (const id of claimantsOf(credit, 'refund')) {
    const refund = refunds.get(context, id)
    // Lapsing depends on whether anything is left, not on the amount: a refund of 4000.30 with
    // 2000.15 left stays, and is refused at approval until it is lowered.
    keepLapsed(context, refunds, refund, () => roomOf(context, refund) > 0)
  }
}
