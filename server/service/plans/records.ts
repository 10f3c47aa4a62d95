import { roundWeight, sumOf } from '@common/decimal'
import type { ProjectFields } from '@common/delivery-project'
import {
  PLAN,
  PLAN_EDITABLE,
  type PlanLine,
  type PlanRow,
  type PurchasePricing,
} from '@common/plan'
import type { Context } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned, type Ownership, type Stamps } from '../core/kind'
import { defineLines } from '../goods-lines/lines'

export const PLAN_PATH = '/steel/purchase/purchaseplan'

/** The `bissinessType` of plan lines. */
export const PLAN_LINE_TYPE = 17

type PlanFields = Omit<PlanRow, keyof Stamps | keyof Ownership>
export type Plan = Owned<PlanFields>
export type PriceCheckFields = Omit<PurchasePricing, keyof Stamps> & {
  /** Nothing, or not all that is in use, has been ordered. */
  unordered?: boolean
  /** The periods of its sales contract that it last followed, where that has others by now. */
  formerPeriods?: string
}

/** The project's own fields are not stored with a line, so that they are never out of date. */
export type LineFields = Omit<PlanLine, keyof ProjectFields | 'id'> & {
  id: number | null
  remark: string
}

export const projects = new FirmKind<ProjectFields>('planProject', {
  label: '项目',
  search: (project) => [project.projectCompany, project.projectName, project.projectAddress],
})

export const plans = new FirmKind<PlanFields>('purchaseplan', {
  label: '采购计划',
  search: (plan) => [plan.id, plan.name, plan.sysUserName],
  indexes: ['salesContractId'],
})

export const planFlow = defineFlow(plans, {
  edit: { from: PLAN_EDITABLE, refusal: '该计划的核价单正在审批或已审批通过，不能修改' },
  remove: { from: PLAN_EDITABLE, refusal: '该计划的核价单正在审批或已审批通过，不能删除' },
})

export const planLines = defineLines<PlanFields, LineFields>(plans, {
  type: PLAN_LINE_TYPE,
  checkEditable: (call, plan) => planFlow.check(call, plan, 'edit'),
  totals: (lines) => ({ totalWeight: roundWeight(sumOf(lines, (line) => line.preWeight)) }),
})

/** The heads of the price checks, which their plan lists. What they hold is the pricing area's. */
export const priceChecks = new FirmKind<PriceCheckFields>('purchasepricing', {
  label: '核价单',
  indexes: ['planId', 'unordered'],
  computed: ({ purchaseWeight, okWeight }) => ({
    unordered: !purchaseWeight || purchaseWeight < okWeight,
  }),
})

/** A plan is not approved itself: it stands where its most advanced price check does. */
export function keepPlanStatus(context: Context, { planId }: PriceCheckFields) {
  const { draft, withdrawn, running, approved, rejected } = PLAN
  const states = priceChecks.all(context, { planId }).map((check) => check.status)
  const status = [approved, running, draft, rejected, withdrawn].find((at) => states.includes(at))
  plans.update(context, { id: planId }, { status: status ?? draft })
}
