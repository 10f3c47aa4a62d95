import { BUSINESS_RECORD } from '@common/approval'
import type { Call, Context } from '../core/call'
import { defineFlow } from '../core/flow'
import type { FirmKind, Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { refuseTakenBack } from '../core/taken-back'
import type { Step, Task } from './records'

export interface Approvable {
  status: number
  /** 0 while a modification approval runs; absent at all other times. */
  examineStatus?: number | null
}

type Actor = 'handler' | 'firm'

interface Summary {
  /** The counterparty, the plan, or the matter of an office form. */
  customer: string
  weight?: number
  price?: number
}

/**
 * How approval moves the records of one kind. Hooks get the record in its new state; they run in
 * the call's transaction and may refuse.
 */
export interface ApprovalRule<Fields extends Approvable = Approvable> {
  /** `OFFICE_FORM` for an office form; a business record leaves it out. */
  taskFrom?: number
  /** Two kinds may share a type. */
  type: number
  kind: FirmKind<Fields>
  /** Who may submit and withdraw. */
  by: Actor | ((record: Owned<Fields>) => Actor)
  submittedFrom: number[]
  running: number
  approved: number
  rejected: number
  withdrawn: number
  /** Anyone of the firm may ask to reopen it. Rejected or withdrawn, it returns to its state. */
  modification?: { from: number[]; running: number; adopted: number }
  /** The record's `bissinessId` where that is more than its id: ids joined by ",", its own last. */
  key?(record: Owned<Fields>): string
  /** What to-do lists and messages tell of the record: whom or what it is about, and how much. */
  summary(record: Owned<Fields>, context: Context): Summary
  onSubmitted?(call: Call, record: Owned<Fields>): void
  onApproved?(call: Call, record: Owned<Fields>): void
  onRejected?(call: Call, record: Owned<Fields>): void
  /** Also where an approver has left the firm, so there may be no caller. */
  onWithdrawn?(context: Context, record: Owned<Fields>): void
  onModificationRequested?(call: Call, record: Owned<Fields>): void
  onModificationAdopted?(call: Call, record: Owned<Fields>): void
  /** The request was rejected or withdrawn. */
  onModificationDropped?(context: Context, record: Owned<Fields>): void
}

/** A row of an area's `approvals`; its hooks see the records in the type of its `kind`. */
export const defineApproval = <Fields extends Approvable>(rule: ApprovalRule<Fields>) =>
  rule as unknown as ApprovalRule

/** A record under approval, with the rule of its kind. */
export interface Subject {
  rule: ApprovalRule
  record: Owned<Approvable>
}

/** Some name their record with the one that it belongs to before it. */
const recordIdIn = ({ bissinessId }: Task) => bissinessId.split(',').at(-1)

/** The record that a task names, whichever firm's it is. */
export function findSubject(context: Context, task: Task): Subject | undefined {
  const id = recordIdIn(task)
  const rules = context.areas.flatMap((area) => area.approvals ?? []) as ApprovalRule[]
  for (const rule of rules) {
    const { taskFrom = BUSINESS_RECORD, type } = rule
    const record =
      taskFrom === task.taskFrom && type === task.examineType && rule.kind.find(context, id)
    if (record && (rule.key?.(record) ?? String(record.id)) === task.bissinessId) {
      return { rule, record }
    }
  }
}

/** A record's approval as people call it, such as "采购订单审批（杭州…有限公司）". */
export function titleOf(context: Context, step: Step, subject = findSubject(context, step)) {
  const about = subject?.rule.summary(subject.record, context).customer
  return about ? `${step.typeStr}（${about}）` : step.typeStr
}

export function ownSubject(call: Call, task: Task): Subject {
  const subject = findSubject(call, task)
  if (subject?.record.firmId === call.firmId) return subject
  refuseTakenBack(call, recordIdIn(task), { label: '单据' })
  return refuse('单据不存在或无权查看')
}

const actorOf = ({ rule: { by }, record }: Subject) => (typeof by === 'function' ? by(record) : by)

export function approvalFlow(subject: Subject) {
  const { kind, submittedFrom, running, approved, rejected, withdrawn } = subject.rule
  const by = actorOf(subject)
  return defineFlow(kind, {
    submit: { from: submittedFrom, to: running, by },
    approved: { from: [running], to: approved },
    rejected: { from: [running], to: rejected },
    withdrawn: { from: [running], to: withdrawn, by },
  })
}

export function modificationFlow(subject: Subject, formerStatus: number) {
  const { kind, modification } = subject.rule
  const { from, running, adopted } = modification ?? refuse(`${kind.label}不能申请修改`)
  return defineFlow(kind, {
    submit: { from, to: running },
    approved: { from: [running], to: adopted },
    rejected: { from: [running], to: formerStatus },
    withdrawn: { from: [running], to: formerStatus, by: actorOf(subject) },
  })
}
