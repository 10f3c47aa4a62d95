/*
 * Runs an approval from submission to its end. Each way in moves the record through its flow
 * first, then `start` stores the submission with its steps and `openNextLevel` lets the first
 * level decide. `decide` settles one step at a time: a rejection ends the submission at once,
 * while the last adoption of a level opens the next, or approves the record when none is left.
 * Progress is read from the statuses of the steps alone, so those must be written before the next
 * move is worked out.
 */
import { SUBMISSION, UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import { isYes } from '@common/flag'
import { colleagueFinder, users } from '../account/people'
import type { Call, Context } from '../core/call'
import { refuse } from '../core/reply'
import { finish } from './ending'
import {
  submissions,
  ofTask,
  runningOn,
  STEP,
  steps,
  stepsOf,
  typeName,
  type Submission,
  type Chain,
  type SentChain,
  type Task,
} from './records'
import { approvalFlow, modificationFlow, ownSubject } from './rule'
import { templatesOf } from './templates'

/** Why a step that is not waiting cannot be decided. */
const NOT_WAITING: Record<number, string> = {
  [STEP.queued]: '尚未轮到您审批',
  [STEP.adopted]: '您已通过该审批',
  [STEP.rejected]: '您已驳回该审批',
  [STEP.rejectedByAnother]: '该审批已被他人驳回',
  [STEP.copied]: '抄送人无需审批',
  [STEP.withdrawn]: '该审批已被撤回',
}

/** Submits a record under one of its firm's templates. */
export function submit(call: Call, task: Task, templateId: number | null) {
  ownSubject(call, task)
  const template =
    templatesOf(call, task).find(({ id }) => id === templateId) ?? refuse('请选择审批模板')
  // The template serves as the chain itself; its id is kept so that a later request for
  // modification can go to the same template.
  submitTo(call, task, template, template.id)
}

/** A chain from outside, without empty levels and repeats. It may name colleagues only. */
export function checkedChain(call: Call, { shownNames, ...chain }: SentChain): Chain {
  const colleague = colleagueFinder(call, call.firmId)
  const find = (userId: number) => colleague(userId, shownNames?.get(userId))
  // [[3, 3], [], [5]] becomes [[3], [5]]. Repeats go only within a level, so somebody named in two
  // levels decides twice.
  const levels = chain.levels.filter((level) => level.length).map((level) => [...new Set(level)])
  const copies = [...new Set(chain.copies)]
  // Without this, a submission with no approver would count as approved as soon as it starts.
  if (!levels.length) refuse('请选择审批人')
  // Looked up for the check alone: unlike approvers, people who get a copy need no `isAuth`.
  copies.forEach(find)
  for (const { isAuth, nickName } of levels.flat().map(find)) {
    if (!isYes(isAuth)) refuse(`${nickName}尚未实名认证，不能审批`)
  }
  return { levels, copies }
}

/** Submits a record to the approvers that its body names, as an office form does when it is saved. */
export const submitWithChain = (call: Call, task: Task, chain: SentChain) =>
  submitTo(call, task, checkedChain(call, chain))

function submitTo(call: Call, task: Task, chain: Chain, templateId?: number) {
  const subject = ownSubject(call, task)
  call.basis.add(subject.record.id)
  const record = approvalFlow(subject).move(call, subject.record, 'submit')
  subject.rule.onSubmitted?.(call, record)
  start(call, { ...task, recordId: record.id, templateId }, chain)
}

/** Those who approved the record decide whether it may be changed. */
export function requestModification(call: Call, task: Task, reason: string) {
  const subject = ownSubject(call, task)
  // Read before the move changes it: the submission keeps this status, and `finish` needs it to
  // pick the same flow again.
  const formerStatus = subject.record.status
  const flow = modificationFlow(subject, formerStatus)
  const record = flow.move(call, subject.record, 'submit', {
    examineStatus: UNDER_MODIFICATION_APPROVAL,
    modifyUserId: call.user.id,
  })
  subject.rule.onModificationRequested?.(call, record)

  // Must come before `start`, whose new submission would otherwise be among those searched. A
  // record last sent with its own chain has no template id, so the firm's first template is used.
  const last = submissions.first(call, ofTask(call, task), { descending: true })
  const templates = templatesOf(call, task)
  const template = templates.find(({ id }) => id === last?.templateId) ?? templates[0]
  const modification = { reason, formerStatus }
  start(call, { ...task, recordId: record.id, templateId: template.id, modification }, template)
}

export function decide(call: Call, waitId: unknown, verdict: 'adopted' | 'rejected', opinion = '') {
  const step = steps.own(call, waitId)
  if (step.sysUserId !== call.user.id) refuse('您不是该审批的审批人')
  if (step.status !== STEP.waiting) refuse(NOT_WAITING[step.status])
  steps.update(call, step, { status: STEP[verdict], opinion })

  const submission = submissions.get(call, step.applicationId)
  // The page may have read the record before it was submitted anew, and the step after that.
  call.basis.add(submission.recordId)
  // The step was updated above, so it no longer counts as waiting here, and `finish` does not mark
  // it as rejected by another.
  if (verdict === 'rejected') finish(call, submission, 'rejected')
  else if (!stepsOf(call, submission, STEP.waiting).length) openNextLevel(call, submission)
}

export function withdraw(call: Call, task: Task) {
  const submission = runningOn(call, ownSubject(call, task).record)
  finish(call, submission ?? refuse('审批已结束，不能撤回'), 'withdrawn')
}

/** A deleted record leaves nothing in anybody's to-do list. */
export function forgetApprovals(context: Context, recordId: number) {
  for (const submission of submissions.all(context, { recordId })) {
    steps.removeAll(context, { applicationId: submission.id })
    submissions.remove(context, submission)
  }
}

function start(
  call: Call,
  about: Task & Pick<Submission, 'recordId' | 'templateId' | 'modification'>,
  chain: Chain,
) {
  const { taskFrom, examineType, bissinessId, recordId, modification } = about
  // `runningOn` returns a single submission, so a record may have only one running.
  if (runningOn(call, { id: recordId })) refuse('该单据正在审批中')
  const status = SUBMISSION.running
  const submission = submissions.create(call, { ...about, status })

  const addStep = (userId: number, status: number, level?: number) =>
    steps.insert(call, {
      status,
      level,
      examineType,
      bissinessId,
      taskFrom,
      applicationId: submission.id,
      typeStr: typeName(about) + (modification ? '修改审批' : '审批'),
      bissinessUserName: call.user.nickName,
      firmId: call.firmId,
      sysUserId: userId,
      sysUserName: users.get(call, userId).nickName,
    })
  // Every level starts out queued, numbered by its position; the call at the end turns the first
  // to waiting.
  chain.levels.forEach((userIds, level) => {
    for (const userId of userIds) addStep(userId, STEP.queued, level)
  })
  for (const userId of chain.copies) addStep(userId, STEP.copied)
  openNextLevel(call, submission)
}

/**
 * Call this only when no step is waiting. With levels [[3], [5, 8]], user 3 waits first, then 5
 * and 8 together; once both adopt, nothing is queued and the submission is approved. The first
 * queued step sets the level, which relies on steps coming back in the order they were inserted.
 */
function openNextLevel(call: Call, submission: Submission) {
  const queued = stepsOf(call, submission, STEP.queued)
  if (!queued.length) return finish(call, submission, 'approved')
  for (const step of queued.filter(({ level }) => level === queued[0].level)) {
    steps.update(call, step, { status: STEP.waiting })
  }
}
