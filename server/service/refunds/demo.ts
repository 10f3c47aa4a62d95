import { APPROVAL } from '@common/approval'
import type { Credit } from '@common/credit'
import { timestamp } from '@common/days'
import type { Figure } from '@common/decimal'
import { PAY_TYPE } from '@common/payment-application'
import type { Receivable } from '@common/receivable'
import type { Refund, RefundTerms } from '@common/refund'
import { PEOPLE } from '../account/seed'
import { demoReview, type ReviewStatus } from '../approvals/review-demo'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { partnerById } from '../partners/views'
import { REFUND_PATH, SALES_REFUND_PATH } from './records'

// Refunds for seeds and tests, through the service's own operations.

export const demoRefundTerms = (totalPrice: Figure): RefundTerms => ({
  totalPrice,
  payEndTime: timestamp(),
  payType: PAY_TYPE.transfer,
  payReason: '到货少于合同重量，退回多付的款项',
  enclosure: DEMO_FILES.voucher,
})

/**
 * Asks back all that the credit shows as due unless `amount` is less, and takes the refund to
 * `status`; answers its `id` and its approval.
 */
export async function demoRefund(
  demo: Demo,
  credit: Credit,
  status: ReviewStatus,
  amount: Figure = -credit.balancePrice,
) {
  const body = { ...demoRefundTerms(amount), creditId: credit.id }
  const { id } = await demo.as(PEOPLE.trader).post<{ id: number }>(REFUND_PATH, body)
  return demoReview(demo, APPROVAL.refund, id, status)
}

export async function demoEditRefund(actor: Actor, id: number, changes: Partial<Refund>) {
  await actor.put(REFUND_PATH, { ...(await actor.get<Refund>(`${REFUND_PATH}/${id}`)), ...changes })
}

/** Gives `amount` back to the customer's first account. As its form does, it posts the receivable. */
export const demoSalesRefund = (actor: Actor, receivable: Receivable, amount: Figure, more = {}) =>
  actor.post<{ id: number }>(SALES_REFUND_PATH, {
    ...receivable,
    ...demoRefundTerms(amount),
    receivableId: receivable.id,
    customerBankId: partnerById(actor.call, receivable.customerId).bankList[0].id,
    ...more,
  })
