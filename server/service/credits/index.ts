import { CREDIT, CREDIT_TYPE } from '@common/credit'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { purchaseOrders } from '../purchase/records'
import { waybills } from '../waybills/records'
import { keepCredits, keepWoundUp } from './keeping'
import { CREDIT_PATH, credits, creditView } from './records'

/**
 * What the firm owes on its purchase orders. From its contract on, an order has one credit for each
 * payee; nobody types one in. A credit keeps the lines as they were last agreed, so that a
 * modification changes nothing before the new contract. It values them at the weights that count:
 * those of an approved return, else the unloaded ones, else the ordered ones.
 *
 * Each payment application and refund enters its claim with `postClaim`. All other figures follow
 * from the claims in `balance.ts`, and an order that waits for its prepayment moves on with them. A
 * payee that was replaced keeps a credit that has claims, worth 0, so that what it was paid shows
 * as a refund due.
 */
export const creditsArea: Area = {
  name: 'credits',
  routes: resource(CREDIT_PATH, credits, {
    list: { equal: ['purchaseOrderId', 'type'], row: creditView },
    getVisible: creditView,
  }),
  follows: [follow(purchaseOrders, keepCredits), follow(waybills, keepWoundUp)],
  dictionaries: {
    capital_credit_type: [
      [CREDIT_TYPE.seller, '货款', 'primary'],
      [CREDIT_TYPE.carrier, '运费', 'primary'],
      [CREDIT_TYPE.sundery, '杂费', 'primary'],
    ],
    capital_credit_status: [
      [CREDIT.onAccount, '挂帐中', 'warning'],
      [CREDIT.inProgress, '处理中', 'primary'],
      [CREDIT.awaitsRefund, '待退款', 'danger'],
      [CREDIT.settled, '已结清', 'success'],
    ],
  },
}
