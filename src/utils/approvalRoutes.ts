/*
 * Leads from an approval to the page of the record or form that it concerns. Two tables turn a
 * numeric type into a page name; where the task came from decides which table is read, and the id
 * travels on as the page's query.
 */
import {
  APPROVAL,
  OFFICE_APPROVAL,
  OFFICE_FORM,
  OTHER_APPROVAL,
  type ApprovalType,
  type OfficeApprovalType,
} from '@common/approval'
import type { Id } from '@common/protocol'
import { navigateTo } from '@/kit/navigation'
import type { PageName } from '@/kit/page-table'

/** Takes the query `type` and `id`. */
export const SUBMISSION_PAGE = '/pages/examinewait/examinewait-add'

/**
 * A type added to `OfficeApprovalType` without a page here fails to compile.
 */
const FORM_PAGES: Record<OfficeApprovalType, PageName> = {
  [OFFICE_APPROVAL.invoice]: 'invoice/detail',
  [OFFICE_APPROVAL.payment]: 'payapproval/detail',
  [OFFICE_APPROVAL.expense]: 'expense/detail',
  [OFFICE_APPROVAL.seal]: 'seal/detail',
}

/**
 * Several types may share a page. The number index also admits keys outside `ApprovalType`, which
 * the compiler doesn't miss when they are left out.
 */
const RECORD_PAGES: Record<ApprovalType, PageName> & Record<number, PageName> = {
  [APPROVAL.contract]: 'contract/contract-detail/sales-detail',
  [APPROVAL.purchaseOrder]: 'purchase/purchase-detail/purchase-detail',
  [APPROVAL.salesOrder]: 'sales/sales-detail/sales-detail',
  [APPROVAL.paymentApplication]: 'collect-pay/pay-apply-detail/pay-apply-detail',
  [OTHER_APPROVAL.statement]: 'salesbill/salesbill-detail',
  [APPROVAL.invoiceApplication]: 'billing/billing-detail/billing-detail',
  [OTHER_APPROVAL.requirement]: 'express/orderneeds-detail/orderneeds-detail',
  [OTHER_APPROVAL.purchaseOrderSync]: 'purchase/purchase-detail/purchase-detail',
  [APPROVAL.salesBill]: 'salesbill/salesbill-detail',
  [APPROVAL.purchaseReturn]: 'purchase/return-detaill/return-detaill',
  [APPROVAL.refund]: 'refund/refund-detail',
  [APPROVAL.offset]: 'purchase/order-text/order-text',
  [APPROVAL.priceCheck]: 'purchaseplan/checkList/checkList-detail',
  [APPROVAL.purchaseInvoice]: 'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail',
  [APPROVAL.shippingNotice]: 'purchase/shippingnotice/detail',
  [APPROVAL.agreement]: 'contract/contract-detail/agreement',
}

/** Opens the record or form that an approval is about; a type without a page opens nothing. */
export function openApprovalRecord(taskFrom: number | null, type: number, id: Id) {
  // A null origin, like any other than `OFFICE_FORM`, is looked up among the records.
  const pages: Record<number, PageName> = taskFrom === OFFICE_FORM ? FORM_PAGES : RECORD_PAGES
  const page = pages[type]
  // The index type promises a page for every number, but an unlisted type gives undefined, and
  // would lead to "/pages/undefined".
  if (page) navigateTo(`/pages/${page}`, { id })
}
