/*
 * Moves a bill between the selling firm and its customer. The seller's steps load the bill with
 * bills.own, while the customer's go through receivedBill, which checks the addressed firm and the
 * status. Both sides end in billFlow.move, which applies the rules on states.
 */
import { BILL_WITH_CUSTOMER } from '@common/sales-bill'
import { firms } from '../account/people'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { filterNumber, listPage } from '../core/resource'
import { takenBack } from '../core/taken-back'
import { reachableFirm } from '../partners/lookups'
import { addressOf, exchangedBy } from '../partners/sending'
import { billFlow, bills, type BillRecord } from './records'
import { billRow } from './views'

// The seller's side.

export function sendBill(call: Call) {
  const bill = bills.own(call, call.path.id)
  // A customer without a reachable firm doesn't stop the sending: the bill still becomes sent,
  // otherFirmId stays undefined and the reply says isReached false.
  const customer = reachableFirm(call, addressOf(call, bill.customerCode, bill.customerId))
  billFlow.move(call, bill, 'send', { ...exchangedBy(call), otherFirmId: customer?.id })
  return { isReached: !!customer }
}

/** Both firms read who has confirmed, since the seller may do so in its customer's place. */
function confirm(call: Call, bill: BillRecord, step: 'confirm' | 'noteConfirmed') {
  const confirmFirmName = firms.get(call, call.firmId).entName
  const confirmUserName = call.user.nickName
  billFlow.move(call, bill, step, { ...exchangedBy(call), confirmFirmName, confirmUserName })
}

export const noteConfirmed = (call: Call) =>
  confirm(call, bills.own(call, call.path.id), 'noteConfirmed')

export function recallBill(call: Call) {
  billFlow.move(call, bills.own(call, call.path.id), 'recall', exchangedBy(call))
}

// The customer's side. A bill that the seller has reopened is out of its sight until it is sent again.

export function receivedBill(call: Call) {
  const bill = bills.find(call, call.path.id)
  // A bill that doesn't exist has no otherFirmId either, so it gets the same answer as one
  // addressed to another firm.
  if (bill?.otherFirmId !== call.firmId) refuse('对账单不存在或无权查看')
  const isWithUs = BILL_WITH_CUSTOMER.includes(bill.status)
  return isWithUs ? bill : refuse(takenBack(bills.label))
}

export const confirmReceived = (call: Call) => confirm(call, receivedBill(call), 'confirm')

export function sendBillBack(call: Call) {
  billFlow.move(call, receivedBill(call), 'sendBack', exchangedBy(call))
}

export function listReceived(call: Call) {
  const wanted = filterNumber(call.input.status)
  // The filter can narrow the states but not widen them: asking for a draft leaves an empty list
  // of states, not the seller's drafts.
  const scope = {
    otherFirm: call.firmId,
    status: BILL_WITH_CUSTOMER.filter((status) => wanted === undefined || status === wanted),
  }
  return listPage(call, bills, scope, { row: billRow })
}
