/*
 * Builds the body of a shipping notice from a plan, using the trader as sender, the manager as
 * leader and the confirmed demo contract for the supplier.
 */
import { today } from '@common/days'
import type { PurchasePlan } from '@common/plan'
import { PEOPLE } from '../account/seed'
import { demoContract } from '../contracts/demo'
import { CONTRACTS } from '../contracts/seed'
import type { Demo } from '../core/demo'

/** What the notice form would send for a plan of the buying firm; `changes` go into every line. */
export function noticeForm(demo: Demo, plan: PurchasePlan, changes: object = {}) {
  const trader = demo.as(PEOPLE.trader)
  const contract = demoContract(trader, CONTRACTS.confirmed)
  // The set avoids naming a mill twice when the plan line already has it. Changes are spread last,
  // so they can replace even the mills.
  const lines = plan.itemList.map((line) => ({
    ...line,
    goodsSteelmills: [...new Set([line.goodsSteelmill, '北辰钢铁'])],
    ...changes,
  }))
  return {
    planId: plan.id,
    toEntId: contract.sellerId,
    contractId: contract.id,
    toUserName: '赵强',
    toLeaderName: '赵海',
    fromUserId: trader.call.user.id,
    fromLeaderId: demo.as(PEOPLE.manager).call.user.id,
    noticeTime: today(),
    remark: '请随车附质保书，到场前两小时联系收货人。',
    itemContent: JSON.stringify(lines),
  }
}
