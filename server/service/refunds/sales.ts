import { salesRefundChecks } from '@common/refund'
import type { Call } from '../core/call'
import { insist, parse } from '../core/fields'
import { accountOf, partnerOf } from '../partners/lookups'
import { enterReceipt } from '../receivables/receiving'
import { receivables } from '../receivables/records'
import { salesRefundForm } from './forms'

/**
 * Gives a customer back what it paid too much. It needs no approval: once saved, the money has gone
 * back. So it stands among the receipts, and is corrected as they are: deleted, and entered again.
 */
export function addSalesRefund(call: Call) {
  const receivable = receivables.own(call, call.input.receivableId)
  const form = parse(salesRefundForm, call.body)
  const excess = Math.max(0, -receivable.balancePrice)
  insist([
    ...salesRefundChecks(form),
    [form.totalPrice <= excess, `退款金额不能大于多收的${excess.toFixed(2)}元`],
  ])
  const account = accountOf(partnerOf(call, receivable.customerId), form.customerBankId)
  return enterReceipt(call, receivable, account, {
    receivePrice: -form.totalPrice,
    receiveTime: form.payEndTime,
    payType: form.payType,
    remark: form.payReason,
    agreementContent: form.enclosure,
    otherAmount: 0,
    remark1: '',
  })
}
