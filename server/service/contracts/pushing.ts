import { SIGNING, signingIs } from '@common/contract'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { post } from '../core/route'
import { besides } from '../core/saves'
import { reachableFirm } from '../partners/lookups'
import { addressOf, exchangedBy } from '../partners/sending'
import { purchaseContractOf } from './lookups'
import { CONTRACT_PATH as PATH, contractFlow, contracts } from './records'

function push(call: Call) {
  const contract = contracts.get(call, purchaseContractOf(call, call.path.id).id)
  contractFlow.check(call, contract, 'push')
  if (signingIs(contract, SIGNING.awaitsSender)) refuse('电子合同未签署，请签署电子合同')
  const address = addressOf(call, contract.sellerCode ?? '', contract.sellerId)
  const supplier = reachableFirm(call, address)
  contractFlow.move(call, contract, 'push', {
    ...exchangedBy(call),
    otherFirmId: supplier?.id,
    receiver: undefined,
  })
  return { isReached: !!supplier }
}

/** What the supplier's answer stores: whoever gives it handles the contract there. */
const answeredBy = (call: Call) => ({
  ...exchangedBy(call),
  receiver: { sysUserId: call.user.id, sysUserName: call.user.nickName },
})

function confirm(call: Call) {
  const contract = contracts.visible(call, call.path.id)
  // Nobody calls the order off without knowing that it is agreed.
  if (contract.purchaseOrderId) call.touched.add(besides(contract.purchaseOrderId))
  if (contract.firmId === call.firmId) {
    contractFlow.check(call, contract, 'noteConfirmed')
    if (contract.otherFirmId) refuse('合同已推送给供应商，须由供应商登录后确认')
    return void contractFlow.move(call, contract, 'noteConfirmed')
  }
  // It may have been called back, changed and pushed again since the supplier's page read it.
  call.subjects.add(contract.id)
  contractFlow.move(call, contract, 'confirm', answeredBy(call))
  if (signingIs(contract, SIGNING.awaitsReceiver)) refuse('请先签署电子合同')
}

function sendBack(call: Call) {
  const contract = contracts.visible(call, call.path.id)
  if (contract.firmId === call.firmId) {
    contractFlow.move(call, contract, 'recall', exchangedBy(call))
  } else {
    contractFlow.move(call, contract, 'sendBack', answeredBy(call))
  }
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
