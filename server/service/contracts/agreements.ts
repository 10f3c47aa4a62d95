import { runningOn, wasApproved } from '../approvals/records'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { get, post, put } from '../core/route'
import { besides } from '../core/saves'
import { parseLines } from '../goods-lines/fields'
import { ownCompany } from '../partners/views'
import { readTerms } from './forms'
import {
  agreementFlow,
  agreementLines,
  agreements,
  agreementLine,
  contractFlow,
  CONTRACT_PATH as PATH,
  contracts,
  partyOn,
  UNSUBMITTED,
} from './records'
import { contractView } from './views'

function saveLines(call: Call, { id, contractId }: { id: number; contractId: number }) {
  agreementLines.save(call, { id }, parseLines(agreementLine, call.body))
  // Only a deletion of the contract rests on them. The other firm's answer does not: it sees none.
  const isDeletable = contractFlow.allows(contracts.get(call, contractId), 'remove')
  if (isDeletable) call.touched.add(besides(contractId))
  return { id }
}

/** Detail pages also ask with a contract's id, before they list its agreements. */
function show(call: Call) {
  if (contracts.find(call, call.path.id)) {
    // Without its id: the page goes by what it has read of the contract itself.
    return { ...contractView(contracts.visible(call, call.path.id), call), id: undefined }
  }
  const agreement = agreements.own(call, call.path.id)
  const contract = contracts.get(call, agreement.contractId)
  const itemList = agreementLines.of(call, agreement)
  const parties = { ...partyOn(contract, 'seller'), ...partyOn(contract, 'buyer') }
  return { ...parties, ...agreement, parentId: contract.id, itemList }
}

export function removeAgreements(call: Call, contract: { id: number }) {
  for (const agreement of agreements.all(call, { contractId: contract.id })) {
    if (wasApproved(call, agreement) || runningOn(call, agreement)) {
      refuse('该合同有审批中或已审批通过的补充协议，不能删除')
    }
    agreementLines.clear(call, agreement)
    agreements.remove(call, agreement)
  }
}

export const agreementRoutes = [
  get(`${PATH}/getInfoAgreement/:id`, show),
  post(`${PATH}/addAgreement`, (call) => {
    // Each of a pushed contract's two firms keeps agreements of its own on it.
    const contract = contracts.visible(call, call.input.contractId)
    const fields = { ...readTerms(call), ...UNSUBMITTED, contractId: contract.id }
    return saveLines(call, agreements.create(call, fields))
  }),
  put(`${PATH}/editAgreement`, (call) => {
    const agreement = agreements.own(call, call.input.id)
    return saveLines(call, agreementFlow.move(call, agreement, 'edit', readTerms(call)))
  }),
  get('/steel/steel/textconfig/getContractTextconfig', (call) => {
    const { contractContent } = ownCompany(call, call.firmId)
    return { salesContent: contractContent, purchaseContent: contractContent }
  }),
]
