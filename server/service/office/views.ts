/*
 * Shapes stored forms and their tasks for the pages: a row, the full form with its chain of
 * people, and a task with its three facts. The chain is not kept in the form, so `formView`
 * rebuilds it from the steps of the latest submission.
 */
import { officeStateName, type OfficeForm, type OfficeTask } from '@common/office'
import { factsOf } from '@common/office-forms'
import { submissions, ofTask, stepsOf, type Chain, type Task } from '../approvals/records'
import { showChain } from '../approvals/templates'
import type { Call } from '../core/call'
import type { Stamps } from '../core/kind'
import { labelOf } from './choices'
import { officeOf, taskOf, type Office, type StoredForm } from './records'

/**
 * The values are spread first, so that none of them can replace the id, the state or the
 * applicant.
 */
function headOf(form: StoredForm): OfficeForm {
  const { id, status, approvalTempId, sysUserId, sysUserName: createBy, createTime } = form
  return { ...form.values, id, status, approvalTempId, sysUserId, createBy, createTime }
}

/** A card also shows fields of the first item. */
const cardValues = ({ items, values }: StoredForm) => ({ ...items[0], ...values })

/**
 * Where an expense form and its first item both hold `expenseMoney`, say 0.8 and 0.7, the form's
 * total of 0.8 is shown.
 */
export const formRow = (form: StoredForm) => ({ ...cardValues(form), ...headOf(form) })

/**
 * Needs a form that has been submitted at least once. Earlier rounds may have named other people,
 * so they are left out.
 */
function latestChain(call: Call, task: Task): Chain {
  const chain: Chain = { levels: [], copies: [] }
  const application = submissions.first(call, ofTask(call, task), { descending: true })!
  for (const { level, sysUserId } of stepsOf(call, application)) {
    // A step without a level is a copy. A level's list is created when its first person turns up.
    const people = level === undefined ? chain.copies : (chain.levels[level] ??= [])
    people.push(sysUserId)
  }
  return chain
}

/**
 * A kind without items gets no list, as spreading undefined adds nothing.
 */
export const formView = (call: Call, office: Office, form: StoredForm) => ({
  ...headOf(form),
  ...(office.items && { [office.items.name]: form.items }),
  ...showChain(call, latestChain(call, taskOf(office, form))),
})

export function taskRow(call: Call, task: Task & Stamps): OfficeTask {
  const office = officeOf(task.examineType)
  const form = office.forms.get(call, task.bissinessId)
  const values = cardValues(form)
  // The order of the facts decides which remark each one fills; coded values become labels.
  const [remark2, remark3, remark4] = factsOf(office).map(({ name, dictionary }) =>
    dictionary ? labelOf(dictionary, values[name]) : values[name],
  )
  return {
    type: office.type,
    remark1: `${form.sysUserName}的${office.word}`,
    remark2,
    remark3,
    remark4,
    remark6: form.id,
    status: officeStateName(form.status)!,
    create_time: task.createTime,
  }
}
