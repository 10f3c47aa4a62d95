import { BUSINESS_RECORD } from '@common/approval'
import { users } from '../account/people'
import type { Demo } from '../core/demo'
import { refuse } from '../core/reply'
import { runningOn, STEP, stepsOf } from './records'
import { findSubject } from './rule'
import { templatesOf } from './templates'

/**
 * Takes a record through approval, for seeds and tests. Its handler submits and withdraws, unless
 * another person is given; whoever's turn it is decides.
 */
export function approvalOf(
  demo: Demo,
  examineType: number,
  id: number | string,
  taskFrom = BUSINESS_RECORD,
) {
  const { context } = demo
  const task = { examineType, bissinessId: String(id), taskFrom }
  const { record } = findSubject(context, task) ?? refuse(`No rule approves ${examineType}:${id}`)
  const person = (userId: number) => demo.as(users.get(context, userId).phonenumber, record.firmId)
  const handler = person(record.sysUserId)

  function decide(path: string, text: string) {
    const submission = runningOn(context, record) ?? refuse(`No approval runs on ${id}`)
    const [step] = stepsOf(context, submission, STEP.waiting)
    return person(step.sysUserId).post(path, { waitId: step.id, text })
  }

  /** Under the firm's first template. */
  function submit(by = handler) {
    const approvalTempId = templatesOf(handler.call, task)[0].id
    return by.post('/oa/oa/task/submitTask', { ...task, approvalTempId })
  }

  /** One approver adopts. */
  const adopt = (opinion = '同意') => decide('/oa/oa/task/adoptTask', opinion)

  return {
    submit,
    adopt,
    /** All approvers adopt; a record that is not in approval yet is submitted first. */
    async approve() {
      if (!runningOn(context, record)) await submit()
      while (runningOn(context, record)) await adopt()
    },
    reject: (opinion = '请核对后重新提交') => decide('/oa/oa/task/rejectTask', opinion),
    withdraw: (by = handler) =>
      by.post('/oa/oa/task/cancelTask', { bissType: examineType, bissId: id, taskFrom }),
    requestModification: (examineText = '内容有变更', by = handler) =>
      by.post('/oa/oa/task/submitTaskBack', { ...task, examineText }),
  }
}

export type ApprovalStage = 'submit' | 'reject' | 'approve' | 'requestModification'

const WAYS = {
  draft: [],
  inApproval: ['submit'],
  approved: ['approve'],
  rejected: ['submit', 'reject'],
  inModificationApproval: ['approve', 'requestModification'],
  reopened: ['approve', 'requestModification', 'approve'],
} satisfies Record<string, ApprovalStage[]>

type StateName = keyof typeof WAYS

/** The steps of `approvalOf` that take a draft to each state of its approval, by state number. */
export function approvalWays<States extends Record<StateName, number>>(states: States) {
  const ways = Object.entries(WAYS).map(([name, way]) => [states[name as StateName], way])
  return Object.fromEntries(ways) as Record<States[StateName], ApprovalStage[]>
}
