import { SUBMISSION, APPROVAL, OFFICE_FORM } from '@common/approval'
import { CONVERSATION, MESSAGE } from '@common/conversation'
import { isMember, users } from '../account/people'
import { STEP, steps, stepsOf, type Submission, type Step, type Task } from '../approvals/records'
import { findSubject, titleOf } from '../approvals/rule'
import type { Context } from '../core/call'
import { postMessage, sendFrame } from './posting'
import {
  conversations,
  messages,
  SERVICE_ACCOUNT,
  SETTLED,
  takeSeat,
  type MessageFields,
} from './records'
import { WAITING } from './views'

export interface Receiver {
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

type About = Pick<Step, keyof Task | 'firmId' | 'typeStr'>

/** Sends a message about a record, which opens it; a repeat of `frameId` is none. */
function postAbout(
  context: Context,
  { frameId, userId }: { frameId: number; userId: number },
  { taskFrom, examineType, bissinessId, firmId, typeStr }: About,
  content: string,
  approval: Pick<NonNullable<MessageFields['approval']>, 'stepId' | 'summary'>,
) {
  // What notices tell is the firm's own.
  if (!isMember(context, firmId, userId)) return
  const receiver = { userId, firmId }
  postMessage(context, serviceConversation(context, CONVERSATION.approvals, receiver), {
    frameId: String(frameId),
    sysUserId: SERVICE_ACCOUNT,
    type: 'text',
    msgType: taskFrom === OFFICE_FORM ? MESSAGE.officeApproval : MESSAGE.approval,
    title: typeStr,
    content,
    approval: { ...approval, bissinessType: examineType, bissinessId },
  })
}

/**
 * Once a step is decided or withdrawn, its notice is no longer unread, and says what has become of it.
 * The approver's open pages are told by the same frame.
 */
function settleNotice(context: Context, step: Step) {
  const notice = messages.first(context, { frameId: String(step.id) })
  if (!notice || notice.status === SETTLED) return
  const settled = messages.update(context, notice, { status: SETTLED })
  const conversation = conversations.get(context, notice.conversationId)
  sendFrame(context, conversation, settled, [step.sysUserId])
}

/** Tells an approver, once, that their turn has come. */
export function tellApprover(context: Context, step: Step) {
  const isWaiting = step.status === STEP.waiting && steps.find(context, step.id)
  if (!isWaiting) return settleNotice(context, step)
  const subject = findSubject(context, step)
  if (!subject) return
  const isContract = step.taskFrom !== OFFICE_FORM && step.examineType === APPROVAL.contract
  const summary = isContract && subject.rule.summary(subject.record, context)
  const content = `${step.bissinessUserName}提交的${titleOf(context, step, subject)}${WAITING}`
  postAbout(context, { frameId: step.id, userId: step.sysUserId }, step, content, {
    stepId: step.id,
    // A card shows only a contract's summary, and any summary hides the text.
    summary: summary ? JSON.stringify(summary) : undefined,
  })
}

const OUTCOMES: Record<number, string> = {
  [SUBMISSION.approved]: '已通过',
  [SUBMISSION.rejected]: '已被驳回',
  [SUBMISSION.withdrawn]: '已被撤回',
}

/**
 * Tells who submitted a record how that ended, unless they ended it themselves. Where they have left the
 * firm, this is for the record's handler of now.
 */
export function tellSubmitter(context: Context, submission: Submission) {
  const { id, firmId, status, endedBy, sysUserId } = submission
  const outcome = OUTCOMES[status]
  const [step] = stepsOf(context, submission)
  if (!outcome || !step || !endedBy) return
  const subject = findSubject(context, step)
  const isHere = isMember(context, firmId, sysUserId)
  const userId = isHere ? sysUserId : subject?.record.sysUserId
  if (!userId || userId === endedBy) return

  const submitter = isHere ? '您' : step.bissinessUserName
  // It waited for somebody who has left.
  const reason = isMember(context, firmId, endedBy)
    ? ''
    : `：审批人${users.get(context, endedBy).nickName}已离开企业，请重新提交`
  const content = `${submitter}提交的${titleOf(context, step, subject)}${outcome}${reason}`
  postAbout(context, { frameId: id, userId }, step, content, {})
}

/** `content`: HTML paragraphs. The app hears of a live warning only under the kind of a chat of two. */
export function warn(
  context: Context,
  receiver: Receiver,
  title: string,
  content: string,
  frameId?: string,
) {
  if (!isMember(context, receiver.firmId, receiver.userId)) return
  const conversation = serviceConversation(context, CONVERSATION.warnings, receiver)
  const fields = { frameId, sysUserId: SERVICE_ACCOUNT, msgType: MESSAGE.pair, title, content }
  postMessage(context, conversation, { ...fields, type: 'text' })
}
