/*
 * Defines how refunds asked of payees are stored, indexed and searched. Sales refunds have just a
 * path here, as they are entered as negative receipts.
 */
import { FirmKind, type Owned } from '../core/kind'

export const REFUND_PATH = '/steel/capital/refund'
export const SALES_REFUND_PATH = '/steel/capital/refundSales/addRefundSales'

export interface RefundFields {
  totalPrice: number
  payEndTime: string
  payType: number | null
  payReason: string
  enclosure: string
  status: number
  examineStatus?: number | null
  creditId: number
  /**
   * This and the next three fields are copied from the credit when the refund is made.
   */
  purchaseOrderId: number
  supplierId: number
  supplierName: string
  project: string
  remark: string
}

export type RefundRecord = Owned<RefundFields>

export const refunds = new FirmKind<RefundFields>('refund', {
  label: '退款单',
  indexes: ['creditId'],
  search: (it) => [
    it.id,
    it.purchaseOrderId,
    it.creditId,
    it.project,
    it.supplierName,
    it.sysUserName,
  ],
})
