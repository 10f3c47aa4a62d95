import { OFFICE_FORM } from '@common/approval'
import type { Id } from '@common/protocol'
import { navigateTo } from '@/kit/navigation'
import type { PageName } from '@/kit/page-table'

/** Takes the query `type` and `id`. */
export const SUBMISSION_PAGE = '/pages/examinewait/examinewait-add'

const FORM_PAGES: Record<number, PageName> = {
  1: 'invoice/detail',
  2: 'payapproval/detail',
  3: 'expense/detail',
  4: 'seal/detail',
}

const RECORD_PAGES: Record<number, PageName> = {
  1: 'contract/contract-detail/sales-detail',
  2: 'purchase/purchase-detail/purchase-detail',
  3: 'sales/sales-detail/sales-detail',
  4: 'collect-pay/pay-apply-detail/pay-apply-detail',
  5: 'salesbill/salesbill-detail',
  6: 'billing/billing-detail/billing-detail',
  7: 'express/orderneeds-detail/orderneeds-detail',
  8: 'purchase/purchase-detail/purchase-detail',
  9: 'salesbill/salesbill-detail',
  13: 'purchase/return-detaill/return-detaill',
  14: 'refund/refund-detail',
  15: 'purchase/order-text/order-text',
  16: 'purchaseplan/checkList/checkList-detail',
  19: 'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail',
  20: 'purchase/shippingnotice/detail',
  23: 'contract/contract-detail/agreement',
}

/** Opens the record or form that an approval is about; a type without a page opens nothing. */
export function openApprovalRecord(taskFrom: Id, type: number, id: Id) {
  const page = (Number(taskFrom) === OFFICE_FORM ? FORM_PAGES : RECORD_PAGES)[type]
  if (page) navigateTo(`/pages/${page}`, { id })
}
