/** What one purchase order owes one of its payees. Amounts are in yuan. */
export interface CreditFields {
  /** Dictionary "capital_credit_type". */
  type: number
  /** Dictionary "capital_credit_status". */
  status: number
  purchaseOrderId: number
  project: string
  supplierId: number
  supplierName: string
  supplierBankId: number | null
  /** As ordered. */
  totalPrice: number
  returnPrice: number
  replenishPrice: number
  /** As ordered, less what was returned, plus what was replenished. */
  actualPrice: number
  /** Above 0 still to be paid, below 0 to be refunded. */
  balancePrice: number
}

export interface Credit extends CreditFields {
  id: number
  sysUserName: string
  createTime: string
}
