import { APPROVAL } from '@common/approval'
import { BILL, BILL_EDITABLE, BILL_SENDABLE } from '@common/sales-bill'
import { salesTotals } from '@common/sales-line'
import { defineApproval } from '../approvals/rule'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { defineLines } from '../goods-lines/lines'
import type { settledTerms } from '../sales-orders/forms'
import type { DeliveredGoods } from '../sales-orders/records'

export const BILL_PATH = '/steel/capital/salesbill'
export const PURCHASE_BILL_PATH = '/steel/capital/purchasebill'

export interface BillFields {
  status: number
  examineStatus?: number | null
  /** The customer as it was when the bill was saved; its tax number finds its firm. */
  customerId: number
  customerName: string
  customerCode: string
  supplierName: string
  project: string
  remark: string
  totalWeight: number
  totalPrice: number
}

export type BillRecord = Owned<BillFields>

export interface BillLine extends DeliveredGoods, ReturnType<typeof settledTerms> {
  id: number | null
  /** The sales order's line that it bills. */
  salesLineId: number
}

export const bills = new FirmKind<BillFields>('salesBill', {
  label: '对账单',
  search: (bill) => [bill.id, bill.supplierName, bill.customerName, bill.sysUserName],
  ownSearch: (bill) => [bill.project],
})

const NOT_SENT = '对账单不在待确认状态'

export const billFlow = defineFlow(bills, {
  edit: { from: BILL_EDITABLE, refusal: '此订单当前状态不可修改' },
  send: { from: BILL_SENDABLE, to: BILL.sent, refusal: '此订单当前状态不可操作' },
  confirm: { from: [BILL.sent], to: BILL.confirmed, by: 'otherFirm', refusal: NOT_SENT },
  sendBack: { from: [BILL.sent], to: BILL.returned, by: 'otherFirm', refusal: NOT_SENT },
  // The seller notes the answer of a customer who is not on the service, and may recall any bill.
  noteConfirmed: { from: [BILL.sent], to: BILL.confirmed, refusal: NOT_SENT },
  recall: { from: [BILL.sent], to: BILL.returned, refusal: NOT_SENT },
})

export const billLines = defineLines(bills, {
  type: APPROVAL.salesBill,
  totals: (lines: BillLine[]) => salesTotals(lines),
  checkEditable: () => refuse('对账单的产品不能删除'),
})

export const billApproval = defineApproval({
  type: APPROVAL.salesBill,
  kind: bills,
  by: 'handler',
  submittedFrom: BILL_EDITABLE,
  running: BILL.inApproval,
  approved: BILL.approved,
  rejected: BILL.rejected,
  withdrawn: BILL.draft,
  modification: {
    from: BILL_SENDABLE,
    running: BILL.inModificationApproval,
    adopted: BILL.reopened,
  },
  summary: (bill) => ({
    customer: bill.customerName,
    weight: bill.totalWeight,
    price: bill.totalPrice,
  }),
})
