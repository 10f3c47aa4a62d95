import { CONTRACT } from '@common/contract'
import { RELAY } from '@common/relay'
import { BILL } from '@common/sales-bill'
import { firms, membersOf } from '../account/people'
import type { BillRecord } from '../bills/records'
import type { ContractRecord } from '../contracts/records'
import type { Context } from '../core/call'
import type { Ownership, Stored } from '../core/kind'
import type { Exchanged } from '../partners/sending'
import { plans } from '../plans/records'
import { confirmedContracts, isCalledOff } from '../purchase/agreement'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { relays, type RelayRecord } from '../relays/records'
import { warn, type Receiver } from './notices'
import { conversations, messages } from './records'

// Messages about the records that one firm sends to another.

const asHtml = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A step that a firm has taken with a record and that people of another firm hear of. */
interface Deed {
  firmId: number
  /** Such as "向贵司推送了". */
  did: string
  /** The record by its number, as it stands on its card in the list. */
  what: string
  /** What else the card calls it. */
  name?: string
  /** The entry of the workbench under which they find the record, unless it was taken back. */
  entry?: string
}

/**
 * Tells each of them once: `frameId` is the step's own. Where one step moves two records, whoever has heard
 * of the first is not told of the second.
 */
function tellOfDeed(context: Context, receivers: Receiver[], deed: Deed, frameId: string) {
  // The record may be stored again when it has another handler, or its firm another member.
  if (messages.count(context, { frameId, title: deed.what })) return
  const named = deed.name ? `${deed.what}“${deed.name}”` : deed.what
  const [sender, what] = [firms.get(context, deed.firmId).entName, named].map(asHtml)
  const place = deed.entry ? `，请在工作台的“${deed.entry}”中查看` : ''
  const content = `<p><strong>${what}</strong></p><p>${sender}${deed.did}${what}${place}。</p>`
  for (const receiver of receivers) warn(context, receiver, deed.what, content, frameId)
}

/** Everybody at a firm, or only the colleague named, as long as they work there. */
function receiversAt(context: Context, firmId: number, named?: number | null): Receiver[] {
  const members = membersOf(context, firmId)
  const chosen = members.filter(({ id }) => id === named)
  return (chosen.length ? chosen : members).map(({ id }) => ({ userId: id, firmId }))
}

/** Tells a supplier what a firm has pushed to it, or did with that later. */
function tellSupplier(
  context: Context,
  { firmId, otherFirmId }: Ownership,
  userId: number | null | undefined,
  step: Pick<Deed, 'what' | 'entry'> & { did?: string },
  frameId: string,
) {
  if (!otherFirmId) return
  const deed = { did: '向贵司推送了', ...step, firmId }
  tellOfDeed(context, receiversAt(context, otherFirmId, userId), deed, frameId)
}

/**
 * Whoever has heard of a record, by the message `frameId`, also hears why they find it no more; their
 * colleagues do where they have left.
 */
function tellOfLoss(
  context: Context,
  { firmId }: Ownership,
  loss: Pick<Deed, 'did' | 'what'>,
  frameId: string,
) {
  const receivers = messages.all(context, { frameId }).flatMap(({ conversationId }) => {
    const { friendUid, firmId } = conversations.get(context, conversationId)
    return receiversAt(context, firmId!, friendUid)
  })
  tellOfDeed(context, receivers, { ...loss, firmId }, `${frameId} lost`)
}

const TOOK_BACK = '收回了'

export function tellOrderReceiver(context: Context, order: PurchaseOrderRecord) {
  const { id, pushTime, pushUserId, otherFirmId } = order
  if (!pushTime) return
  const [what, frameId] = [`采购单${id}`, `${id} ${pushTime}`]
  if (otherFirmId) tellSupplier(context, order, pushUserId, { what, entry: '采购订单' }, frameId)
  else tellOfLoss(context, order, { did: TOOK_BACK, what }, frameId)
}

/**
 * Each time that an order is called off, or goes on after all, those at the supplier who count on it hear of
 * it: the person that it was pushed to, and whoever has confirmed its contract.
 */
