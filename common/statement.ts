import type { Check } from './check'
import { INVOICING_EDITABLE } from './invoicing'
import type { SalesLine } from './sales-line'

/** Whether invoices have been applied for. */
export const STATEMENT_INVOICING = { notApplied: 1, applied: 2 } as const

/** The `bissinessType` of a statement's goods lines. */
export const STATEMENT_LINES = 5

/** The settled account of a bill that the customer has confirmed. Amounts are in yuan. */
export interface StatementFields {
  /** Dictionary "capital_statement_status": the state of its receivable. */
  status: number
  /** Dictionary "statement_invoice_status". */
  invoiceStatus: number
  customerName: string
  supplierName: string
  project: string
  totalWeight: number
  totalPrice: number
  receivedPrice: number
  /** These three are 0 until the statement is analysed, and again once its lines or their cost change. */
  totalPurchasePrice: number
  totalSalesPrice: number
  totalProfitPrice: number
  /** The state of its invoice application; its lines can be corrected until that is submitted. */
  applyStatus?: number | null
}

export interface StatementRow extends StatementFields {
  id: number
  sysUserId?: number | null
  sysUserName: string
  createTime: string
}

export interface Statement extends StatementRow {
  itemList: SalesLine[]
}

export const correctionCheck = ({ applyStatus }: Pick<StatementFields, 'applyStatus'>): Check => [
  applyStatus == null || INVOICING_EDITABLE.includes(applyStatus),
  '该结算单的发票申请已提交审核，请先在“开票记录”中打开该申请，撤回审批或提交修改审核',
]

export const awaitsApplication = ({ invoiceStatus }: Pick<StatementFields, 'invoiceStatus'>) =>
  Number(invoiceStatus) === STATEMENT_INVOICING.notApplied
