/*
 * Answers the approval centre's lists of office forms for the caller. What one submitted comes
 * from the submissions, while the waiting, handled and copied lists come from the steps addressed
 * to one. The tasks are then cut to one per form and to the page asked for, and become rows.
 */
import { OFFICE_FORM } from '@common/approval'
import { OFFICE_TASKS } from '@common/office'
import { submissions, STEP, steps, type Task } from '../approvals/records'
import type { Call } from '../core/call'
import type { Stamps } from '../core/kind'
import { rowsReply } from '../core/reply'
import { pageOf } from '../core/resource'
import { taskRow } from './views'

const STEPS_OF_LIST: Record<number, number[] | undefined> = {
  [OFFICE_TASKS.waiting]: [STEP.waiting],
  [OFFICE_TASKS.handled]: [STEP.adopted, STEP.rejected],
  [OFFICE_TASKS.copied]: [STEP.copied],
}

/** Newest first. */
function tasksOf(call: Call, list: number): (Task & Stamps)[] {
  const mine = { firm: call.firmId, handler: call.user.id, taskFrom: OFFICE_FORM }
  const order = { descending: true }
  if (list === OFFICE_TASKS.submitted) return submissions.all(call, mine, order)
  return steps.all(call, { ...mine, status: STEPS_OF_LIST[list] ?? [] }, order)
}

/** A list of the approval centre. A form that was sent several times stands in it once. */
export function listTasks(call: Call) {
  const seen = new Set<string>()
  // `add` returns the set, which is truthy, so a form passes the first time and fails afterwards.
  // As the newest task comes first, the latest one is kept. This precedes the paging, so that the
  // total counts forms and not tasks.
  const tasks = tasksOf(call, Number(call.input.type)).filter(
    ({ bissinessId }) => !seen.has(bissinessId) && seen.add(bissinessId),
  )
  const { offset, limit } = pageOf(call)
  const rows = tasks.slice(offset, offset + limit).map((task) => taskRow(call, task))
  return rowsReply(rows, tasks.length)
}
