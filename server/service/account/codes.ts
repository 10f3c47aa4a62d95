import { randomInt, randomUUID } from 'node:crypto'
import type { Context } from '../core/call'
import { field } from '../core/fields'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { digest } from '../core/secrets'
import { MINUTE, timeAgo } from '../core/time'
import { limitGuesses } from './guesses'

// One-time codes. A wrong try must count although its call is refused, so a route that redeems
// a code is declared with `atomic: false`.

const LIFETIME = 5 * MINUTE
const SMS_TRIES = 3

interface CodeFields {
  /** What the code is good for; a new code takes the place of the one before. */
  subject: string
  uuid: string
  hash: string
  triesLeft: number
}

const codes = new Kind<CodeFields>('code', { label: '验证码', indexes: ['subject'] })

const dropExpired = (context: Context) => codes.removeAll(context, { to: timeAgo(LIFETIME) })

const codeText = ({ settings }: Context, digits: number) =>
  settings.demoCode || String(randomInt(10 ** digits)).padStart(digits, '0')

function issue(context: Context, text: string, fields: Omit<CodeFields, 'hash'>) {
  dropExpired(context)
  codes.removeAll(context, { subject: fields.subject })
  codes.insert(context, { ...fields, hash: digest(fields.uuid + text) })
}

function redeem(context: Context, subject: string, text: string, uuid?: string) {
  dropExpired(context)
  const code = codes.first(context, { subject }) ?? refuse('验证码已失效，请重新获取')
  const isRight = code.hash === digest((uuid ?? code.uuid) + text)
  if (isRight || code.triesLeft === 1) codes.remove(context, code)
  else codes.update(context, code, { triesLeft: code.triesLeft - 1 })
  if (!isRight) refuse('验证码错误')
}

export function issueCaptcha(context: Context) {
  const [uuid, text] = [randomUUID(), codeText(context, 4)]
  issue(context, text, { subject: `captcha:${uuid}`, uuid, triesLeft: 1 })
  return { uuid, text }
}

export const redeemCaptcha = (context: Context, uuid: string, text: string) =>
  redeem(context, `captcha:${uuid}`, text)

export const mobile = field.text.refine((text) => /^1\d{10}$/.test(text), '请正确填写手机号码')

/** An SMS code holds only for the purpose and the number that it was sent for. */
export interface Sms {
  purpose: string
  phone: string
}

const subjectOf = ({ purpose, phone }: Sms) => `sms:${purpose}:${phone}`

/** Answers the `uuid` of this sending. */
export function sendSmsCode(context: Context, sms: Sms): string {
  const [uuid, text] = [randomUUID(), codeText(context, 6)]
  issue(context, text, { subject: subjectOf(sms), uuid, triesLeft: SMS_TRIES })
  // The embedded service has no SMS gateway: its operator's console stands in for the phone.
  if (!context.settings.demoCode) console.log(`SMS to ${sms.phone} (${sms.purpose}): ${text}`)
  return uuid
}

/** Counted over all sendings, since anybody can ask for a new code and its three tries. */
const guessSmsCode = limitGuesses('wrongSmsCode', { most: 10, hours: 1 })

/** Refuses unless `text` is the code last sent; where a `uuid` is given, it must name that sending. */
export const redeemSmsCode = (context: Context, sms: Sms, text: string, uuid?: string) =>
  guessSmsCode(context, subjectOf(sms), () => redeem(context, subjectOf(sms), text, uuid))
