import type { Check } from './check'
import { toNumber, type Figure } from './decimal'
import { splitFiles } from './files'
import type { Id } from './protocol'

/** How much of a receivable has come in. Its statement is in the same state. */
export const RECEIVABLE = { unpaid: 1, partlyPaid: 2, paid: 3 } as const

/** The states that take a receipt. */
export const RECEIVABLE_OPEN: number[] = [RECEIVABLE.unpaid, RECEIVABLE.partlyPaid]

/** What a customer owes on one statement. Amounts are in yuan. */
export interface ReceivableFields {
  /** Dictionary "receivable_money_status". */
  status: number
  /** Dictionary "capital_receivable_type". */
  bissinessType: number
  customerId: number
  customerName: string
  tenantId: number
  statementId: number
  project: string
  totalPrice: number
  /** The receipts, less what was refunded. */
  receivedPrice: number
  /** Below 0 when more was received than is owed. */
  balancePrice: number
  /** The interest that came with the receipts; it is no part of the balance. */
  otherAmount: number
  /** Above 0, a refund is offered whatever the balance. */
  finishNumber: number
}

export interface Receivable extends ReceivableFields {
  id: number
  sysUserName: string
  createTime: string
}

export interface ReceiptForm {
  receivableId: Id
  receivePrice: Figure
  /** The day. */
  receiveTime: string
  /** One of the firm's own accounts. */
  receiveBankId: Id | null
  /** The vouchers. */
  agreementContent: string
  /** Interest on a price difference, and the note on it. */
  otherAmount: Figure
  remark1: string
  remark: string
}

/** Money that was received against a receivable; below 0 where it went back to the customer. */
export interface ReceiptFields extends ReceiptForm {
  receivableId: number
  receivePrice: number
  otherAmount: number
  /** How it went back. */
  payType?: number | null
  /** The account as it was on that day. */
  receiveName: string
  receiveBankName: string
  receiveBankDeposit: string
  receiveBankNum: string
  bissinessType: number
  statementId: number
  customerName: string
  project: string
}

export interface Receipt extends ReceiptFields {
  id: number
  sysUserName: string
  createTime: string
}

export const receiptChecks = (form: Omit<ReceiptForm, 'receivableId'>): Check[] => [
  [form.receiveBankId, '请选择收款账号'],
  [toNumber(form.receivePrice) > 0, '金额有误,收款金额不能小于0'],
  [form.receiveTime, '请选择收款日期'],
  [!form.otherAmount || form.remark1, '请输入价差利息备注信息'],
  [splitFiles(form.agreementContent).length, '请上传收款凭证'],
]
