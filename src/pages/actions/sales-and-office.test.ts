/*
 * Gives testActions the pages for sales orders, bills, statements, invoicing, receivables, work
 * orders and expenses. Bills appear twice: on the sales bill page, and on the reconciliation page,
 * where the scope picks those in which our firm is the other firm and the status is
 * BILL_WITH_CUSTOMER. That is why the two entries differ in their ends: the customer's side lists
 * the returned state as well as the confirmed one. The expense entry takes its records from
 * officeOf, called with the expense approval type.
 */
import { OFFICE_APPROVAL } from '@common/approval'
import { INVOICING } from '@common/invoicing'
import { OFFICE } from '@common/office'
import { RECEIVABLE } from '@common/receivable'
import { BILL, BILL_WITH_CUSTOMER } from '@common/sales-bill'
import { WORK_ORDER } from '@common/work-order'
import { bills } from '@server/service/bills/records'
import { invoiceApplications, invoices } from '@server/service/invoicing/records'
import { officeOf } from '@server/service/office/records'
import { receivables } from '@server/service/receivables/records'
import { salesOrders } from '@server/service/sales-orders/records'
import { statements } from '@server/service/statements/records'
import { workOrders } from '@server/service/work-orders/records'
import { ourFirm, testActions } from '../../../tests/support/actions'

testActions([
  { page: 'sales/sales-detail/sales-detail', kind: salesOrders },
  { page: 'salesbill/salesbill-detail', kind: bills, ends: [BILL.confirmed] },
  {
    page: 'purchase/purchase-reconciliation/reconciliation',
    kind: bills,
    scope: { otherFirm: ourFirm.firm, status: BILL_WITH_CUSTOMER },
    ends: [BILL.confirmed, BILL.returned],
  },
  {
    page: 'salesstatement/salesstatement-detail',
    kind: statements,
    ends: [RECEIVABLE.partlyPaid, RECEIVABLE.paid],
  },
  {
    page: 'billing/billing-detail/billing-detail',
    kind: invoiceApplications,
    ends: [INVOICING.closed],
  },
  { page: 'capital/invoice/invoice-detail', kind: invoices },
  { page: 'collect-pay/collect-detail/collect-detail', kind: receivables },
  {
    page: 'workorder/detail',
    kind: workOrders,
    // Every colleague is offered all steps, and the service tells whose they are.
    unless: /仅提交人或受理人可执行此操作/,
    ends: [WORK_ORDER.closed],
  },
  {
    page: 'expense/detail',
    kind: officeOf(OFFICE_APPROVAL.expense).forms,
    ends: [OFFICE.approved],
  },
])
