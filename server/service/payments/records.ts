import type { PayableFields, PayrecordFields } from '@common/payment'
import type { PayapplyFields } from '@common/payment-application'
import type { Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'

export const PAYMENT_APPLICATION_PATH = '/steel/capital/payapply'
export const PAYABLE_PATH = '/steel/capital/payable'
export const PAYMENT_PATH = '/steel/capital/payrecord'

/** What an application asks of one credit. */
export interface Share {
  creditId: number
  amount: number
}

/** The projects of the orders behind a record, by which its list is searched. */
interface OfProjects {
  project: string
}

interface PaymentApplicationFields extends PayapplyFields, OfProjects {
  supplierId: number
  /** Oldest credit first. They add up to `totalPrice`. */
  shares: Share[]
  /** The id of its payable, once that has gone with the approval. */
  payableId?: number
}

export type PaymentApplicationRecord = Owned<PaymentApplicationFields>

const searchTexts = (
  record: Owned<OfProjects & { purchaseOrderId: string; supplierName: string }>,
) => [record.id, record.purchaseOrderId, record.project, record.supplierName, record.sysUserName]

export const paymentApplications = new FirmKind<PaymentApplicationFields>('paymentApplication', {
  label: '付款申请',
  search: searchTexts,
})

interface StoredPayable extends PayableFields, OfProjects {
  /** Set while something is left to pay, so that the home page adds up only those. */
  isDue?: boolean
}

export const payables = new FirmKind<StoredPayable>('payable', {
  label: '应付账款',
  whenGone: '付款申请正在修改或审批，审批通过后才能付款',
  indexes: ['payapplyId', 'isDue'],
  computed: (payable) => ({ isDue: payable.balancePrice > 0 }),
  search: searchTexts,
})

export const payments = new FirmKind<PayrecordFields & OfProjects>('payment', {
  label: '付款记录',
  indexes: ['payapplyId'],
  search: (payment) => [payment.payableId, ...searchTexts(payment)],
})

export const payableOf = (context: Context, application: { id: number }) =>
  payables.first(context, { payapplyId: application.id })

export const paidOn = (context: Context, application: { id: number }) =>
  payments.sumMoney(context, 'payPrice', { payapplyId: application.id })
