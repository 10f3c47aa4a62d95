import { FirmKind, type Owned } from '../core/kind'

export const REFUND_PATH = '/steel/capital/refund'
export const SALES_REFUND_PATH = '/steel/capital/refundSales/addRefundSales'

interface Terms {
  totalPrice: number
  payEndTime: string
  payType: number | null
  payReason: string
  enclosure: string
}

export interface RefundFields extends Terms {
  status: number
  examineStatus?: number | null
  creditId: number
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

interface SalesRefundFields extends Terms {
  receivableId: number
  customerId: number
  /** The account as it was when the money went out, and its holder. */
  customerBankId: number
  customerName: string
  customerBankName: string
  customerBankDeposit: string
  customerBankNum: string
}

/** No page lists them; they are the proof behind a receivable's refunded sum. */
export const salesRefunds = new FirmKind<SalesRefundFields>('salesRefund', {
  label: '销售退款',
  indexes: ['receivableId'],
})
