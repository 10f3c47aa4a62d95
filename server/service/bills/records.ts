/*
 * Sets out what a bill and its lines store and the rules under which they change. billFlow says
 * from which states a step may start and which firm takes it, billApproval moves the status while
 * a bill is being approved or its modification is asked for, and billLines derives the bill's
 * totals from its lines. Lines point back to sales lines, which is how a removed line frees what
 * it had billed.
 */
import { APPROVAL } from '@common/approval'
import { joinedOnce } from '@common/loose'
import { BILL, BILL_EDITABLE, BILL_SENDABLE, billSubmitChecks } from '@common/sales-bill'
import { salesTotals } from '@common/sales-line'
import { lockedByApproval } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { defineLines } from '../goods-lines/lines'
import type { Exchanged } from '../partners/sending'
import { releaseLine } from '../sales-orders/billing'
import type { settledTerms } from '../sales-orders/forms'
import { salesOrders, soldLineById, type DeliveredGoods } from '../sales-orders/records'

export const BILL_PATH = '/steel/capital/salesbill'
export const PURCHASE_BILL_PATH = '/steel/capital/purchasebill'

interface BillFields extends Exchanged {
  status: number
  /**
   * sharedView leaves this out and billView adds it, so it is for the selling firm.
   */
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
  isEmpty?: boolean
  confirmFirmName?: string
  confirmUserName?: string
}

export type BillRecord = Owned<BillFields>

export interface BillLine extends DeliveredGoods, ReturnType<typeof settledTerms> {
  /**
   * Null for a line that isn't stored yet, as addBill builds it.
   */
  id: number | null
  /** The sales order's line that it bills. */
  salesLineId: number
}

export const bills = new FirmKind<BillFields>('salesBill', {
  label: '对账单',
  indexes: ['isEmpty'],
  // A bill stored without the flag, as addBill first creates it, counts as not empty.
  computed: ({ isEmpty = false }) => ({ isEmpty }),
  search: (bill) => [bill.id, bill.sysUserName],
  // The two firms search by different names: the seller by its customer, the other firm by its
  // supplier.
  ownSearch: (bill) => [bill.customerName, bill.project],
  otherSearch: (bill) => [bill.supplierName],
})

const LOCKED: Record<number, string> = {
  [BILL.sent]: '对账单已发送给客户，请先在“操作”中点击“退回”，再提交修改审核',
  [BILL.confirmed]: '对账单已确认，请在“结算单”中修改',
}

export const billFlow = defineFlow(bills, {
  edit: {
    from: BILL_EDITABLE,
    // A status without an entry in LOCKED gets the general message about a running approval.
    refusal: ({ status }) => LOCKED[status] ?? lockedByApproval(bills.label),
  },
  send: { from: BILL_SENDABLE, to: BILL.sent, refusal: '此订单当前状态不可操作' },
  confirm: { from: [BILL.sent], to: BILL.confirmed, by: 'otherFirm' },
  sendBack: { from: [BILL.sent], to: BILL.returned, by: 'otherFirm' },
  // The seller may confirm for a customer who doesn't answer, and recall what isn't confirmed yet.
  noteConfirmed: { from: [BILL.sent], to: BILL.confirmed },
  recall: { from: [BILL.sent], to: BILL.returned },
})

/** The projects of the sales orders that the lines come from, in one text. */
function projectsOf(context: Context, lines: BillLine[]) {
  // The set keeps an order from being read once per line: lines of orders 7, 7 and 9 lead to two
  // lookups of a project.
  const orderIds = new Set(lines.map((line) => soldLineById(context, line.salesLineId).bissinessId))
  const projects = [...orderIds].map((id) => salesOrders.get(context, id).project)
  return joinedOnce(projects, '、')
}

export const billLines = defineLines(bills, {
  type: APPROVAL.salesBill,
  totals: (lines: BillLine[], context) => ({
    ...salesTotals(lines),
    isEmpty: !lines.length,
    project: projectsOf(context, lines),
  }),
  // Line changes obey the same rule as editBill, so a bill that may not be edited can't lose lines
  // either.
  checkEditable: (call, bill) => billFlow.check(call, bill, 'edit'),
  // Without this the sold line would stay marked as billed although its bill no longer lists it.
  onRemoved: (context, line) => releaseLine(context, line.salesLineId),
})

/**
 * A bill has two ways through approval. A submitted one ends as approved or rejected, or as a
 * draft when withdrawn. One that could be sent asks for a modification instead, and becomes
 * reopened once that is adopted.
 */
export const billApproval = defineApproval({
  type: APPROVAL.salesBill,
  kind: bills,
  by: 'firm',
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
  // Checks the stored lines, not what a request carries.
  onSubmitted: (call, bill) => insist(billSubmitChecks({ itemList: billLines.of(call, bill) })),
})
