import { STATEMENT_INVOICING } from '@common/statement'
import type { Area } from '../core/area'
import { resource } from '../core/resource'
import { STATEMENT_PATH, statementLines, statements } from './records'

/** The settled accounts of confirmed bills. Nobody types one in. */
export const statementsArea: Area = {
  name: 'statements',
  routes: [
    ...resource(STATEMENT_PATH, statements, {
      list: { equal: ['invoiceStatus'] },
      get: (statement, call) => ({ ...statement, itemList: statementLines.of(call, statement) }),
    }),
  ],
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
    }),
  }),
}
