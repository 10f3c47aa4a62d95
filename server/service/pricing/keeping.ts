import type { Period } from '@common/contract'
import { PLAN_EDITABLE } from '@common/plan'
import { agreedPeriods, changePurchasePrice, isInUse } from '@common/priced-line'
import { contracts, type ContractRecord } from '../contracts/records'
import type { Context } from '../core/call'
import { savedAlong } from '../core/saves'
import type { StoredLine } from '../goods-lines/lines'
import {
  PLAN_LINE_TYPE,
  plans,
  priceChecks,
  projects,
  type LineFields,
  type Plan,
} from '../plans/records'
import { asText } from './basis'
import { allLinesOf, lines, recount, type PriceCheck, type PricedLine } from './records'

type PlanLine = StoredLine<LineFields>

/** What is new in what a line has copied. */
interface News {
  site?: Pick<PricedLine, 'projectId' | 'projectName'>
  terms?: Partial<Pick<PricedLine, 'weight' | 'steelContractPricing'>>
}

type NewsFor = (priced: PricedLine) => News | undefined

/**
 * Until a price check is submitted, its lines follow what they have copied. New terms count as a save of
 * it, because a form that is open would bring the former ones back. No form changes the site.
 */
function keepUp(context: Context, checks: PriceCheck[], newsFor: NewsFor) {
  for (const check of checks) {
    let hasNewWeight = false
    for (const line of allLinesOf(context, check)) {
      const { site, terms } = newsFor(line.priced) ?? {}
      if (!site && !terms) continue
      const priced = { ...line.priced, ...site, ...terms }
      const update = () => lines.update(context, line, { priced })
      if (terms) {
        changePurchasePrice(priced)
        savedAlong(context, check.id, update)
        hasNewWeight ||= !!terms.weight && isInUse(line)
      } else update()
    }
    if (hasNewWeight) recount(context, check)
  }
}

/** What the running call changes on a plan, by the ids of the plan's lines. */
const newsOfPlan = new WeakMap<Context, Map<number, NewsFor>>()

/**
 * Only notes what has changed. A plan may have thousands of priced lines, and they can be read once in a
 * call, but not once for each line of the plan.
 */
export function notePlanLine(context: Context, line: PlanLine, before = line) {
  const { bissinessType, projectId, preWeight } = line
  const isMoved = projectId !== before.projectId
  const isReweighed = preWeight !== before.preWeight
  if (bissinessType !== PLAN_LINE_TYPE || !(isMoved || isReweighed)) return
  const { projectName } = projects.get(context, projectId)
  const news = newsOfPlan.get(context) ?? new Map<number, NewsFor>()
  news.set(line.id, ({ weight }) => ({
    site: isMoved ? { projectId, projectName } : undefined,
    // Another weight than the plan's has been typed, and stays.
    terms: isReweighed && weight === before.preWeight ? { weight: preWeight } : undefined,
  }))
  newsOfPlan.set(context, news)
}

/**
 * Lines that have the contract's `former` periods follow it; others have been typed, and stay. While the
 * price check is in approval, or there are none to follow, it remembers which ones those were.
 */
function followPeriods(context: Context, check: PriceCheck, agreed: Period[], former: string) {
  const canFollow = PLAN_EDITABLE.includes(check.status) && !!agreed.length
  priceChecks.update(context, check, { formerPeriods: canFollow ? undefined : former })
  if (!canFollow) return
  keepUp(context, [check], ({ steelContractPricing, purchaseTime }) =>
    asText(steelContractPricing) === former
      ? { terms: { steelContractPricing: agreedPeriods(agreed, purchaseTime) } }
      : undefined,
  )
}

/** For a price check that can be changed now: its contract may have got other periods before that. */
export function catchUp(context: Context, check: PriceCheck) {
  if (check.formerPeriods === undefined) return
  const { salesContractId } = plans.get(context, check.planId)
  const { steelContractPricing: agreed } = contracts.get(context, salesContractId)
  followPeriods(context, check, agreed, check.formerPeriods)
}

function keepPeriods(
  context: Context,
  planId: number,
  { steelContractPricing: agreed }: ContractRecord,
  { steelContractPricing: former }: ContractRecord,
) {
  if (asText(agreed) === asText(former)) return
  for (const check of priceChecks.all(context, { planId })) {
    followPeriods(context, check, agreed, check.formerPeriods ?? asText(former))
  }
}

/** A plan is stored after its lines. */
export function keepToPlan(context: Context, plan: Plan, before = plan) {
  const news = newsOfPlan.get(context)
  newsOfPlan.delete(context)
  if (news) {
    const open = priceChecks.all(context, { planId: plan.id, status: PLAN_EDITABLE })
    keepUp(context, open, (priced) => news.get(priced.planItemId)?.(priced))
  }

  if (plan.salesContractId === before.salesContractId) return
  const contractOf = ({ salesContractId }: Plan) => contracts.get(context, salesContractId)
  keepPeriods(context, plan.id, contractOf(plan), contractOf(before))
}

export function keepToContract(context: Context, contract: ContractRecord, before = contract) {
  for (const planId of plans.distinct(context, 'id', { salesContractId: contract.id })) {
    keepPeriods(context, planId, contract, before)
  }
}
