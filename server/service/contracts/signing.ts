import { SIGNING, signingIs } from '@common/contract'
import { isMember } from '../account/people'
import type { Call, OpenCall } from '../core/call'
import { HOSTED, keyedAddress } from '../core/hosted'
import { Kind } from '../core/kind'
import { Reply } from '../core/reply'
import { open, post } from '../core/route'
import { digest } from '../core/secrets'
import { standInPage } from '../core/stand-in'
import { contractFlow, contracts, type ContractRecord } from './records'

const SIGN = `${HOSTED}/sign`

const page = standInPage('电子签署', '/static/signing.svg')
const PAGES = {
  asking: page(
    '电子签署（模拟）',
    '本页由内置服务提供，用于代替真实的电子签署，只记录签署结果，不会加盖电子印章。',
    '确认签署',
  ),
  signed: page('签署已完成', '请点击左上角返回，确认该合同。'),
  spent: page('签署链接已失效', '请返回后重新发起签署。'),
}

interface Invitation {
  contractId: number
  /** Who asked for it. Once they have left the firm, they sign nothing for it. Old ones lack this. */
  userId?: number
  /** The push that it was made for. Taken back, the contract may be pushed again with other terms. */
  pushId?: number
  keyHash: string
}

/** The address at which a contract can be signed; only the latest one holds. */
const invitations = new Kind<Invitation>('signingInvitation', {
  label: '签署链接',
  indexes: ['contractId', 'keyHash'],
})

const awaitsSignature = (contract: ContractRecord) =>
  contractFlow.allows(contract, 'sign') && signingIs(contract, SIGNING.awaitsReceiver)

/** Answers as the e-sign service does: `code` 0 is its success. */
function invite(call: Call) {
  const contract = contracts.first(call, { otherFirm: call.firmId, letsignCode: call.path.code })
  if (!contract || !awaitsSignature(contract)) {
    return new Reply({ code: 1, data: { description: '没有待贵司签署的文件' } })
  }
  // What is signed are the terms that the page shows.
  call.basis.add(contract.id)
  invitations.removeAll(call, { contractId: contract.id })
  const { url, keyHash } = keyedAddress(SIGN)
  const pushId = contract.exchange?.id
  invitations.insert(call, { contractId: contract.id, userId: call.user.id, pushId, keyHash })
  return new Reply({ code: 0, data: { signUrl: url } })
}

function contractToSign(call: OpenCall) {
  const invitation = invitations.first(call, { keyHash: digest(call.path.key) })
  const contract = invitation && contracts.get(call, invitation.contractId)
  if (!contract?.otherFirmId || !invitation?.userId) return
  const isHolding =
    contract.exchange?.id === invitation.pushId &&
    isMember(call, contract.otherFirmId, invitation.userId)
  return isHolding && awaitsSignature(contract) ? contract : undefined
}

function sign(call: OpenCall) {
  const contract = contractToSign(call)
  if (!contract) return PAGES.spent
  contracts.update(call, contract, SIGNING.signed)
  call.touched.add(contract.id)
  invitations.removeAll(call, { contractId: contract.id })
  return PAGES.signed
}

export const signingRoutes = [
  post('/system/contract/letsigncontract/signConrtactByType/:code', invite),
  open.get(`${SIGN}/:key`, (call) => (contractToSign(call) ? PAGES.asking : PAGES.spent)),
  open.post(`${SIGN}/:key`, sign),
]
