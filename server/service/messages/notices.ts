import { SUBMISSION, APPROVAL, OFFICE_FORM } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { CONVERSATION, MESSAGE } from '@common/conversation'
import { BILL } from '@common/sales-bill'
import { STEP, stepsOf, type Submission, type Step, type Task } from '../approvals/records'
import { findSubject, titleOf } from '../approvals/rule'
import { firms, membersOf } from '../account/people'
import type { BillRecord } from '../bills/records'
import type { ContractRecord } from '../contracts/records'
import type { Context } from '../core/call'
import type { Ownership } from '../core/kind'
import type { Exchanged } from '../partners/sending'
import type { PurchaseOrderRecord } from '../purchase/records'
import type { RelayRecord } from '../relays/records'
import { postMessage } from './posting'
import { conversations, messages, SERVICE_ACCOUNT, takeSeat, type MessageFields } from './records'
import { WAITING } from './views'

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

type About = Pick<Step, keyof Task | 'firmId' | 'typeStr'>

/** Sends a message about a record, which opens it; a repeat of `frameId` is none. */
function postAbout(
  context: Context,
  { frameId, userId }: { frameId: number; userId: number },
  { taskFrom, examineType, bissinessId, firmId, typeStr }: About,
  content: string,
  approval: Pick<NonNullable<MessageFields['approval']>, 'stepId' | 'summary'>,
) {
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

/** Tells an approver, once, that their turn has come. */
export function tellApprover(context: Context, step: Step) {
  const subject = step.status === STEP.waiting && findSubject(context, step)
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

/** Tells who submitted a record how that ended, unless they ended it themselves. */
export function tellSubmitter(context: Context, submission: Submission) {
  const { id, status, endedBy, sysUserId } = submission
  const outcome = OUTCOMES[status]
  const [step] = stepsOf(context, submission)
  if (!outcome || !step || !endedBy || endedBy === sysUserId) return
  const content = `您提交的${titleOf(context, step)}${outcome}`
  postAbout(context, { frameId: id, userId: sysUserId }, step, content, {})
}

/** `content`: HTML paragraphs. The app hears of a live warning only under the kind of a chat of two. */
export function warn(
  context: Context,
  receiver: Receiver,
  title: string,
  content: string,
  frameId?: string,
) {
  const conversation = serviceConversation(context, CONVERSATION.warnings, receiver)
  const fields = { frameId, sysUserId: SERVICE_ACCOUNT, msgType: MESSAGE.pair, title, content }
  postMessage(context, conversation, { ...fields, type: 'text' })
}

const asHtml = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A step that a firm has taken with a record and that people of another firm hear of. */
interface Deed {
  firmId: number
  /** Such as "向贵司推送了". */
  did: string
  what: string
  /** The entry of the workbench under which they find the record. */
  entry: string
}

/** Tells each of them once: `frameId` is the step's own. */
function tellOfDeed(context: Context, receivers: Receiver[], deed: Deed, frameId: string) {
  // The record may be stored again when it has another handler, or its firm another member.
  if (messages.count(context, { frameId })) return
  const [sender, what] = [firms.get(context, deed.firmId).entName, deed.what].map(asHtml)
  const content = `<p><strong>${what}</strong></p><p>${sender}${deed.did}${what}，请在工作台的“${deed.entry}”中查看。</p>`
  for (const receiver of receivers) warn(context, receiver, deed.what, content, frameId)
}

/** Tells the person at a supplier to whom a firm has pushed something. */
function tellSupplier(
  context: Context,
  { firmId, otherFirmId }: Ownership,
  userId: number | null | undefined,
  record: Pick<Deed, 'what' | 'entry'>,
  frameId: string,
) {
  if (!userId || !otherFirmId) return
  const deed = { ...record, firmId, did: '向贵司推送了' }
  tellOfDeed(context, [{ userId, firmId: otherFirmId }], deed, frameId)
}

export function tellOrderReceiver(context: Context, order: PurchaseOrderRecord) {
  const { id, pushTime, pushUserId } = order
  const record = { what: `采购单${id}`, entry: '采购订单' }
  if (pushTime) tellSupplier(context, order, pushUserId, record, `${id} ${pushTime}`)
}

export function tellRelayReceiver(context: Context, relay: RelayRecord) {
  const record = { what: `关联计划${relay.id}`, entry: '关联计划' }
  tellSupplier(context, relay, relay.userId, record, String(relay.id))
}

/**
 * Tells the other firm of the latest step that a record has taken between the two. What a firm gets
 * is for all its members, and an answer is for the record's handler.
 */
function tellOtherFirm(
  context: Context,
  { exchange, firmId, otherFirmId, sysUserId }: Ownership & Exchanged,
  did: string | undefined,
  what: string,
  entries: { sent: string; received: string },
) {
  if (!exchange || !otherFirmId || !did) return
  const isAnswer = exchange.firmId !== firmId
  const receivers = isAnswer
    ? [{ userId: sysUserId, firmId }]
    : membersOf(context, otherFirmId).map(({ id }) => ({ userId: id, firmId: otherFirmId }))
  const entry = isAnswer ? entries.sent : entries.received
  const deed = { firmId: exchange.firmId, did, what, entry }
  tellOfDeed(context, receivers, deed, String(exchange.id))
}

const CONTRACT_DEEDS: Record<number, string> = {
  [CONTRACT.pushed]: '向贵司推送了',
  [CONTRACT.confirmed]: '确认了',
  [CONTRACT.returned]: '退回了',
}

export const tellOfContract = (context: Context, contract: ContractRecord) =>
  tellOtherFirm(
    context,
    contract,
    CONTRACT_DEEDS[contract.status],
    `合同${contract.contractCode}`,
    { sent: '采购合同', received: '销售合同' },
  )

const BILL_DEEDS: Record<number, string> = {
  [BILL.sent]: '向贵司发送了',
  [BILL.confirmed]: '确认了',
  [BILL.returned]: '退回了',
}

export const tellOfBill = (context: Context, bill: BillRecord) =>
  tellOtherFirm(context, bill, BILL_DEEDS[bill.status], `对账单${bill.id}`, {
    sent: '对账单',
    received: '采购结算',
  })
