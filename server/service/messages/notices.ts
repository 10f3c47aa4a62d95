import { APPROVAL, OFFICE_FORM } from '@common/approval'
import { CONVERSATION, MESSAGE } from '@common/conversation'
import { STEP, type Step } from '../approvals/records'
import { findSubject } from '../approvals/rule'
import type { Context } from '../core/call'
import { postMessage } from './posting'
import { conversations, SERVICE_ACCOUNT, takeSeat } from './records'

interface Receiver {
  userId: number
  firmId: number
}

/** The service has one conversation of each type with a user, for each firm that they work for. */
function serviceConversation(context: Context, type: number, { userId, firmId }: Receiver) {
  const sidesKey = [type, firmId, userId].join(':')
  const begun = conversations.first(context, { sidesKey })
  if (begun) return begun
  const sides = { userId: SERVICE_ACCOUNT, friendUid: userId, sidesKey }
  const conversation = conversations.insert(context, { ...sides, type, firmId })
  takeSeat(context, conversation, userId)
  return conversation
}

/** Tells an approver, once, that their turn has come. */
export function tellApprover(context: Context, step: Step) {
  const subject = step.status === STEP.waiting && findSubject(context, step)
  if (!subject) return
  const summary = subject.rule.summary?.(subject.record)
  const about = summary?.customer ? `（${summary.customer}）` : ''
  const isOfficeForm = step.taskFrom === OFFICE_FORM
  const isContract = !isOfficeForm && step.examineType === APPROVAL.contract
  const receiver = { userId: step.sysUserId, firmId: step.firmId }
  postMessage(context, serviceConversation(context, CONVERSATION.approvals, receiver), {
    frameId: String(step.id),
    sysUserId: SERVICE_ACCOUNT,
    type: 'text',
    msgType: isOfficeForm ? MESSAGE.officeApproval : MESSAGE.approval,
    title: step.typeStr,
    content: `${step.bissinessUserName}提交的${step.typeStr}${about}等待您处理`,
    approval: {
      stepId: step.id,
      bissinessType: step.examineType,
      bissinessId: step.bissinessId,
      // A card shows only a contract's summary, and any summary hides the text.
      summary: isContract ? JSON.stringify(summary) : undefined,
    },
  })
}

/** `content`: HTML paragraphs. The app hears of a live warning only under the kind of a chat of two. */
export function warn(context: Context, receiver: Receiver, title: string, content: string) {
  const conversation = serviceConversation(context, CONVERSATION.warnings, receiver)
  const fields = { sysUserId: SERVICE_ACCOUNT, msgType: MESSAGE.pair, title, content }
  postMessage(context, conversation, { ...fields, type: 'text' })
}
