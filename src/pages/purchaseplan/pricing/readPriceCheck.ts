import type { SupplierBlock } from '@common/price-check'
import type { ApiResult } from '@common/protocol'
import { getPricingByPlanId } from '@/api/pricing'
import { readPlan, type PlanWithContract } from '../plan/readPlan'

export interface PriceCheck {
  /** The ids of its plan and of itself, joined by ",". */
  id: string
  plan: PlanWithContract
  blocks: SupplierBlock[]
}

/** A price check with its plan; fails with the service's text where either cannot be read. */
export async function readPriceCheck(key: string): Promise<ApiResult<PriceCheck>> {
  const [planId] = key.split(',')
  const [plan, pricing] = await Promise.all([readPlan(planId), getPricingByPlanId(key)])
  const refusal = [plan, pricing].find((reply) => reply.code !== 200)
  if (refusal) throw refusal.msg
  const blocks = pricing.data?.pricingSupplierList ?? []
  return { ...pricing, data: { id: key, plan: plan.data, blocks } }
}
