import { users } from '../account/people'
import type { Call, Context } from '../core/call'
import { refuse } from '../core/reply'
import { tellApprover } from './notice'
import {
  APPLICATION,
  applications,
  BUSINESS_RECORD,
  ofTask,
  runningOn,
  STEP,
  steps,
  stepsOf,
  TYPE_NAMES,
  type Application,
  type Task,
} from './records'
import { approvalFlow, modificationFlow, ownSubject } from './rule'
import { templatesOf, type Template } from './templates'

type Outcome = 'approved' | 'rejected' | 'withdrawn'

/** Why a step that is not waiting cannot be decided. */
const NOT_WAITING: Record<number, string> = {
  [STEP.queued]: '尚未轮到您审批',
  [STEP.adopted]: '您已通过该审批',
  [STEP.rejected]: '您已驳回该审批',
  [STEP.rejectedByAnother]: '该审批已被他人驳回',
  [STEP.copied]: '抄送人无需审批',
  [STEP.withdrawn]: '该审批已被撤回',
}

export function submit(call: Call, task: Task, templateId: number | null) {
  const subject = ownSubject(call, task)
  const template =
    templatesOf(call, task.examineType).find(({ id }) => id === templateId) ??
    refuse('请选择审批模板')
  const record = approvalFlow(subject).move(call, subject.record, 'submit')
  subject.rule.onSubmitted?.(call, record)
  start(call, { ...task, recordId: record.id }, template)
}

/** Those who approved the record decide whether it may be changed. */
export function requestModification(call: Call, task: Task, reason: string) {
  const subject = ownSubject(call, task)
  const formerStatus = subject.record.status
  const flow = modificationFlow(subject, formerStatus)
  const record = flow.move(call, subject.record, 'submit', { examineStatus: 0 })

  const last = applications.first(call, ofTask(call, task), { descending: true })
  const templates = templatesOf(call, task.examineType)
  const template = templates.find(({ id }) => id === last?.templateId) ?? templates[0]
  start(call, { ...task, recordId: record.id, modification: { reason, formerStatus } }, template)
}

export function decide(call: Call, waitId: unknown, verdict: 'adopted' | 'rejected', opinion = '') {
  const step = steps.own(call, waitId)
  if (step.sysUserId !== call.user.id) refuse('您不是该审批的审批人')
  if (step.status !== STEP.waiting) refuse(NOT_WAITING[step.status])
  steps.update(call, step, { status: STEP[verdict], opinion })

  const application = applications.get(call, step.applicationId)
  if (verdict === 'rejected') finish(call, application, 'rejected')
  else if (!stepsOf(call, application, STEP.waiting).length) openNextLevel(call, application)
}

export function withdraw(call: Call, task: Task) {
  const application = runningOn(call, ownSubject(call, task).record)
  finish(call, application ?? refuse('当前没有进行中的审批'), 'withdrawn')
}

/** A deleted record leaves nothing in anybody's to-do list. */
export function forgetApprovals(context: Context, recordId: number) {
  for (const application of applications.all(context, { parent: recordId })) {
    steps.removeAll(context, { parent: application.id })
    applications.remove(context, application)
  }
}

function start(
  call: Call,
  about: Task & Pick<Application, 'recordId' | 'modification'>,
  template: Template,
) {
  const { examineType, bissinessId, recordId, modification } = about
  if (runningOn(call, { id: recordId })) refuse('该单据正在审批中')
  const status = APPLICATION.running
  const application = applications.create(call, { ...about, status, templateId: template.id })

  const addStep = (userId: number, status: number, level?: number) =>
    steps.insert(call, {
      status,
      level,
      examineType,
      bissinessId,
      taskFrom: BUSINESS_RECORD,
      applicationId: application.id,
      typeStr: TYPE_NAMES[examineType] + (modification ? '修改审批' : '审批'),
      bissinessUserName: call.user.nickName,
      firmId: call.firmId,
      sysUserId: userId,
      sysUserName: users.get(call, userId).nickName,
    })
  template.levels.forEach((userIds, level) => {
    for (const userId of userIds) addStep(userId, STEP.queued, level)
  })
  for (const userId of template.copies) addStep(userId, STEP.copied)
  openNextLevel(call, application)
}

function openNextLevel(call: Call, application: Application) {
  const queued = stepsOf(call, application, STEP.queued)
  if (!queued.length) return finish(call, application, 'approved')
  for (const step of queued.filter(({ level }) => level === queued[0].level)) {
    tellApprover(call, steps.update(call, step, { status: STEP.waiting }))
  }
}

/** Ends an application and writes its outcome to the record. */
function finish(call: Call, application: Application, outcome: Outcome) {
  const subject = ownSubject(call, application)
  const { modification } = application
  const flow = modification
    ? modificationFlow(subject, modification.formerStatus)
    : approvalFlow(subject)
  const record = flow.move(call, subject.record, outcome, { examineStatus: undefined })
  close(call, application, outcome)
  if (outcome === 'approved' && !modification) subject.rule.onApproved?.(call, record)
}

function close(call: Call, application: Application, outcome: Outcome) {
  const withdrawnBy = outcome === 'withdrawn' ? call.user.id : undefined
  applications.update(call, application, { status: APPLICATION[outcome], withdrawnBy })
  for (const step of stepsOf(call, application, STEP.queued, STEP.waiting)) {
    steps.update(call, step, { status: withdrawnBy ? STEP.withdrawn : STEP.rejectedByAnother })
  }
}
