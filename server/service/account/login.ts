/*
 * Serves the routes that let a person in: picture and SMS codes, login, registration and logout. A
 * code is issued by one call and redeemed by a later one, which must send back the uuid it came
 * with. Both kinds of login and registration end in startSession, whose token goes out as
 * access_token.
 */
import { z } from 'zod'
import { LOGIN_TYPE, SMS_TYPE } from '@common/user'
import type { OpenCall } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse, topLevel } from '../core/reply'
import { open } from '../core/route'
import { drawCaptcha } from './captcha'
import { issueCaptcha, mobile, redeemCaptcha, redeemSmsCode, sendSmsCode } from './codes'
import { checkPassword, hashPassword, newPassword } from './passwords'
import { userByPhone, type User } from './people'
import { createAccount } from './registration'
import { endSession, startSession } from './sessions'

/**
 * The purpose sent with a code must be the word that userBySms or register redeems it with.
 */
const SMS_PURPOSES: Record<number, string> = {
  [SMS_TYPE.register]: 'register',
  [SMS_TYPE.login]: 'login',
}

/** The number that the call's SMS code was sent to. */
function provenPhone(call: OpenCall, purpose: string) {
  const proof = z.object({ username: mobile, smscode: field.text, smsuuid: field.text })
  const { username, smscode, smsuuid } = parse(proof, call.input)
  redeemSmsCode(call, { purpose, phone: username }, smscode, smsuuid)
  return username
}

const userBySms = (call: OpenCall) =>
  userByPhone(call, provenPhone(call, 'login')) ?? refuse('该手机号尚未注册，请在首页注册账号')

function logIn(call: OpenCall) {
  // Also runs as the `use` of checkPassword, inside its transaction, so it must stay synchronous.
  const start = ({ id }: User) => ({ access_token: startSession(call, id), userId: id })
  // A missing loginType becomes NaN, so the call is read as a password login.
  if (Number(call.input.loginType) === LOGIN_TYPE.sms) return start(userBySms(call))

  const { text } = field
  const form = z.object({ username: text, password: z.string(), code: text, uuid: text })
  const { username, password, code, uuid } = parse(form, call.input)
  // Comes before the password, whose comparison is the slow part.
  redeemCaptcha(call, uuid, code)
  return checkPassword(call, username, password, '手机号或密码错误', start)
}

async function register(call: OpenCall) {
  // Checked before the code, so that a slip in the password does not use the code up.
  const form = parse(z.object({ username: mobile, password: newPassword }), call.input)
  const phone = provenPhone(call, 'register')
  // Hashed ahead of the transaction, which cannot wait.
  const passwordHash = await hashPassword(form.password)
  // Firm, user and session are saved together or not at all. createAccount looks the number up in
  // here, so one registered during the hashing is still refused.
  return call.store.transaction(() => {
    const user = createAccount(call, phone, passwordHash)
    return { code: 200, access_token: startSession(call, user.id) }
  })
}

export const loginRoutes = [
  open.get('/code', (call) => {
    const { uuid, text } = issueCaptcha(call)
    return topLevel({ uuid, img: drawCaptcha(text).toString('base64') })
  }),
  open.post('/system/sms/getSmsCode', (call) => {
    const { tel, sendType } = parse(z.object({ tel: mobile, sendType: field.amount }), call.input)
    const purpose = SMS_PURPOSES[sendType] ?? refuse('短信类型有误')
    return { uuid: sendSmsCode(call, { purpose, phone: tel }) }
  }),
  open.post('/auth/ksnlogin', logIn, { atomic: false }),
  open.post('/auth/register', register, { atomic: false }),
  open.post('/auth/logout', (call) => endSession(call, call.token)),
]
