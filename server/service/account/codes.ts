import { randomInt, randomUUID } from 'node:crypto'
import { isMobile } from '@common/user'
import type { Context, OpenCall } from '../core/call'
import { field } from '../core/fields'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { digest } from '../core/secrets'
import { MINUTE } from '../core/time'
import { countSms, guess } from './guesses'

// One-time codes. A wrong try must count although its call is refused, so a route that redeems
// a code is declared with `atomic: false`.

const LIFETIME = 5 * MINUTE
const SMS_TRIES = 3

interface CodeFields {
  /** What the code is good for. Anybody can ask for a code, so a new one voids no other. */
  subject: string
  uuid: string
  hash: string
  triesLeft: number
}

const codes = new Kind<CodeFields>('code', { label: '验证码', indexes: ['subject'] })

const codeText = ({ settings }: Context, digits: number) =>
  settings.demoCode || String(randomInt(10 ** digits)).padStart(digits, '0')

function issue(context: Context, text: string, fields: Omit<CodeFields, 'hash'>) {
  codes.expire(context, LIFETIME)
  codes.insert(context, { ...fields, hash: digest(fields.uuid + text) })
}

function redeem(context: Context, subject: string, text: string, uuid?: string) {
  const from = codes.expire(context, LIFETIME)
  const code =
    codes.first(context, { subject, uuid, from }, { descending: true }) ??
    refuse('验证码已失效，请重新获取')
  const isRight = code.hash === digest(code.uuid + text)
  if (isRight) return codes.removeAll(context, { subject })
  if (code.triesLeft === 1) codes.remove(context, code)
  else codes.update(context, code, { triesLeft: code.triesLeft - 1 })
  refuse('验证码错误')
}

export function issueCaptcha(context: Context) {
  const [uuid, text] = [randomUUID(), codeText(context, 4)]
  issue(context, text, { subject: `captcha:${uuid}`, uuid, triesLeft: 1 })
  return { uuid, text }
}

export const redeemCaptcha = (context: Context, uuid: string, text: string) =>
  redeem(context, `captcha:${uuid}`, text)

export const mobile = field.text.refine(isMobile, '请正确填写手机号码')

/** An SMS code holds only for the purpose and the number that it was sent for. */
interface Sms {
  purpose: string
  phone: string
}

const subjectOf = ({ purpose, phone }: Sms) => `sms:${purpose}:${phone}`

/** Answers the `uuid` of this sending. */
export function sendSmsCode(call: OpenCall, sms: Sms): string {
  countSms(call)
  const [uuid, text] = [randomUUID(), codeText(call, 6)]
  issue(call, text, { subject: subjectOf(sms), uuid, triesLeft: SMS_TRIES })
  // The embedded service has no SMS gateway: its operator's console stands in for the phone.
  if (!call.settings.demoCode) console.log(`SMS to ${sms.phone} (${sms.purpose}): ${text}`)
  return uuid
}

/** Refuses unless `text` is the code of the sending that `uuid` names, or else of the last one. */
export const redeemSmsCode = (call: OpenCall, sms: Sms, text: string, uuid?: string) =>
  guess(call, () => redeem(call, subjectOf(sms), text, uuid))
