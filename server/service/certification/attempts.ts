import type { LicenceText } from '@common/certification'
import type { BankAccountFields } from '@common/company'
import { limitGuesses } from '../account/guesses'
import { firms } from '../account/people'
import type { Call, UserCall } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse, topLevel } from '../core/reply'
import { certified } from '../core/route'
import { DAY, timeAgo } from '../core/time'
import { accounts } from '../partners/records'
import { firmFor } from './licence'

export const COMPANY_AUTH = '/system/tenant/companyauth'

export const STATE = { awaitsCode: 1, awaitsLetter: 2, awaitsAmount: 3, proven: 4, certified: 5 }

interface AttemptFields extends LicenceText {
  status: number
  entLicense: string
  /** What an agent gives besides. */
  agency?: { agentName: string; corporateIdCard: string; account: BankAccountFields }
  /** The hash of the key in the address of the letter's template. */
  keyHash?: string
  authLicense?: string
  /** What was remitted to the company's account. */
  remitted?: number
}

export type Attempt = Owned<AttemptFields>

export const attempts = new FirmKind<AttemptFields>('certificationAttempt', {
  label: '认证申请',
  indexes: ['keyHash'],
})

export const flow = defineFlow(attempts, {
  sendCode: { from: [STATE.awaitsCode] },
  giveCode: { from: [STATE.awaitsCode], to: STATE.proven },
  giveLetter: { from: [STATE.awaitsLetter, STATE.awaitsAmount], to: STATE.awaitsAmount },
  giveAmount: { from: [STATE.awaitsAmount], to: STATE.proven, refusal: '请先上传授权书' },
  conclude: { from: [STATE.proven], to: STATE.certified, refusal: '认证尚未完成' },
})

export function startAttempt(call: UserCall, fields: AttemptFields) {
  // Abandoned attempts are deleted: they hold identity numbers, and a letter that can be opened.
  const unfinished = Object.values(STATE).filter((state) => state !== STATE.certified)
  attempts.removeAll(call, { status: unfinished, to: timeAgo(30 * DAY) })
  return attempts.create({ ...call, firmId: firmFor(call, fields).id }, fields)
}

/**
 * The route of a step in the caller's own attempt. The step acts for the company that is being
 * certified, whichever one the login works for.
 */
export function stepRoute(name: string, step: (call: Call, attempt: Attempt) => unknown) {
  function handle(call: UserCall) {
    const attempt = attempts.find(call, call.input.verifyId)
    if (attempt?.sysUserId !== call.user.id) refuse('认证申请不存在，请重新提交')
    // Another attempt may have taken the company, the name or the number meanwhile.
    if (firmFor(call, attempt).id !== attempt.firmId) refuse('认证申请已失效，请重新提交')
    return step({ ...call, firmId: attempt.firmId }, attempt)
  }
  // A wrong try must count although its call is refused.
  return certified.post(`${COMPANY_AUTH}/${name}`, handle, { atomic: false })
}

/** Wrong tries count against the company, so that a new attempt brings no new guesses. */
const guess = limitGuesses('wrongProof', { most: 5, hours: 24 })

/** Takes the step that proves an attempt, unless `check` refuses what was typed. */
export function prove(
  call: Call,
  attempt: Attempt,
  step: 'giveCode' | 'giveAmount',
  check: () => unknown,
) {
  // The app repeats this step when it has missed the result.
  if (attempt.status === STATE.proven) return
  flow.check(call, attempt, step)
  guess(call, String(attempt.firmId), check)
  flow.move(call, attempt, step)
}

export const resultRoute = stepRoute('getVerifyResult', (call, attempt) =>
  call.store.transaction(() => {
    flow.move(call, attempt, 'conclude', { keyHash: undefined })
    const { firmId: id, entName, entQualificationNum: qualificationNum, corporateName } = attempt
    firms.update(call, { id }, { entName, qualificationNum, corporateName, isAuth: 1 })
    // The remittance has proved that the account is the company's.
    if (attempt.agency) accounts.create(call, { ...attempt.agency.account, companyId: id })
    return topLevel({ msg: '认证成功' })
  }),
)
