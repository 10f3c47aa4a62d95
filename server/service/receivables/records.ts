import type { ReceiptFields, ReceivableFields } from '@common/receivable'
import { FirmKind, type Owned } from '../core/kind'

export const RECEIVABLE_PATH = '/steel/capital/receivable'
export const RECEIPT_PATH = '/steel/capital/receiverecord'

/** The one business type that receivables have here. */
export const GOODS_SOLD = 1

interface Fields extends ReceivableFields {
  /** Nothing is owed, and nothing has been received that was not given back. */
  isEmpty?: boolean
}

export type StoredReceivable = Owned<Fields>

export const receivables = new FirmKind<Fields>('receivable', {
  label: '应收账款',
  indexes: ['statementId', 'isEmpty'],
  computed: ({ totalPrice, receivedPrice }) => ({ isEmpty: !totalPrice && !receivedPrice }),
  search: (it) => [it.id, it.project, it.customerName, it.sysUserName],
})

export const receipts = new FirmKind<ReceiptFields>('receipt', {
  label: '收款记录',
  indexes: ['receivableId'],
  search: (it) => [it.id, it.project, it.customerName, it.receiveName],
})
