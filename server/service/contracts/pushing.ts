import { SIGNING, signingIs } from '@common/contract'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { post } from '../core/route'
import { receiverOf } from '../partners/lookups'
import { purchaseContractOf } from './lookups'
import { CONTRACT_PATH as PATH, contractFlow, contracts } from './records'

function push(call: Call) {
  const contract = contracts.get(call, purchaseContractOf(call, call.path.id).id)
  contractFlow.check(call, contract, 'push')
  if (signingIs(contract, SIGNING.awaitsSender)) refuse('电子合同未签署，请签署电子合同')
  const qualificationNum = contract.sellerCode ?? ''
  const supplier = receiverOf(call, { qualificationNum }, '该供应商尚未入驻，无法推送')
  contractFlow.move(call, contract, 'push', { otherFirmId: supplier.id, receiver: undefined })
}

const answer = (step: 'confirm' | 'sendBack') => (call: Call) => {
  const receiver = { sysUserId: call.user.id, sysUserName: call.user.nickName }
  const contract = contractFlow.move(call, contracts.visible(call, call.path.id), step, {
    receiver,
  })
  if (step === 'confirm' && signingIs(contract, SIGNING.awaitsReceiver)) refuse('请先签署电子合同')
}

/** An approved purchase contract goes to the supplier's firm, which confirms or returns it. */
export const pushingRoutes = [
  post(`${PATH}/pushContractToSupplier/:id`, push),
  post(`${PATH}/pushContractConfirm/:id`, answer('confirm')),
  post(`${PATH}/pushContractBack/:id`, answer('sendBack')),
]
