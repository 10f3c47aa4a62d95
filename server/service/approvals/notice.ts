/*
 * Builds the message for the person whose step is now waiting and passes it to `call.notify`, with
 * the texts taken from the step and the summary from the record's rule.
 */
import { OFFICE_FORM } from '@common/approval'
import type { Call } from '../core/call'
import { type Step } from './records'
import { ownSubject } from './rule'

const APPROVAL_MESSAGE = 1
const OFFICE_FORM_MESSAGE = 2

/** Tells an approver that their turn has come. */
export function tellApprover(call: Call, step: Step) {
  // Where the rule has no `summary`, `JSON.stringify` returns undefined and `bissinessContent`
  // stays unset.
  const { rule, record } = ownSubject(call, step)
  call.notify(step.sysUserId, {
    id: String(step.id),
    msgType: step.taskFrom === OFFICE_FORM ? OFFICE_FORM_MESSAGE : APPROVAL_MESSAGE,
    type: 'text',
    toUid: step.sysUserId,
    title: step.typeStr,
    content: `${step.bissinessUserName}提交的${step.typeStr}等待您处理`,
    bissinessType: step.examineType,
    bissinessId: step.bissinessId,
    bissinessContent: JSON.stringify(rule.summary?.(record)),
    createTime: Date.now(),
  })
}
