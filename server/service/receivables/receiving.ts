import { z } from 'zod'
import { RECEIVABLE_OPEN, receiptChecks } from '@common/receivable'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { accountOf } from '../partners/lookups'
import { ownCompany } from '../partners/views'
import { recount } from './keeping'
import { receipts, receivables } from './records'

const receiptForm = z.object({
  receivePrice: field.money,
  receiveTime: field.day,
  receiveBankId: field.id,
  agreementContent: field.longText,
  otherAmount: field.money,
  remark1: field.longText,
  remark: field.longText,
})

/** More than the balance may come in; the excess is then refunded. */
export function addReceipt(call: Call) {
  const receivable = receivables.own(call, call.input.receivableId)
  const form = parse(receiptForm, call.body)
  insist([
    [RECEIVABLE_OPEN.includes(receivable.status), '该应收账款已收清'],
    ...receiptChecks(form),
  ])

  const account = accountOf(ownCompany(call, call.firmId), form.receiveBankId)
  const { bissinessType, statementId, customerName, project } = receivable
  const { id } = receipts.create(call, {
    ...form,
    ...{ bissinessType, statementId, customerName, project },
    receivableId: receivable.id,
    receiveName: account.tenantName,
    receiveBankName: account.tenantBankName,
    receiveBankDeposit: account.tenantBankDeposit,
    receiveBankNum: account.tenantBankNum,
  })
  recount(call, receivable)
  return { id }
}

export function removeReceipt(call: Call) {
  const receipt = receipts.own(call, call.path.id)
  receipts.remove(call, receipt)
  recount(call, receivables.get(call, receipt.receivableId))
}
