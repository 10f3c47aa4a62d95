import { SUBMISSION } from '@common/approval'
import { isMember } from '../account/people'
import type { Call, Context } from '../core/call'
import { STEP, steps, stepsOf, submissions, type Step, type Submission } from './records'
import { approvalFlow, findSubject, modificationFlow, ownSubject, type Subject } from './rule'

type Outcome = 'approved' | 'rejected' | 'withdrawn'

const HOOKS = { approved: 'onApproved', rejected: 'onRejected', withdrawn: 'onWithdrawn' } as const
const MODIFICATION_HOOKS = {
  approved: 'onModificationAdopted',
  rejected: 'onModificationDropped',
  withdrawn: 'onModificationDropped',
} as const

const PENDING = [STEP.queued, STEP.waiting]

/** How the end of a submission changes its record. */
function changeOf(subject: Subject, { modification }: Submission, outcome: Outcome) {
  const flow = modification
    ? modificationFlow(subject, modification.formerStatus)
    : approvalFlow(subject)
  // Who asked for a modification stands in for the handler for as long as that takes.
  const isModified = modification ? outcome !== 'approved' : outcome === 'approved'
  const fields = { examineStatus: undefined, ...(isModified && { modifyUserId: undefined }) }
  return { flow, fields }
}

const hooksOf = ({ modification }: Submission) => (modification ? MODIFICATION_HOOKS : HOOKS)

/** Ends a submission and writes its outcome to the record. */
export function finish(call: Call, submission: Submission, outcome: Outcome) {
  const subject = ownSubject(call, submission)
  const { flow, fields } = changeOf(subject, submission, outcome)
  const record = flow.move(call, subject.record, outcome, fields)

  const endedBy = call.user.id
  const withdrawnBy = outcome === 'withdrawn' ? endedBy : undefined
  submissions.update(call, submission, { status: SUBMISSION[outcome], endedBy, withdrawnBy })
  for (const step of stepsOf(call, submission, ...PENDING)) {
    steps.update(call, step, { status: withdrawnBy ? STEP.withdrawn : STEP.rejectedByAnother })
  }
  subject.rule[hooksOf(submission)[outcome]]?.(call, record)
}

/** Those that wait, or would come to wait, for somebody who has left the firm. */
export const abandonedSteps = (context: Context, scope: { firm?: number; handler?: number } = {}) =>
  steps
    .all(context, { ...scope, status: PENDING })
    .filter(({ firmId, sysUserId }) => !isMember(context, firmId, sysUserId))

/** Takes the record back to where it can be submitted anew, without a caller who would ask for that. */
function takeBack(context: Context, submission: Submission) {
  const subject = findSubject(context, submission)
  if (!subject) return
  const { rule, record } = subject
  const { flow, fields } = changeOf(subject, submission, 'withdrawn')
  if (!flow.allows(record, 'withdrawn')) return
  flow.advance(context, record, 'withdrawn', fields)
  rule[hooksOf(submission).withdrawn]?.(context, rule.kind.get(context, record.id))
}

function withdrawFrom(context: Context, { applicationId, sysUserId: leaverId }: Step) {
  const submission = submissions.get(context, applicationId)
  // An earlier one of its steps may have ended it.
  if (submission.status !== SUBMISSION.running) return
  takeBack(context, submission)
  submissions.update(context, submission, { status: SUBMISSION.withdrawn, endedBy: leaverId })
  for (const step of stepsOf(context, submission, ...PENDING)) {
    const opinion = isMember(context, step.firmId, step.sysUserId) ? undefined : '已离开企业'
    steps.update(context, step, { status: STEP.withdrawn, opinion })
  }
}

export function withdrawAbandoned(context: Context, step: Step) {
  try {
    context.store.transaction(() => withdrawFrom(context, step))
  } catch (error) {
    // One record at fault must keep neither the others waiting nor the server from starting.
    console.error(`${step.typeStr} ${step.bissinessId} cannot be withdrawn:`, error)
  }
}
