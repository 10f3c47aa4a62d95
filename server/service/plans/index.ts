import { PLAN } from '@common/plan'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { resource } from '../core/resource'
import { del } from '../core/route'
import { besides, checkSeen } from '../core/saves'
import { removeLine } from '../goods-lines/lines'
import { checkSources, tellLines } from '../goods-lines/sources'
import { readLines, readPlan } from './forms'
import { projectRoutes } from './projects'
import { keepPlanStatus, PLAN_PATH, planFlow, planLines, plans, priceChecks } from './records'
import { seedPlans } from './seed'
import { planView } from './views'

const planRoutes = resource(PLAN_PATH, plans, {
  list: { contain: ['name'] },
  getVisible(plan, call) {
    const view = planView(call, plan)
    // The page also deletes price checks, without reading them.
    for (const { id } of view.purchasePricingList) call.subjects.add(id)
    return tellLines(call, view)
  },
  add(call) {
    const plan = readPlan(call)
    checkSources(call, readLines(call), '合同')
    return { ...plan, status: PLAN.draft, totalWeight: 0, createBy: call.user.nickName }
  },
  update(plan, call) {
    planFlow.check(call, plan, 'edit')
    return readPlan(call, plan)
  },
  saved: (plan, call) => planLines.save(call, plan, readLines(call)),
  remove(plan, call) {
    planFlow.check(call, plan, 'remove')
    checkSeen(call, besides(plan.id), '该计划有新的核价、询价或报价')
    priceChecks.removeAll(call, { planId: plan.id })
    planLines.clear(call, plan)
  },
})

/**
 * Purchase plans, each made for an approved sales contract, and the delivery projects that they
 * name. A plan has no approval of its own: its state follows the most advanced of its price checks.
 * The kind of those stands in `records.ts` here, because the pricing area imports this one and
 * never the reverse.
 */
export const plansArea: Area = {
  name: 'plans',
  routes: [
    ...planRoutes,
    del('/steel/purchase/purchaseplanitem/:id', removeLine),
    ...projectRoutes,
  ],
  follows: [follow(priceChecks, keepPlanStatus)],
  dictionaries: {
    purchase_plan_status: [
      [PLAN.draft, '待提交', 'primary'],
      [PLAN.withdrawn, '已经撤回', 'info'],
      [PLAN.running, '审批中', 'warning'],
      [PLAN.approved, '审批通过', 'success'],
      [PLAN.rejected, '审批驳回', 'danger'],
    ],
  },
  counters: (call) => ({ HJCount: plans.count(call, { firm: call.firmId }) }),
  seed: seedPlans,
}
