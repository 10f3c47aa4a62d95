import type { Check } from './check'
import { toNumber, type Figure } from './decimal'
import { splitFiles } from './files'
import { PAY_TYPE_LABELS } from './payment-application'
import type { Id } from './protocol'
import type { Reviewed } from './review'

/** What is typed on a refund, of a purchase or of a sale. */
export interface RefundTerms {
  totalPrice: Figure
  /** The day of the refund. */
  payEndTime?: string | null
  payType?: number | null
  payReason?: string | null
  /** The vouchers. */
  enclosure?: string | null
}

export interface RefundForm extends RefundTerms {
  creditId: Id
  purchaseOrderId: Id
  supplierId: Id
  project: string
  remark?: string | null
}

/** Money that a payee gives back, having been paid more than its credit is worth. */
export interface Refund extends Reviewed, RefundForm {
  supplierName: string
}

/** Money that goes back to a customer who has paid more than the receivable. */
export interface SalesRefundForm extends RefundTerms {
  receivableId: Id
  customerBankId?: Id | null
  /** The holder of that account. */
  customerName?: string
  customerBankName?: string
  customerBankDeposit?: string
  customerBankNum?: string
}

// The forms and the service run the same checks.

export const refundChecks = (form: RefundTerms): Check[] => [
  [form.totalPrice != null, '请输入退款金额！'],
  [toNumber(form.totalPrice) > 0, '退款金额必须大于0！'],
  [form.payEndTime, '请选择最后付款时间！'],
  [PAY_TYPE_LABELS[form.payType ?? 0], '请选择付款方式'],
]

export const salesRefundChecks = (form: Omit<SalesRefundForm, 'receivableId'>): Check[] => [
  [toNumber(form.totalPrice) > 0, '请输入退款金额'],
  [form.payEndTime, '请选择退款日期'],
  [form.customerBankId, '请选择退款银行'],
  [PAY_TYPE_LABELS[form.payType ?? 0], '请选择退款方式'],
  [splitFiles(form.enclosure).length, '请上传收款凭证'],
]
