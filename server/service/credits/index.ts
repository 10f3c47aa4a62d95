import { CREDIT, CREDIT_TYPE } from '@common/credit'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { orders } from '../purchase/records'
import { waybills } from '../waybills/records'
import { keepCredits, keepWoundUp } from './keeping'
import { CREDIT_PATH, credits, creditView } from './records'

/** What the firm owes on its purchase orders. Credits follow their order; nobody types one in. */
export const creditsArea: Area = {
  name: 'credits',
  routes: resource(CREDIT_PATH, credits, {
    list: { equal: ['purchaseOrderId', 'type'], row: creditView },
    getVisible: creditView,
  }),
  follows: [follow(orders, keepCredits), follow(waybills, keepWoundUp)],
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
