import type { StatementFields } from '@common/statement'
import { FirmKind, type Owned } from '../core/kind'

export const STATEMENT_PATH = '/steel/capital/statement'

interface Fields extends StatementFields {
  billId: number
  customerId: number
  /** Its invoice application, once it has one. */
  applyId?: number
}

export type StoredStatement = Owned<Fields>

export const statements = new FirmKind<Fields>('statement', {
  label: '结算单',
  indexes: ['billId', 'applyId', 'invoiceStatus'],
  search: (it) => [it.id, it.billId, it.project, it.customerName, it.sysUserName],
})
