import type { Contract } from '@common/contract'
import type { PurchasePlan } from '@common/plan'
import type { ApiResult, Id } from '@common/protocol'
import { getContract } from '@/api/contract'
import { getPurchaseplan } from '@/api/purchaseplan'
import { actAs, actingPage } from '@/kit/stack'

export interface PlanWithContract extends PurchasePlan {
  /** Absent where the service refuses it. */
  contract?: Contract
}

/** A plan, with the sales contract that it buys for. */
export async function readPlan(id: Id): Promise<ApiResult<PlanWithContract>> {
  const reader = actingPage()
  const reply = await getPurchaseplan(id)
  if (reply.code !== 200 || !reply.data?.salesContractId) return reply
  // Price checks rest on both, so both count as read by the same page.
  // Only a refusal means that there is none: without an answer the page can't be shown.
  const { code, data } = await actAs(reader, () => getContract(reply.data.salesContractId!))
  const contract = code === 200 ? data : undefined
  return { ...reply, data: { ...reply.data, contract } }
}
