import { isYes } from '@common/flag'
import type { Id } from '@common/protocol'
import { getContract, getInfoAgreement } from '@/api/contract'

/** A contract for its detail page: with its agreements only where the service releases them. */
export async function readContract(id: Id) {
  const reply = await getContract(id)
  if (reply.code !== 200 || !reply.data) return reply
  const { parentId, steelContractList } = reply.data
  const released = isYes(parentId) && (await getInfoAgreement(id)).code === 200
  reply.data.steelContractList = (released && steelContractList) || []
  return reply
}
