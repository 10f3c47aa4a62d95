/*
 * Hands one table of purchasing and payment pages to the shared testActions helper; no test is
 * written out here. Each entry pairs a page path with the kind of record that goes with it, and
 * may add ends, a list of states, or unless, a pattern of text. The states come from the shared
 * constants, so a status that gets another number needs no change in this table.
 */
import { CREDIT } from '@common/credit'
import { PAYABLE } from '@common/payment'
import { PAYMENT_APPLICATION } from '@common/payment-application'
import { LAPSED } from '@server/service/approvals/lapsing'
import { credits } from '@server/service/credits/records'
import { offsets } from '@server/service/offsets/records'
import { paymentApplications, payables } from '@server/service/payments/records'
import { purchaseInvoices } from '@server/service/purchase-invoices/records'
import { refunds } from '@server/service/refunds/records'
import { returns } from '@server/service/returns/records'
import { testActions } from '../../../tests/support/actions'

testActions([
  { page: 'purchase/return-detaill/return-detaill', kind: returns, ends: [LAPSED] },
  { page: 'purchase/order-text/order-text', kind: offsets, ends: [LAPSED] },
  {
    page: 'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail',
    kind: purchaseInvoices,
  },
  {
    page: 'purchase/credit-detail/credit-detail',
    kind: credits,
    ends: [CREDIT.settled, CREDIT.inProgress],
  },
  {
    page: 'collect-pay/pay-apply-detail/pay-apply-detail',
    kind: paymentApplications,
    unless: /已付清/,
    ends: [PAYMENT_APPLICATION.approved, LAPSED],
  },
  { page: 'collect-pay/pay-detail/pay-detail', kind: payables, ends: [PAYABLE.closed] },
  { page: 'refund/refund-detail', kind: refunds, ends: [LAPSED] },
])
