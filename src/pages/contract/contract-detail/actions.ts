import { CONTRACT, CONTRACT_EDITABLE, CONTRACT_TYPE, type Contract } from '@common/contract'
import type { Approval } from '@/composables/useApproval'
import { navigateTo } from '@/kit/navigation'
import type { Action } from '@/utils/actions'
import { isPushedToUs } from '@/utils/pushed'

/** The agreement pages' query `creatType`. Its numbers are the reverse of `contractType`'s. */
export const AGREEMENT_OF = { sales: 1, purchase: 2 } as const

const isPurchase = (contract: Partial<Contract>) => contract.contractType === CONTRACT_TYPE.purchase

export const creatTypeOf = (contract: Partial<Contract>) =>
  isPurchase(contract) ? AGREEMENT_OF.purchase : AGREEMENT_OF.sales

/** How a pushed contract is changed: by the firm that has pushed it. */
export function wayToModify(contract: Contract) {
  const isTheirs = isPushedToUs(contract)
  if (contract.status === CONTRACT.pushed) return isTheirs ? '请“退回”，由对方修改' : '请先“退回”'
  if (contract.status === CONTRACT.returned) return isTheirs ? '请由对方修改' : '请直接“修改”'
  if (contract.status === CONTRACT.confirmed) return '请“添加补充协议”'
}

/** "修改" of a contract or an agreement: always offered, and refused in the wrong state. */
export const editAction = (
  status: number,
  openForm: () => unknown,
  approval: Approval,
  editable = CONTRACT_EDITABLE,
): Action => ({
  label: '修改',
  run: () => (editable.includes(status) ? openForm() : approval.refuse('此订单当前状态不可修改')),
})

/** The to-do list opens purchase contracts on the sales page too, so the type chooses the forms. */
export function changeActions(contract: Contract, approval: Approval): Action[] {
  const { id, status } = contract
  return [
    editAction(
      status,
      () =>
        isPurchase(contract)
          ? navigateTo('/pages/contract/addprocure/edit-contract', { contractId: id })
          : navigateTo('/pages/contract/contract-add/contract-edit', { id }),
      approval,
      // What another firm has pushed to ours is theirs to change.
      isPushedToUs(contract) ? [] : [...CONTRACT_EDITABLE, CONTRACT.returned],
    ),
    {
      label: '添加补充协议',
      run: () =>
        navigateTo('/pages/contract/contract-detail/agreementEdit', {
          creatType: creatTypeOf(contract),
          contractId: id,
        }),
    },
  ]
}
