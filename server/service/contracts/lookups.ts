import type { Contract } from '@common/contract'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { contracts, sellingFirm } from './records'
import { contractView } from './views'

// For ids that come from outside: each of these refuses what the caller has no right to.

/** A contract of the caller's sales list: its firm's own, or one that was pushed to it. */
export function salesContractOf(call: Call, id: unknown): Contract {
  const contract = contracts.visible(call, id)
  if (sellingFirm(contract) !== call.firmId) refuse('请选择销售合同')
  return contractView(contract, call)
}

export function purchaseContractOf(call: Call, id: unknown): Contract {
  const contract = contracts.own(call, id)
  if (sellingFirm(contract) === call.firmId) refuse('请选择采购合同')
  return contractView(contract, call)
}
