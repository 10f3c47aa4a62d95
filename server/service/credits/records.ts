import { CREDIT_TYPE, type Credit, type CreditFields } from '@common/credit'
import type { Payee } from '@common/purchase-order'
import type { Context } from '../core/call'
import { FirmKind, Kind, type Owned } from '../core/kind'
import type { PurchaseOrderRecord } from '../purchase/records'

export const CREDIT_PATH = '/steel/capital/credit'

/** An order line as it was last put under contract, at the rate of one payee. */
export interface AgreedLine {
  lineId: number
  preWeight: number
  unitPrice: number
  sdjustPrice: number
}

/** What a payment application or a refund asks of one credit. */
export interface Claim {
  /** Of the application or the refund. */
  id: number
  way: 'payment' | 'refund'
  /** A reopened record is a draft again, a lapsed one counts as rejected. An approved refund has been received. */
  standing: 'draft' | 'pending' | 'approved' | 'rejected'
  amount: number
  /** What has been paid on an application's share. */
  paid?: number
}

export interface StoredCredit extends CreditFields {
  /** Empty once the order has dropped or replaced this payee. */
  agreedLines: AgreedLine[]
  /** The order's goods were returned, and it has not come under contract again. */
  woundUp: boolean
  claims: Claim[]
}

export type CreditRecord = Owned<StoredCredit>

export const credits = new FirmKind<StoredCredit>('credit', {
  label: '采购挂账',
  indexes: ['purchaseOrderId', 'type'],
  search: (credit) => [
    credit.id,
    credit.purchaseOrderId,
    credit.project,
    credit.supplierName,
    credit.sysUserName,
  ],
})

/** The tonnes that count of an order line, and the yuan by which its difference is raised. */
export interface ReturnedLine {
  lineId: number
  weight: number
  adjustment?: number
}

/** The lines of an order's return, for as long as that is approved. */
export const approvedReturns = new Kind<{ purchaseOrderId: number; lines: ReturnedLine[] }>(
  'approvedReturn',
  { label: '退补货', indexes: ['purchaseOrderId'] },
)

export const creditsOf = (context: Context, order: { id: number }) =>
  credits.all(context, { purchaseOrderId: order.id })

/** Of the payee that the order names now; there is none before its contract. */
export const creditOf = (context: Context, order: PurchaseOrderRecord, payee: Payee) =>
  creditsOf(context, order).find(
    ({ type, supplierId }) => type === CREDIT_TYPE[payee] && supplierId === order[`${payee}Id`],
  )

export function creditView({ agreedLines, woundUp, claims, ...credit }: CreditRecord): Credit {
  return credit
}
