import { shallowRef } from 'vue'
import type { ContractRow } from '@common/contract'
import type { PlanDraft } from '@common/plan'
import { getContract } from '@/api/contract'
import { newestOnly } from '@/utils/async'

/** The sales contract that a plan's form is linked to. */
export function usePlanContract(form: PlanDraft) {
  const contract = shallowRef<ContractRow>()
  const askContract = newestOnly(getContract)

  async function readContract(id: number) {
    const reply = await askContract(id)
    if (reply?.code !== 200 || !reply.data) return
    contract.value = reply.data
    // A new plan starts from its contract's goods; a stored one keeps its own.
    if (!form.id) form.itemList = reply.data.itemList
  }

  function linkContract(chosen: ContractRow) {
    const { id, contractName, buyerFullName, project, sysUserName } = chosen
    contract.value = chosen
    Object.assign(form, { salesContractId: id, contractName, buyerFullName })
    if (!form.id) Object.assign(form, { project, sysUserName })
    readContract(id)
  }

  if (form.salesContractId) readContract(form.salesContractId)
  return { contract, linkContract }
}
