import { sum, sumOf } from '@common/decimal'
import { INVOICING, INVOICING_OPEN } from '@common/invoicing'
import { correctionCheck, STATEMENT_LINES } from '@common/statement'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import { savedAlong } from '../core/saves'
import type { StoredLine } from '../goods-lines/lines'
import { statements, type StoredStatement } from '../statements/records'
import { invoiceApplications, invoices, type InvoiceApplicationRecord } from './records'
import { statementsOf, statementTotals } from './views'

/** The lines of a statement are also those of its application, which its approvers rely on. */
export function lockAppliedLines(context: Context, line: StoredLine<object>) {
  if (line.bissinessType !== STATEMENT_LINES) return
  const { applyId } = statements.get(context, line.bissinessId)
  const applyStatus = applyId ? invoiceApplications.get(context, applyId).status : null
  insist([correctionCheck({ applyStatus, applyId })])
}

export function tellStatements(context: Context, { id }: InvoiceApplicationRecord) {
  // Another follower may have moved it on by now.
  const applyStatus = invoiceApplications.get(context, id).status
  for (const statement of statementsOf(context, { id })) {
    statements.update(context, statement, { applyStatus })
  }
}

export function keepTotals(context: Context, { applyId }: StoredStatement) {
  if (!applyId) return
  const application = invoiceApplications.get(context, applyId)
  const totals = statementTotals(statementsOf(context, application))
  savedAlong(context, applyId, () => invoiceApplications.update(context, application, totals))
}

/**
 * What was taken off by hand stands for invoices that no longer count. Once those are lowered
 * themselves, it must not be taken off a second time; and if they are raised again, it counts again.
 */
export function addUpInvoices(context: Context, { applyId }: { applyId: number }) {
  const application = invoiceApplications.get(context, applyId)
  const { correction, amountsThen = {} } = application
  const lowered = sumOf(Object.entries(amountsThen), ([id, amount]) =>
    Math.max(0, sum([amount, -invoices.get(context, id).totalAmount])),
  )
  invoiceApplications.update(context, application, {
    invoicesPrice: invoices.sumMoney(context, 'totalAmount', { applyId }),
    takenTwice: Math.min(lowered, Math.max(0, -correction)),
  })
}

/** Whichever of its figures has changed, what is invoiced stays within the application's total. */
export function keepInvoiced(context: Context, application: InvoiceApplicationRecord) {
  const { status, invoiceAlreadyAmount, invoiceResidue, invoiceTotalPrice } = application
  insist([
    [invoiceAlreadyAmount >= 0, '已开票金额不能小于0'],
    [
      invoiceResidue >= 0,
      `已开票金额${invoiceAlreadyAmount.toFixed(2)}元不能大于含税额${invoiceTotalPrice.toFixed(2)}元`,
    ],
  ])
  // With nothing invoiced it may be modified again, for instance after the customer's deduction.
  const current = invoiceAlreadyAmount ? INVOICING.underWay : INVOICING.approved
  if (INVOICING_OPEN.includes(status) && status !== current) {
    invoiceApplications.update(context, application, { status: current })
  }
}
