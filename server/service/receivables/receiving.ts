/*
 * Enters and removes the receipts of a receivable. addReceipt does the checking: it finds the
 * caller's receivable, parses and checks the form, resolves the bank account and passes the
 * results to enterReceipt. That function checks nothing itself, so whoever calls it must have done
 * so.
 */
import { z } from 'zod'
import type { BankAccount } from '@common/company'
import { pick } from '@common/loose'
import {
  RECEIVABLE_OPEN,
  receiptChecks,
  type ReceiptFields,
  type ReceiptForm,
} from '@common/receivable'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { accountOf } from '../partners/lookups'
import { ownCompany } from '../partners/views'
import { receipts, receivables, type StoredReceivable } from './records'

const receiptForm = z.object({
  receivePrice: field.money,
  receiveTime: field.day,
  receiveBankId: field.id,
  agreementContent: field.longText,
  otherAmount: field.money,
  remark1: field.longText,
  remark: field.longText,
})

/**
 * The two ids are left out because the receivable and the account are handed over already looked
 * up.
 */
type Terms = Omit<ReceiptForm, 'receivableId' | 'receiveBankId'> &
  Pick<ReceiptFields, 'receivePrice' | 'otherAmount' | 'payType'>

/** Enters money that came in on `account`; below 0, money that went back to it. */
export function enterReceipt(
  call: Call,
  receivable: StoredReceivable,
  account: BankAccount,
  terms: Terms,
) {
  // Fields of the receivable and the account come after the terms and so win over anything of the
  // same name in them.
  const { id } = receipts.create(call, {
    ...terms,
    ...pick(receivable, ['bissinessType', 'statementId', 'customerName', 'project']),
    receivableId: receivable.id,
    receiveBankId: account.id,
    receiveName: account.tenantName,
    receiveBankName: account.tenantBankName,
    receiveBankDeposit: account.tenantBankDeposit,
    receiveBankNum: account.tenantBankNum,
  })
  return { id }
}

/** More than the balance may come in; the excess is then refunded. */
export function addReceipt(call: Call) {
  const receivable = receivables.own(call, call.input.receivableId)
  const { receiveBankId, ...terms } = parse(receiptForm, call.body)
  insist([
    [RECEIVABLE_OPEN.includes(receivable.status), '该应收账款已收清'],
    ...receiptChecks({ ...terms, receiveBankId }),
  ])
  // Searched among the firm's own accounts, so the id of another firm's account is refused.
  const account = accountOf(ownCompany(call, call.firmId), receiveBankId)
  return enterReceipt(call, receivable, account, terms)
}

export const removeReceipt = (call: Call) => receipts.remove(call, receipts.own(call, call.path.id))