export function tellOrderNews(
  context: Context,
  { id, purchaseOrderId }: Stored<{ purchaseOrderId: number }>,
) {
  const order = purchaseOrders.get(context, purchaseOrderId)
  const did = isCalledOff(order) ? '取消了' : '恢复了'
  const pushed = { did, what: `采购单${order.id}`, entry: '采购订单' }
  tellSupplier(context, order, order.pushUserId, pushed, String(id))

  for (const contract of confirmedContracts(context, order)) {
    const agreed = { did, what: `合同${contract.id}的采购单`, entry: '销售合同' }
    tellSupplier(context, contract, contract.receiver?.sysUserId, agreed, String(id))
  }
}

export function tellRelayReceiver(context: Context, relay: RelayRecord) {
  const [what, frameId] = [`关联计划${relay.id}`, String(relay.id)]
  if (!relays.find(context, relay.id)) {
    tellOfLoss(context, relay, { did: '删除了', what }, frameId)
  } else if (relay.status === RELAY.open) {
    tellSupplier(context, relay, relay.userId, { what, entry: '关联计划' }, frameId)
  }
}

/** A quote becomes a price check of the plan, so it is for the plan's handler. */
export function tellOfQuote(context: Context, { id, status, planId, otherFirmId }: RelayRecord) {
  const plan = status === RELAY.sent && plans.find(context, planId)
  if (!plan || !otherFirmId) return
  const what = `采购计划${planId}的报价`
  const deed = { firmId: otherFirmId, did: '向贵司发送了', what, entry: '采购计划' }
  const receivers = [{ userId: plan.sysUserId, firmId: plan.firmId }]
  tellOfDeed(context, receivers, deed, `${id} quote`)
}

/** What the firm that sent a record, and the one that got it, did with it to bring it to a state. */
interface Deeds {
  /** Each with the entry under which the other firm finds the record. */
  sender: { did: Record<number, string>; entry: string }
  receiver: { did: Record<number, string>; entry: string }
}

/**
 * Tells the other firm of the latest step that a record has taken between the two. What a firm gets
 * is for all its members, and an answer is for the record's handler.
 */
function tellOtherFirm(
  context: Context,
  record: Ownership & Exchanged & { status: number },
  named: Pick<Deed, 'what' | 'name'>,
  deeds: Deeds,
) {
  const { exchange, firmId, otherFirmId, sysUserId, status } = record
  if (!exchange || !otherFirmId) return
  const isAnswer = exchange.firmId === otherFirmId
  const { did: steps, entry } = isAnswer ? deeds.receiver : deeds.sender
  const did = steps[status]
  if (!did) return
  const receivers = isAnswer ? [{ userId: sysUserId, firmId }] : receiversAt(context, otherFirmId)
  // What is taken back may be deleted next.
  const place = { entry: did === TOOK_BACK ? undefined : entry }
  const deed = { ...named, ...place, firmId: exchange.firmId, did }
  tellOfDeed(context, receivers, deed, String(exchange.id))
}

const CONTRACT_DEEDS: Deeds = {
  sender: {
    did: { [CONTRACT.pushed]: '向贵司推送了', [CONTRACT.returned]: TOOK_BACK },
    entry: '销售合同',
  },
  receiver: {
    did: { [CONTRACT.confirmed]: '确认了', [CONTRACT.returned]: '退回了' },
    entry: '采购合同',
  },
}

export function tellOfContract(context: Context, contract: ContractRecord) {
  const named = { what: `合同${contract.id}`, name: contract.contractName }
  tellOtherFirm(context, contract, named, CONTRACT_DEEDS)
}

const BILL_DEEDS: Deeds = {
  sender: {
    did: {
      [BILL.sent]: '向贵司发送了',
      [BILL.confirmed]: '代贵司确认了',
      [BILL.returned]: TOOK_BACK,
    },
    entry: '采购结算',
  },
  receiver: {
    did: { [BILL.confirmed]: '确认了', [BILL.returned]: '退回了' },
    entry: '对账单',
  },
}

export const tellOfBill = (context: Context, bill: BillRecord) =>
  tellOtherFirm(context, bill, { what: `对账单${bill.id}` }, BILL_DEEDS)
