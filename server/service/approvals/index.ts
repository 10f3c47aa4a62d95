import { z } from 'zod'
import { BUSINESS_RECORD, OFFICE_FORM } from '@common/approval'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import type { Dictionary } from '../core/dictionary'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { filterNumber, listPage } from '../core/resource'
import { get, post } from '../core/route'
import { abandonedSteps, withdrawAbandoned } from './ending'
import { decide, forgetApprovals, requestModification, submit, withdraw } from './engine'
import {
  submissions,
  isInvolved,
  ofTask,
  STEP,
  steps,
  type Step,
  type Task,
  type TaskType,
} from './records'
import { titleOf } from './rule'
import { seedTemplates } from './seed'
import { showTemplate, templatesOf } from './templates'
import { showSubmission, showRound } from './timeline'

const LISTED_STEPS: Dictionary = [
  [STEP.waiting, '待审批', 'warning'],
  [STEP.adopted, '已通过', 'success'],
  [STEP.rejected, '已驳回', 'danger'],
  [STEP.rejectedByAnother, '他人驳回', 'danger'],
  [STEP.copied, '抄送', 'info'],
]

const body = z.object({
  taskFrom: field.id,
  approvalTempId: field.id,
  waitId: field.id,
  /** The notice on whose card the decision is made. A notice has the id of its step. */
  imWaitId: field.id,
  text: field.text,
  examineText: field.text,
})
const bodyOf = (call: Call) => parse(body, call.input)

const typeOf = (call: Call, typeField: string): TaskType => ({
  taskFrom: bodyOf(call).taskFrom ?? BUSINESS_RECORD,
  examineType: Number(call.input[typeField]),
})

/** Each call has its own names for the type and the id. */
const taskOf = (call: Call, typeField = 'examineType', idField = 'bissinessId'): Task => ({
  ...typeOf(call, typeField),
  bissinessId: parse(field.text, call.input[idField]),
})

const mine = (call: Call) => ({ firm: call.firmId, handler: call.user.id })

const decision = (verdict: 'adopted' | 'rejected') => (call: Call) => {
  const { waitId, imWaitId, text } = bodyOf(call)
  if (imWaitId && imWaitId !== waitId) refuse('该消息已过期，请查看最新的审批消息')
  decide(call, waitId, verdict, text)
}

const withdrawal = (call: Call) => withdraw(call, taskOf(call, 'bissType', 'bissId'))

/** Business records and office forms have a call each, with replies of their own shape. */
const timeline =
  (taskFrom: number, show: typeof showRound | typeof showSubmission) => (call: Call) => {
    const task = { ...taskOf(call, 'type', 'id'), taskFrom }
    if (taskFrom === OFFICE_FORM && !isInvolved(call, task)) return []
    return submissions.all(call, ofTask(call, task)).map((submission) => show(call, submission))
  }

function listSteps(call: Call) {
  const wanted = filterNumber(call.input.status)
  const status = LISTED_STEPS.map(([value]) => Number(value)).filter(
    (value) => value === (wanted ?? value),
  )
  const row = (step: Step) => ({ ...step, typeStr: titleOf(call, step) })
  return listPage(call, steps, { ...mine(call), status }, { row })
}

/**
 * Takes records through approval, of any kind that declares itself with `defineApproval`. The type
 * of an approval counts only together with its `taskFrom`: a business record is submitted under a
 * template, an office form with the approvers that its body names. A firm without templates of its
 * own gets `defaultTemplates`.
 */
export const approvalsArea: Area = {
  name: 'approvals',
  routes: [
    post('/oa/oa/config/getApprovalByBis', (call) => {
      const templates = templatesOf(call, typeOf(call, 'typeId'))
      return { temp: templates.map((template) => showTemplate(call, template)) }
    }),
    post('/oa/oa/task/submitTask', (call) =>
      submit(call, taskOf(call), bodyOf(call).approvalTempId),
    ),
    post('/oa/oa/task/submitTaskBack', (call) =>
      requestModification(call, taskOf(call), bodyOf(call).examineText),
    ),
    post('/oa/oa/task/hasExamineWait', (call) => {
      const query = { ...ofTask(call, taskOf(call)), ...mine(call), status: STEP.waiting }
      return { waitId: steps.first(call, query)?.id ?? null }
    }),
    post('/oa/oa/task/adoptTask', decision('adopted')),
    post('/oa/oa/task/rejectTask', decision('rejected')),
    post('/oa/oa/task/cancelTask', withdrawal),
    post('/steel/steel/approvalconfig/approvalCancel', withdrawal),
    post('/steel/steel/common/getWorkTimeline', timeline(BUSINESS_RECORD, showSubmission), {
      isUpkeep: true,
    }),
    post('/oa/oa/task/getWorkTimeline', timeline(OFFICE_FORM, showRound), { isUpkeep: true }),
    get('/oa/oa/examinewait/list', listSteps),
  ],
  dictionaries: { examine_wait_status: LISTED_STEPS },
  counters: (call) => ({ DSPCount: steps.count(call, { ...mine(call), status: STEP.waiting }) }),
  onRemoved: forgetApprovals,
  /** Until this was done when somebody leaves, records waited for them for ever. */
  reference(context) {
    for (const step of abandonedSteps(context)) withdrawAbandoned(context, step)
  },
  seed: seedTemplates,
}
