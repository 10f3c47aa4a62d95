import type { Area } from '../core/area'
import { rowsReply } from '../core/reply'
import { get } from '../core/route'

/** No payment can be applied for or made on this service yet, so no order has any. */
export const paymentsArea: Area = {
  name: 'payments',
  routes: [
    get('/steel/capital/payapply/listByPurchaseOrderId', () => rowsReply([])),
    get('/steel/capital/payrecord/listLink', () => rowsReply([])),
  ],
}
