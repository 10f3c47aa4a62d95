import { getContract, type Contract } from '@/api/contract'
import { getPurchaseplan, type PurchasePlan } from '@/api/purchaseplan'
import type { ApiResult, Id } from '@/api/request'

export interface PlanWithContract extends PurchasePlan {
  /** Absent where it could not be read. */
  contract?: Contract
}

/** A plan, with the sales contract that it buys for. */
export async function readPlan(id: Id): Promise<ApiResult<PlanWithContract>> {
  const reply = await getPurchaseplan(id)
  if (reply.code !== 200 || !reply.data.salesContractId) return reply
  const { data: contract } = await getContract(reply.data.salesContractId)
  return { ...reply, data: { ...reply.data, contract } }
}
