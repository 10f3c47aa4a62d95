import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { listPage } from '../core/resource'
import { get } from '../core/route'
import { orders } from '../purchase/records'
import { keepCredits } from './keeping'
import { CREDIT_STATUS, CREDIT_TYPE, credits } from './records'

/** What the firm owes on its purchase orders. Credits follow their order; nobody types one in. */
export const creditsArea: Area = {
  name: 'credits',
  routes: [
    get('/steel/capital/credit/list', (call) => {
      const scope = { firm: call.firmId }
      return listPage(call, credits, scope, { equal: ['purchaseOrderId', 'type'] })
    }),
  ],
  follows: [follow(orders, keepCredits)],
  dictionaries: {
    capital_credit_type: [
      [CREDIT_TYPE.seller, '货款', 'primary'],
      [CREDIT_TYPE.carrier, '运费', 'primary'],
      [CREDIT_TYPE.sundery, '杂费', 'primary'],
    ],
    capital_credit_status: [
      [CREDIT_STATUS.onAccount, '挂帐中', 'warning'],
      [CREDIT_STATUS.settled, '已结清', 'success'],
    ],
  },
}
