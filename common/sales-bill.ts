import type { Check } from './check'
import type { Figure } from './decimal'
import type { SalesLine } from './sales-line'

/** The states of a bill. Once it is sent, the customer's firm sees it as its purchase bill. */
export const BILL = {
  draft: 1,
  inApproval: 2,
  approved: 3,
  rejected: 4,
  sent: 5,
  confirmed: 6,
  returned: 7,
  inModificationApproval: 8,
  reopened: 10,
} as const

export const BILL_EDITABLE: number[] = [BILL.draft, BILL.rejected, BILL.reopened]
export const BILL_IN_APPROVAL: number[] = [BILL.inApproval, BILL.inModificationApproval]
/** May be sent to the customer, or reopened by a modification approval. */
export const BILL_SENDABLE: number[] = [BILL.approved, BILL.returned]
/** All that the customer's firm sees of a bill's life. */
export const BILL_WITH_CUSTOMER: number[] = [BILL.sent, BILL.confirmed, BILL.returned]

export interface BillRow {
  id: number
  /** Dictionary "sales_bill_status". */
  status: number
  supplierName: string
  customerName: string
  totalWeight: Figure
  totalPrice: Figure
  sysUserId?: number | null
  sysUserName: string
  createTime: string
}

export interface Bill extends BillRow {
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  remark?: string | null
  /** The attachments of a purchase bill. */
  fileAdderss?: string | null
  /** Who has confirmed it: the seller may, where its customer doesn't answer. */
  confirmFirmName?: string | null
  confirmUserName?: string | null
  itemList: SalesLine[]
}

/** What the service prepares from sales orders: all their lines, of which the user checks some. */
export interface BillDraft extends Pick<Bill, 'supplierName' | 'customerName' | 'remark'> {
  uuid?: string
  itemList: (SalesLine & { checked?: boolean })[]
}

/** What must hold before a bill is submitted. */
export const billSubmitChecks = ({ itemList }: Pick<Bill, 'itemList'>): Check[] => [
  [itemList?.length, '对账单没有产品，不能提交'],
]
