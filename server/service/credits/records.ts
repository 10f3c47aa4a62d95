import type { CreditFields } from '@common/credit'
import { FirmKind } from '../core/kind'

export const CREDIT_TYPE = { seller: 1, carrier: 2, sundery: 3 } as const
export const CREDIT_STATUS = { onAccount: 1, settled: 2 } as const

export const credits = new FirmKind<CreditFields>('credit', {
  label: '采购挂账',
  indexes: ['purchaseOrderId'],
  search: (credit) => [credit.purchaseOrderId, credit.supplierName, credit.sysUserName],
})
