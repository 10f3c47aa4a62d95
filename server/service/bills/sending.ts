import { BILL_WITH_CUSTOMER } from '@common/sales-bill'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { filterNumber, listPage } from '../core/resource'
import { reachableFirm } from '../partners/lookups'
import { billFlow, bills } from './records'
import { billRow } from './views'

// The seller's side.

export function sendBill(call: Call) {
  const bill = bills.own(call, call.path.id)
  const customer = reachableFirm(call, { qualificationNum: bill.customerCode })
  billFlow.move(call, bill, 'send', { otherFirmId: customer?.id })
}

export function noteConfirmed(call: Call) {
  const bill = bills.own(call, call.path.id)
  billFlow.check(call, bill, 'noteConfirmed')
  if (bill.otherFirmId) refuse('对账单已发送给客户，须由客户登录后确认')
  billFlow.move(call, bill, 'noteConfirmed')
}

// The customer's side. A bill that the seller has reopened is out of its sight until it is sent again.

export function receivedBill(call: Call) {
  const bill = bills.find(call, call.path.id)
  const isReceived = bill?.otherFirmId === call.firmId && BILL_WITH_CUSTOMER.includes(bill.status)
  return isReceived ? bill : refuse('对账单不存在或无权查看')
}

export function listReceived(call: Call) {
  const wanted = filterNumber(call.input.status)
  const scope = {
    otherFirm: call.firmId,
    status: BILL_WITH_CUSTOMER.filter((status) => wanted === undefined || status === wanted),
  }
  return listPage(call, bills, scope, { row: billRow })
}
