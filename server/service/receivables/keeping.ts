/*
 * Keeps a statement's receivable in step with its total and its receipts. keepReceivable starts
 * from a statement and keepReceived from a receipt; both end in recount, which sums the receipts
 * afresh and writes the result to receivable and statement, so that the two agree.
 */
import { sum } from '@common/decimal'
import { pick } from '@common/loose'
import { RECEIVABLE } from '@common/receivable'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import { statements, type StoredStatement } from '../statements/records'
import { GOODS_SOLD, receipts, receivables, type StoredReceivable } from './records'

/**
 * An overpaid receivable and one over nothing count as paid, so the balance is tested first. Of
 * 1000, 400 received leaves 600, partly paid; 1200 received leaves -200, paid.
 */
function statusOf(receivedPrice: number, balancePrice: number) {
  if (balancePrice <= 0) return RECEIVABLE.paid
  return receivedPrice ? RECEIVABLE.partlyPaid : RECEIVABLE.unpaid
}

/** Stores the receivable with sums and state worked out anew, and tells its statement of them. */
function recount(context: Context, receivable: StoredReceivable) {
  const { id, statementId, totalPrice } = receivable
  const ofIt = { receivableId: id }
  const receivedPrice = receipts.sumMoney(context, 'receivePrice', ofIt)
  // Refunds count below 0: with 500 received and 200 refunded, deleting the receipt would leave
  // -200.
  insist([[receivedPrice >= 0, '该笔收款已有退款，请先删除退款记录']])

  const balancePrice = sum([totalPrice, -receivedPrice])
  const status = statusOf(receivedPrice, balancePrice)
  const otherAmount = receipts.sumMoney(context, 'otherAmount', ofIt)
  receivables.update(context, receivable, {
    ...receivable,
    status,
    receivedPrice,
    balancePrice,
    otherAmount,
  })
  statements.update(context, { id: statementId }, { status, receivedPrice })
}

export const keepReceived = (context: Context, { receivableId }: { receivableId: number }) =>
  recount(context, receivables.get(context, receivableId))

/** It belongs to the statement's firm and handler: the caller may be the confirming customer. */
function openReceivable(context: Context, statement: StoredStatement) {
  return receivables.insert(context, {
    ...pick(statement, ['firmId', 'sysUserId', 'sysUserName', 'project']),
    ...pick(statement, ['customerId', 'customerName']),
    statementId: statement.id,
    tenantId: statement.firmId,
    bissinessType: GOODS_SOLD,
    status: RECEIVABLE.paid,
    totalPrice: 0,
    receivedPrice: 0,
    balancePrice: 0,
    otherAmount: 0,
    finishNumber: 0,
  })
}

/** A statement has one receivable, for its total. */
export function keepReceivable(context: Context, statement: StoredStatement) {
  const held = receivables.first(context, { statementId: statement.id })
  const { totalPrice } = statement
  // The statement's present total replaces the held one before the balance is worked out; a new
  // receivable starts at 0 and gets its figures here.
  recount(context, { ...(held ?? openReceivable(context, statement)), totalPrice })
}
