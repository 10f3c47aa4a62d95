import type { ExamineWait } from '@common/approval'
import type { Call, Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'

/** `taskFrom` of the approvals of business records. */
export const BUSINESS_RECORD = 1

/** The types that can be submitted, with their names in to-do lists and messages. */
export const TYPE_NAMES: Record<number, string> = {
  1: '合同',
  2: '采购订单',
  3: '销售订单',
  4: '付款申请',
  6: '发票申请',
  9: '对账单',
  13: '采购退补货',
  14: '采购退款',
  15: '采购冲抵',
  16: '核价单',
  19: '采购发票',
  20: '发货通知',
  23: '补充协议',
}

export const APPLICATION = { running: 1, approved: 2, rejected: 3, withdrawn: 4 }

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
export interface Task {
  examineType: number
  bissinessId: string
}

/** One submission of a record; its handler is the submitter. */
interface ApplicationFields extends Task {
  status: number
  recordId: number
  templateId: number
  /** Set where leave is asked to modify an approved record. */
  modification?: { reason: string; formerStatus: number }
  withdrawnBy?: number
}

/** One person's part in an application; its handler is that person. */
interface StepFields extends Omit<ExamineWait, 'id' | 'createTime'>, Task {
  bissinessId: string
  applicationId: number
  /** Counted from 0; a copy has none. */
  level?: number
  opinion?: string
}

export type Application = Owned<ApplicationFields>
export type Step = Owned<StepFields>

const taskKey = ({ examineType, bissinessId }: Task) => `${examineType}:${bissinessId}`

export const applications = new FirmKind<ApplicationFields>('application', {
  label: '审批',
  parent: (application) => application.recordId,
  key: taskKey,
})

export const steps = new FirmKind<StepFields>('step', {
  label: '审批任务',
  parent: (step) => step.applicationId,
  key: taskKey,
})

/** Narrows applications or steps to one record. Another firm's record has none. */
export const ofTask = (call: Call, task: Task) => ({ firm: call.firmId, key: taskKey(task) })

export const runningOn = (context: Context, record: { id: number }) =>
  applications.first(context, { parent: record.id, status: APPLICATION.running })

export const wasApproved = (context: Context, record: { id: number }) =>
  applications.count(context, { parent: record.id, status: APPLICATION.approved }) > 0

export const stepsOf = (context: Context, application: Application, ...status: number[]) =>
  steps.all(context, { parent: application.id, status: status.length ? status : undefined })
