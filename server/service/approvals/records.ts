import {
  SUBMISSION,
  APPROVAL,
  BUSINESS_RECORD,
  OFFICE_APPROVAL,
  OFFICE_FORM,
  type ApprovalType,
  type ExamineWait,
  type OfficeApprovalType,
} from '@common/approval'
import type { Call, Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'

/** The types that can be submitted, with their names in to-do lists and messages. */
export const TYPE_NAMES: Record<ApprovalType, string> = {
  [APPROVAL.contract]: '合同',
  [APPROVAL.purchaseOrder]: '采购订单',
  [APPROVAL.salesOrder]: '销售订单',
  [APPROVAL.paymentApplication]: '付款申请',
  [APPROVAL.invoiceApplication]: '发票申请',
  [APPROVAL.salesBill]: '对账单',
  [APPROVAL.purchaseReturn]: '采购退补货',
  [APPROVAL.refund]: '采购退款',
  [APPROVAL.offset]: '采购冲抵',
  [APPROVAL.priceCheck]: '核价单',
  [APPROVAL.purchaseInvoice]: '采购发票',
  [APPROVAL.shippingNotice]: '发货通知',
  [APPROVAL.agreement]: '补充协议',
}

/** They share the to-do list with the names above, so none may be the same. */
const OFFICE_TYPE_NAMES: Record<OfficeApprovalType, string> = {
  [OFFICE_APPROVAL.invoice]: '办公发票',
  [OFFICE_APPROVAL.payment]: '办公付款',
  [OFFICE_APPROVAL.expense]: '报销申请',
  [OFFICE_APPROVAL.seal]: '用章申请',
}

/** A type's number means something only together with its origin. */
export interface TaskType {
  taskFrom: number
  examineType: number
}

const NAMES_BY_ORIGIN = new Map<number, Record<number, string>>([
  [BUSINESS_RECORD, TYPE_NAMES],
  [OFFICE_FORM, OFFICE_TYPE_NAMES],
])

export const typeName = ({ taskFrom, examineType }: TaskType) =>
  NAMES_BY_ORIGIN.get(taskFrom)?.[examineType]

/** Who decides, as user ids. The levels decide one after another, and all of a level must adopt. */
export interface Chain {
  levels: number[][]
  copies: number[]
}

/** A chain from a form, with the names that stand there. */
export interface SentChain extends Chain {
  shownNames?: ReadonlyMap<number, string>
}

/** Steps that are `queued` behind an earlier level, or `withdrawn`, are in no to-do list. */
export const STEP = {
  queued: 0,
  waiting: 1,
  adopted: 2,
  rejected: 3,
  rejectedByAnother: 4,
  copied: 5,
  withdrawn: 6,
}

/** How calls name the record that an approval is about. */
export interface Task extends TaskType {
  bissinessId: string
}

/** One submission of a record; its handler is the submitter. */
interface SubmissionFields extends Task {
  status: number
  recordId: number
  /** Absent where the record brought its own chain. */
  templateId?: number
  /** Set where leave is asked to modify an approved record. */
  modification?: { reason: string; formerStatus: number }
  /** Who took the last step; absent on old ones, and while it runs. */
  endedBy?: number
  withdrawnBy?: number
}

/** One person's part in a submission; its handler is that person. */
interface StepFields extends Omit<ExamineWait, 'id' | 'createTime' | keyof Task>, Task {
  /** The submission's id. Elsewhere an application is one for payment or for an invoice. */
  applicationId: number
  /** Counted from 0; a copy has none. */
  level?: number
  opinion?: string
}

export type Submission = Owned<SubmissionFields>
export type Step = Owned<StepFields>

export const submissions = new FirmKind<SubmissionFields>('application', {
  label: '审批',
  indexes: ['recordId', 'bissinessId'],
})

export const steps = new FirmKind<StepFields>('step', {
  label: '审批任务',
  indexes: ['applicationId', 'bissinessId'],
})

/** Narrows submissions or steps to one record. Another firm's record has none. */
export const ofTask = (call: Call, { taskFrom, examineType, bissinessId }: Task) => ({
  firm: call.firmId,
  taskFrom,
  examineType,
  bissinessId,
})

/** Whether the caller has submitted the record, decides on it, or was sent a copy. */
export function isInvolved(call: Call, task: Task) {
  const own = { ...ofTask(call, task), handler: call.user.id }
  return submissions.count(call, own) + steps.count(call, own) > 0
}

export const runningOn = (context: Context, record: { id: number }) =>
  submissions.first(context, { recordId: record.id, status: SUBMISSION.running })

export const wasApproved = (context: Context, record: { id: number }) =>
  submissions.count(context, { recordId: record.id, status: SUBMISSION.approved }) > 0

export const stepsOf = (context: Context, submission: Submission, ...status: number[]) =>
  steps.all(context, { applicationId: submission.id, status: status.length ? status : undefined })
