import { salesRefundChecks } from '@common/refund'
import type { Call } from '../core/call'
import { insist, parse } from '../core/fields'
import { accountOf, partnerOf } from '../partners/lookups'
import { refundExcess } from '../receivables/keeping'
import { receivables } from '../receivables/records'
import { salesRefundForm } from './forms'
import { salesRefunds } from './records'

/** It needs no approval: once saved, the money has gone back to the customer. */
export function addSalesRefund(call: Call) {
  const receivable = receivables.own(call, call.input.receivableId)
  const form = parse(salesRefundForm, call.body)
  insist(salesRefundChecks(form))
  const account = accountOf(partnerOf(call, receivable.customerId), form.customerBankId)
  refundExcess(call, receivable, form.totalPrice)

  const { id } = salesRefunds.create(call, {
    ...form,
    receivableId: receivable.id,
    customerId: receivable.customerId,
    customerBankId: account.id,
    customerName: account.tenantName,
    customerBankName: account.tenantBankName,
    customerBankDeposit: account.tenantBankDeposit,
    customerBankNum: account.tenantBankNum,
  })
  return { id }
}
