import { SIGNING, signingIs } from '@common/contract'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { post } from '../core/route'
import { reachableFirm } from '../partners/lookups'
import { purchaseContractOf } from './lookups'
import { CONTRACT_PATH as PATH, contractFlow, contracts } from './records'

function push(call: Call) {
  const contract = contracts.get(call, purchaseContractOf(call, call.path.id).id)
  contractFlow.check(call, contract, 'push')
  if (signingIs(contract, SIGNING.awaitsSender)) refuse('电子合同未签署，请签署电子合同')
  const supplier = reachableFirm(call, { qualificationNum: contract.sellerCode ?? '' })
  contractFlow.move(call, contract, 'push', { otherFirmId: supplier?.id, receiver: undefined })
}

const receiver = ({ user }: Call) => ({ sysUserId: user.id, sysUserName: user.nickName })

function confirm(call: Call) {
  const contract = contracts.visible(call, call.path.id)
  if (contract.firmId === call.firmId) {
    contractFlow.check(call, contract, 'noteConfirmed')
    if (contract.otherFirmId) refuse('合同已推送给供应商，须由供应商登录后确认')
    return void contractFlow.move(call, contract, 'noteConfirmed')
  }
  // It may have been called back, changed and pushed again since the supplier's page read it.
  call.subjects.add(contract.id)
  contractFlow.move(call, contract, 'confirm', { receiver: receiver(call) })
  if (signingIs(contract, SIGNING.awaitsReceiver)) refuse('请先签署电子合同')
}

function sendBack(call: Call) {
  const contract = contracts.visible(call, call.path.id)
  if (contract.firmId === call.firmId) contractFlow.move(call, contract, 'recall')
  else contractFlow.move(call, contract, 'sendBack', { receiver: receiver(call) })
}

/**
 * An approved purchase contract goes to the supplier's firm, which confirms or returns it. Where
 * there is no such firm, the buyer notes the answer.
 */
export const pushingRoutes = [
  post(`${PATH}/pushContractToSupplier/:id`, push),
  post(`${PATH}/pushContractConfirm/:id`, confirm),
  post(`${PATH}/pushContractBack/:id`, sendBack),
]
