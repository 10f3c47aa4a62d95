/*
 * Certifies a company through an agent in three steps. The submitted form starts an attempt and
 * answers the address of a letter, the uploaded photo of that letter sets the remitted amount, and
 * typing this amount back proves the account. The attempt carries the state from step to step, and
 * flow decides which step may come next.
 */
import { randomInt } from 'node:crypto'
import { realNameOf } from '../account/people'
import type { Call, UserCall } from '../core/call'
import { field, filled, parse } from '../core/fields'
import { HOSTED, keyedAddress } from '../core/hosted'
import { refuse } from '../core/reply'
import { certified, open } from '../core/route'
import { digest } from '../core/secrets'
import {
  attempts,
  COMPANY_AUTH,
  flow,
  prove,
  startAttempt,
  STATE,
  stepRoute,
  type Attempt,
} from './attempts'
import { branchOf, searchBanks } from './banks'
import { letterOf } from './letter'
import { licenceForm } from './licence'
import { idCardNumber } from './person'

const LETTER = `${HOSTED}/letter`

/** What is remitted where DEMO_CODE is set, in yuan. */
export const DEMO_AMOUNT = 0.18

const agentForm = licenceForm.extend({
  corporateName: filled('请输入法定代表人姓名'),
  corporateIdCard: idCardNumber('请输入正确的法定代表人身份证号码'),
  entBankName: filled('请选择开户总行'),
  entBankCode: filled('请选择开户支行名称'),
  entBankCard: field.text.refine((card) => /^\d{8,32}$/.test(card), '请输入正确的企业对公账户'),
})

function start(call: UserCall) {
  const form = parse(agentForm, call.input)
  const { corporateIdCard, entBankName, entBankCode, entBankCard, ...licence } = form
  // The form names bank and branch separately, so a branch code that isn't found under that bank
  // is refused.
  const branch = branchOf(entBankName, entBankCode) ?? refuse('开户支行不属于所选的总行')
  const account = {
    tenantBankName: entBankName,
    tenantBankDeposit: branch.name,
    tenantOpenNum: branch.code,
    tenantBankNum: entBankCard,
  }
  const agency = { agentName: realNameOf(call.user), corporateIdCard, account }
  // The attempt stores the hash, and the letter's route digests the key from the address to find
  // it.
  const { url, keyHash } = keyedAddress(LETTER)
  const attempt = startAttempt(call, { ...licence, agency, keyHash, status: STATE.awaitsLetter })
  return { verifyId: attempt.id, authLicenceUrl: url }
}

/**
 * The embedded service moves no money: its operator's console stands in for the bank statement. What
 * an account has received holds for the company's next attempts too, since nothing else arrives.
 */
function remit(call: Call, { entName, firmId, agency }: Attempt) {
  if (call.settings.demoCode) return DEMO_AMOUNT
  const earlier = attempts
    .all(call, { firm: firmId })
    .find((it) => it.remitted && it.agency?.account.tenantBankNum === agency?.account.tenantBankNum)
  if (earlier) return earlier.remitted
  // The upper bound is exclusive, so the amount runs from 0.01 to 0.99.
  const amount = randomInt(1, 100) / 100
  console.log(`Remitted to ${entName}: ${amount.toFixed(2)}`)
  return amount
}

/** An agent certifies the company by its stamped letter and the amount that its account received. */
export const agentRoutes = [
  certified.post(`${COMPANY_AUTH}/queryBank`, ({ input }) =>
    searchBanks(parse(field.text, input.name), input.code),
  ),
  certified.post(`${COMPANY_AUTH}/submitAgentCert`, start),

  open.get(`${LETTER}/:key`, (call) =>
    letterOf(
      attempts.first(call, { keyHash: digest(call.path.key) }) ??
        refuse('授权书已失效，请返回重新提交认证'),
    ),
  ),

  stepRoute('submitAuthLicense', (call, attempt) => {
    // Checked before remit, so that a step out of turn draws and logs no amount.
    flow.check(call, attempt, 'giveLetter')
    const authLicense = parse(filled('请上传授权书照片'), call.input.authLicense)
    // An attempt that already has an amount keeps it when the letter is given again.
    const remitted = attempt.remitted ?? remit(call, attempt)
    flow.move(call, attempt, 'giveLetter', { authLicense, remitted })
  }),

  stepRoute('submitVerifyAmount', (call, attempt) => {
    // Exact comparison works here: 37 / 100 and the typed 0.37 are the same number, and so is
    // 0.370.
    const amount = Number(parse(filled('请输入打款金额'), call.input.verifyAmount))
    prove(
      call,
      attempt,
      'giveAmount',
      () => amount === attempt.remitted || refuse('打款金额不正确，请按对公账户的到账金额填写'),
    )
  }),
]
