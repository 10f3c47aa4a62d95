import { STATEMENT_INVOICING } from '@common/statement'
import { bills } from '../bills/records'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { post, put } from '../core/route'
import { WITH_LINES } from '../sales-orders/records'
import { analyse, withCurrentAnalysis } from './analysis'
import { STATEMENT_PATH, statementLines, statements } from './records'
import { seedStatements } from './seed'
import { editStatement, settleBill } from './settling'

/**
 * The settled accounts of confirmed bills. Nobody types one in: `settleBill` makes it, with copies
 * of the bill's lines. Anyone of the firm may correct those until the invoice application is
 * submitted, and the bill stays as it was.
 */
export const statementsArea: Area = {
  name: 'statements',
  routes: [
    ...resource(STATEMENT_PATH, statements, {
      list: {
        equal: ['invoiceStatus'],
        only: WITH_LINES,
        row: (statement, call) => withCurrentAnalysis(call, statement),
      },
      getVisible: (statement, call) => ({
        ...withCurrentAnalysis(call, statement),
        itemList: statementLines.of(call, statement),
      }),
    }),
    put(STATEMENT_PATH, editStatement),
    post(`${STATEMENT_PATH}/statementAnalysis/:id`, analyse, { isUpkeep: true }),
  ],
  follows: [follow(bills, settleBill)],
  dictionaries: {
    statement_invoice_status: [
      [STATEMENT_INVOICING.notApplied, '未申请', 'warning'],
      [STATEMENT_INVOICING.applied, '已申请', 'success'],
    ],
  },
  counters: (call) => ({
    JSDCount: statements.count(call, {
      firm: call.firmId,
      invoiceStatus: STATEMENT_INVOICING.notApplied,
      ...WITH_LINES,
    }),
  }),
  seed: seedStatements,
}
