/*
 * Takes a company from its licence to a proven attempt in three calls: submit the licence, have a
 * code sent, give the code. The attempt's status carries the progress between them, and
 * `resultRoute` then concludes it.
 */
import { redeemSmsCode, sendSmsCode } from '../account/codes'
import { realNameOf } from '../account/people'
import type { Call } from '../core/call'
import { filled, parse } from '../core/fields'
import { certified } from '../core/route'
import { COMPANY_AUTH, flow, prove, startAttempt, STATE, stepRoute, type Attempt } from './attempts'
import { licenceForm } from './licence'

/**
 * Sending and redeeming must name the same purpose and phone. The attempt's id ties a code to that
 * attempt.
 */
const smsFor = ({ user }: Call, attempt: Attempt) => ({
  purpose: `company certification ${attempt.id}`,
  phone: user.phonenumber,
})

/** The legal representative certifies the company by a code sent to their own number. */
export const legalPersonRoutes = [
  certified.post(`${COMPANY_AUTH}/submitCorporateCert`, (call) => {
    const licence = { ...parse(licenceForm, call.input), corporateName: realNameOf(call.user) }
    return { verifyId: startAttempt(call, { ...licence, status: STATE.awaitsCode }).id }
  }),

  stepRoute('sendEntAuthSmscode', (call, attempt) => {
    flow.check(call, attempt, 'sendCode')
    sendSmsCode(call, smsFor(call, attempt))
  }),

  stepRoute('submitEntAuthSmscode', (call, attempt) => {
    // An empty code is refused before `prove`, so it does not count as a wrong try.
    const code = parse(filled('请输入短信验证码'), call.input.smsCode)
    prove(call, attempt, 'giveCode', () => redeemSmsCode(call, smsFor(call, attempt), code))
  }),
]
