/*
 * Works out what an application shows and stores from its statements and invoices. The statements
 * found for it yield both its lines and the totals saved with it, while the view joins its row,
 * those lines and the invoice pictures.
 */
import { roundWeight, sumOf } from '@common/decimal'
import { USUAL_TAX_RATE, type InvoiceApplication, type InvoiceLine } from '@common/invoicing'
import type { Context } from '../core/call'
import { statementLines, statements, type StoredStatement } from '../statements/records'
import { IN_FORCE, invoices, type InvoiceApplicationRecord } from './records'

export const statementsOf = (context: Context, application: { id: number }) =>
  statements.all(context, { applyId: application.id })

/** An application keeps no lines of its own: they are its statements', each with a tax rate. */
export const linesOf = (
  context: Context,
  settled: StoredStatement[],
  taxRates: InvoiceApplicationRecord['taxRates'] = {},
): InvoiceLine[] =>
  settled
    .flatMap((statement) => statementLines.of(context, statement))
    .map((line) => ({ ...line, taxRate: taxRates[line.id] ?? USUAL_TAX_RATE }))

/**
 * Without statements `every` holds for the empty list, so an application that has lost its last
 * one counts as empty.
 */
export const statementTotals = (settled: StoredStatement[]) => ({
  totalWeight: roundWeight(sumOf(settled, (statement) => statement.totalWeight)),
  invoiceTotalPrice: sumOf(settled, (statement) => statement.totalPrice),
  isEmpty: settled.every((statement) => statement.isEmpty),
})

/**
 * The dropped fields are bookkeeping; their effect stays visible through `invoiceAlreadyAmount`.
 */
export const applicationRow = ({
  taxRates,
  invoicesPrice,
  correction,
  takenTwice,
  amountsThen,
  ...row
}: InvoiceApplicationRecord) => row

/**
 * Invoices corrected to 0 contribute no picture.
 */
export const applicationView = (
  application: InvoiceApplicationRecord,
  context: Context,
): InvoiceApplication => ({
  ...applicationRow(application),
  itemList: linesOf(context, statementsOf(context, application), application.taxRates),
  imgs: invoices
    .all(context, { applyId: application.id, ...IN_FORCE })
    .map((invoice) => invoice.images),
})
