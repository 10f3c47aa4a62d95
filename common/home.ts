/** The counters of the home page; pages/index/counters.ts gives each its label. */
export interface IndexInfo {
  // Purchase plans, approvals waiting for the user, sales bills
  HJCount: number
  DSPCount: number
  DZDCount: number
  // Payment applications
  CGFKCount: number
  CGFKAmount: number
  // Statements and receivables
  JSDCount: number
  DSKAmount: number
  DSKCount: number
  // Price checks: all counts, in spite of their names
  purchaseCGHJCount: number
  HJDTJCount: number
  HJDCGAmount: number
  HJSPZAmount: number
  HJBHAmount: number
  // Sales orders
  salesTotalCount: number
  salesDTJCount: number
  salesDJSCount: number
  salesDQRCount: number
  salesDCGCount: number
  // Purchase orders
  purchaseTotalCount: number
  purchaseDTJCount: number
  purchaseDSCHTCount: number
  purchaseDFHCount: number
  purchaseDXSCount: number
  purchaseFPWSHCount: number
}

export interface TradeTotals {
  purchaseTotalMoney: number
  salesTotalMoney: number
}

/** What the older home page lists under the totals. */
export interface UnfinishedOrders {
  remainPurchaseOrderList: { id: number; sellerFullName: string; status: number }[]
  remainSalesOrderList: { id: number; buyerFullName?: string | null; status: number }[]
}

export const UNFINISHED_SHOWN = 10
