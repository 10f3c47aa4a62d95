import { z } from 'zod'
import { pick } from '@common/loose'
import { RECEIVABLE } from '@common/receivable'
import { BILL } from '@common/sales-bill'
import { STATEMENT_INVOICING } from '@common/statement'
import { billLines, type BillRecord } from '../bills/records'
import type { Call, Context } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { checkAmounts, settledTerms, typedTerms } from '../sales-orders/forms'
import { NOT_ANALYSED, statementLines, statements } from './records'

/**
 * A confirmed bill gets its statement, with copies of its lines. That belongs to the bill's firm
 * and handler, not to the caller, who is usually the customer.
 */
export function settleBill(context: Context, bill: BillRecord) {
  if (bill.status !== BILL.confirmed || statements.first(context, { billId: bill.id })) return
  const statement = statements.insert(context, {
    ...pick(bill, ['firmId', 'sysUserId', 'sysUserName', 'project']),
    ...pick(bill, ['customerId', 'customerName', 'supplierName']),
    ...NOT_ANALYSED,
    billId: bill.id,
    status: RECEIVABLE.unpaid,
    invoiceStatus: STATEMENT_INVOICING.notApplied,
    totalWeight: 0,
    totalPrice: 0,
    receivedPrice: 0,
  })
  statementLines.save(context, statement, billLines.of(context, bill))
}

/** Changes weights and prices; the bill stays as it was confirmed. Lines are deleted one by one. */
export function editStatement(call: Call) {
  const statement = statements.own(call, call.input.id)
  const { itemList } = parse(z.object({ itemList: field.list(typedTerms) }), call.body)
  const held = statementLines.of(call, statement)
  const isHeld = ({ id }: { id: number | null }) => held.some((line) => line.id === id)
  insist([
    [itemList.every(isHeld), '结算单的产品已有变动，请返回后重新修改'],
    // Taken for 0, a weight that was left out would wipe its line off the receivable.
    [itemList.every((line) => line.statementWeight !== null), '结算重量不能为空'],
  ])

  const lines = held.map((line) => ({
    ...line,
    ...settledTerms(itemList.find(({ id }) => id === line.id) ?? line, line),
  }))
  checkAmounts(lines)
  statementLines.save(call, statement, lines)
}
