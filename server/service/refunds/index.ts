import { LAPSED_STATE } from '../approvals/lapsing'
import { REVIEW_STATES } from '../approvals/review'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { post } from '../core/route'
import { credits } from '../credits/records'
import {
  lapseRefunds,
  readNewRefund,
  readRefundChanges,
  refundApproval,
  tellCredit,
} from './purchases'
import { REFUND_PATH, refunds, SALES_REFUND_PATH } from './records'
import { addSalesRefund } from './sales'
import { seedRefunds } from './seed'

/**
 * Money that was paid too much: asked back from a payee, or given back to a customer. A refund asks
 * back at most what a credit was overpaid, checked when it is saved, submitted and approved;
 * approved means received. A sales refund needs no approval, and gives back at most what its
 * receivable has received too much.
 */
export const refundsArea: Area = {
  name: 'refunds',
  routes: [
    ...resource(REFUND_PATH, refunds, {
      list: {},
      getVisible: (refund) => refund,
      add: readNewRefund,
      update: readRefundChanges,
    }),
    post(SALES_REFUND_PATH, addSalesRefund, { adds: true }),
  ],
  approvals: [refundApproval],
  follows: [follow(refunds, tellCredit), follow(credits, lapseRefunds)],
  dictionaries: { capital_refund_status: [...REVIEW_STATES, ...LAPSED_STATE] },
  seed: seedRefunds,
}
