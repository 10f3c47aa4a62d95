import type { Check } from './check'
import type { PayeeAccount } from './credit'
import { toNumber, type Figure } from './decimal'
import type { Id } from './protocol'

/** The states of a payable. One that is paid in full stays at `paying` until somebody closes it. */
export const PAYABLE = { unpaid: 1, paying: 2, closed: 3 } as const

export const PAYABLE_OPEN: number[] = [PAYABLE.unpaid, PAYABLE.paying]

/** `paySource` of a payment that was made outside, and is only recorded here. */
export const PAID_OFFLINE = 0

export interface PayableFields extends PayeeAccount {
  /** Dictionary "payable_money_status". */
  status: number
  payapplyId: number
  /** Those of a batch are joined by ",". */
  purchaseOrderId: string
  creditId: string
  tenantOpenNum: string
  totalPrice: number
  payedPrice: number
  /** Still to be paid. */
  balancePrice: number
  payEndTime: string | null
}

/** What an approved payment application allows to be paid. */
export interface Payable extends PayableFields {
  id: number
  sysUserName: string
  createTime: string
  updateTime: string
}

export interface PayrecordFields extends PayeeAccount {
  payableId: number
  payapplyId: number
  purchaseOrderId: string
  payPrice: number
  payTime: string
  /** The vouchers' addresses, joined by ",". */
  agreementContent: string
  remark: string
  paySource: number
  /** Not a state, but the way of paying: one of `PAY_TYPE`. */
  status: number
}

/** A payment that was made. */
export interface Payrecord extends PayrecordFields {
  id: number
  /** The vouchers; only where one record is read. */
  imageList?: string[] | null
  sysUserName: string
  createTime: string
}

export interface PaymentForm {
  payPrice: Figure
  payTime: string
  agreementContent: string
  remark: string
}

export interface PaymentBody extends PaymentForm, PayeeAccount {
  payableId: Id
}

/** The form and the service run the same checks. */
export const paymentChecks = (form: PaymentForm, { balancePrice }: PayableFields): Check[] => [
  [toNumber(form.payPrice) > 0, '金额有误,付款金额不能小于0'],
  [toNumber(form.payPrice) <= toNumber(balancePrice), '付款金额不能大于剩余应付金额'],
  [form.payTime, '请选择付款日期'],
  [form.agreementContent, '请上传付款凭证'],
]
