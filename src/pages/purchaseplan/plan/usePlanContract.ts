import { ref, shallowRef } from 'vue'
import { getConfigProjectById, getContract, type ContractRow } from '@/api/contract'
import type { PlanDraft } from '@/api/purchaseplan'
import { newestOnly } from '@/utils/async'

/** The sales contract that a plan's form is linked to, and the project names configured on it. */
export function usePlanContract(form: PlanDraft) {
  const contract = shallowRef<ContractRow>()
  const projectNames = ref<string[]>([])
  const askContract = newestOnly(getContract)
  const askProjectNames = newestOnly(getConfigProjectById)

  async function readContract(id: number) {
    const reply = await askContract(id)
    if (reply?.code !== 200) return
    contract.value = reply.data
    // A new plan starts from its contract's goods; a stored one keeps its own.
    if (!form.id) form.itemList = reply.data.itemList
  }

  async function readProjectNames(id: number) {
    const reply = await askProjectNames(id)
    if (reply?.code === 200) projectNames.value = reply.data ?? []
  }

  const read = (id: number) => Promise.all([readContract(id), readProjectNames(id)])

  function linkContract(chosen: ContractRow) {
    const { id, contractName, buyerFullName, project } = chosen
    contract.value = chosen
    Object.assign(form, { salesContractId: id, contractName, buyerFullName })
    if (!form.id) form.project = project
    read(id)
  }

  if (form.salesContractId) read(form.salesContractId)
  return { contract, projectNames, linkContract }
}
