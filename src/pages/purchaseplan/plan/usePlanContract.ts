import { shallowRef } from 'vue'
import type { ContractRow } from '@common/contract'
import type { PlanDraft } from '@common/plan'
import { getContract } from '@/api/contract'
import { useChoice } from '@/composables/useChoice'
import { useSideReading } from '@/composables/useSideReading'

/** The sales contract that a plan's form is linked to. */
export function usePlanContract(form: PlanDraft) {
  const contract = shallowRef<ContractRow>()

  function take(chosen: ContractRow) {
    const { id, contractName, buyerFullName } = chosen
    contract.value = chosen
    Object.assign(form, { salesContractId: id, contractName, buyerFullName })
  }

  /** A new plan starts from its contract's goods; a stored one keeps its own. */
  const startFrom = useChoice(
    ({ id }: ContractRow) => getContract(id),
    ({ itemList }, chosen) => {
      const { project, sysUserName } = chosen
      take(chosen)
      Object.assign(form, { project, sysUserName, itemList })
    },
  )

  const readStored = useSideReading(async (id: number) => {
    const { code, data } = await getContract(id)
    if (code === 200) contract.value ??= data
  })
  if (form.salesContractId) readStored(form.salesContractId)

  return { contract, linkContract: form.id ? take : startFrom }
}
