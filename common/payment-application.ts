import type { PayeeAccount } from './credit'
import type { Figure } from './decimal'
import type { Id } from './protocol'

/** The states of a payment application. A modification approval runs at `inApproval` too. */
export const PAYMENT_APPLICATION = {
  draft: 1,
  inApproval: 2,
  /** Between two levels of approvers; the embedded service stays at `inApproval`. */
  inFinalApproval: 3,
  rejected: 4,
  approved: 5,
  reopened: 10,
} as const

const { draft, rejected, reopened } = PAYMENT_APPLICATION
export const PAYMENT_APPLICATION_EDITABLE: number[] = [draft, rejected, reopened]

/** The ways of paying, as the dictionary "capital_pay_type" offers them. */
export const PAY_TYPE = { transfer: 1, wire: 2, cheque: 3 } as const

export const PAY_TYPE_LABELS: Record<number, string> = {
  [PAY_TYPE.transfer]: '转账',
  [PAY_TYPE.wire]: '电汇',
  [PAY_TYPE.cheque]: '支票',
}

/** One that covers several credits: its amount is not typed, and it is paid in one go. */
export const isBatch = ({ creditId }: { creditId?: Id | null }) => String(creditId).includes(',')

/** The ids in a text that joins them by ",", with or without a closing one. */
export const splitIds = (joined?: Id | null) => `${joined ?? ''}`.split(',').filter(Boolean)

/** What every form of an application asks for, beside account and amount. */
export interface PaymentTerms {
  payEndTime: string | null
  payType: Figure
  payReason: string
  remark: string
  invoiceAgreementContent: string
}

export interface PayapplyFields extends PayeeAccount, PaymentTerms {
  /** Dictionary "capital_payapply_status". */
  status: number
  examineStatus?: number | null
  /** Those of a batch are joined by ",". */
  purchaseOrderId: string
  creditId: string
  creditType: number
  /** Not every service names the payee. */
  supplierId?: Id
  supplierBankId: number | null
  /** The bank code of the account's branch. */
  tenantOpenNum: string
  totalPrice: number
  payType: number | null
  /** "1" once the payee has issued its invoice. */
  hasInvoice: string
  invoiceTime: string | null
}

/** An application for payment against credits. */
export interface Payapply extends PayapplyFields {
  id: number
  sysUserId: number
  sysUserName: string
  createTime: string
}

interface CreditsBody extends PaymentTerms {
  applyPrice: Figure
  supplierId: Id
  supplierName: string
  supplierBankId?: Id
  project: string
}

export interface CreditApplyBody extends CreditsBody {
  id: Id
  tenantOpenNum?: string
}

/** Each id, and each project, is followed by ",". */
export interface BatchApplyBody extends CreditsBody {
  ids: string
  purchaseOrderId: string
}

export interface OrderApplyBody extends PaymentTerms {
  purchaseOrderId: Id
  /** 0 leaves the whole order on account. */
  totalPrice: Figure
  creditPrice: Figure
  bankId?: Id
  hasInvoice: string
  invoiceTime: string
}

export interface PayapplyEdit extends PaymentTerms {
  id: Id
  purchaseOrderId: Id
  creditId: Id
  totalPrice: Figure
  totalPriceOld: Figure
  /** The payee as the form shows it. */
  supplierName: string
  supplierBankId?: Id
}
