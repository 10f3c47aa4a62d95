/*
 * Stores the settled statements of bills and the lines that belong to them. Statements are found
 * by bill, application or invoice status, and a change of their lines renews the totals.
 */
import { salesTotals } from '@common/sales-line'
import { STATEMENT_LINES, type StatementFields } from '@common/statement'
import type { BillLine } from '../bills/records'
import { FirmKind, type Owned } from '../core/kind'
import { defineLines } from '../goods-lines/lines'
import { releaseLine } from '../sales-orders/billing'

export const STATEMENT_PATH = '/steel/capital/statement'

interface Fields extends StatementFields {
  billId: number
  customerId: number
  isEmpty?: boolean
}

export type StoredStatement = Owned<Fields>

export const statements = new FirmKind<Fields>('statement', {
  label: '结算单',
  indexes: ['billId', 'applyId', 'invoiceStatus', 'isEmpty'],
  // settleBill inserts no isEmpty, so the default gives the index a value from the start.
  computed: ({ isEmpty = false }) => ({ isEmpty }),
  search: (it) => [it.id, it.billId, it.project, it.customerName, it.sysUserName],
})

/**
 * A totalPurchasePrice of 0 is what withCurrentAnalysis takes as not analysed.
 */
export const NOT_ANALYSED = { totalPurchasePrice: 0, totalSalesPrice: 0, totalProfitPrice: 0 }

export const statementLines = defineLines<Fields, BillLine>(statements, {
  type: STATEMENT_LINES,
  // Analysis figures hold only for the lines they were worked out from, so changed lines set them
  // back to 0.
  totals: (lines) => ({ ...salesTotals(lines), ...NOT_ANALYSED, isEmpty: !lines.length }),
  // The invoicing area refuses once its invoices are applied for.
  checkEditable() {},
  // Frees the sold line, so that another bill can take it.
  onRemoved: (context, line) => releaseLine(context, line.salesLineId),
})
