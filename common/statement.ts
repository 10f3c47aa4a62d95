import type { Check } from './check'
import { INVOICING, INVOICING_EDITABLE } from './invoicing'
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
  /** That application, once there is one. */
  applyId?: number | null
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

/** What opens an invoice application again, and its statements with it, beside a mere request. */
const WAY_TO_REOPEN: Record<number, string> = {
  [INVOICING.inApproval]: '由经办人撤回审批',
  [INVOICING.underWay]: '发票作废后将“已开票金额”修改为0，再提交修改审核',
  [INVOICING.inModificationApproval]: '等待修改审批通过',
}

type Applied = Pick<StatementFields, 'applyStatus' | 'applyId'>

export function correctionCheck({ applyStatus, applyId }: Applied): Check {
  const status = applyStatus ?? INVOICING.draft
  const way = WAY_TO_REOPEN[status] ?? '提交修改审核'
  return [
    INVOICING_EDITABLE.includes(status),
    status === INVOICING.closed
      ? '该结算单已开票完成，不能再修改'
      : `该结算单已申请开票，请先在“开票记录”中打开发票申请${applyId ?? ''}，${way}`,
  ]
}

export const awaitsApplication = ({ invoiceStatus }: Pick<StatementFields, 'invoiceStatus'>) =>
  Number(invoiceStatus) === STATEMENT_INVOICING.notApplied
