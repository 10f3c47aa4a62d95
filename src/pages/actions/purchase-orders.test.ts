/*
 * Runs testActions on the purchase order page, with a pattern for two kinds of refusal.
 */
import { purchaseOrders } from '@server/service/purchase/records'
import { testActions } from '../../../tests/support/actions'

testActions([
  {
    page: 'purchase/purchase-detail/purchase-detail',
    kind: purchaseOrders,
    unless: /付款申请\d+已审批通过，还不能退款退货|已在(销售|对账)单\d+中(销售|结算)/,
  },
])
