/*
 * Changes a user's phone number after two proofs by SMS code. Proving the current number stores a
 * permit bound to the token of this login; with it, the login may have a code sent to a new number
 * and then redeem that code for the change. The permit is asked for at both of these later steps.
 */
import { z } from 'zod'
import { mobile, redeemSmsCode, sendSmsCode } from '../account/codes'
import { userByPhone, users } from '../account/people'
import type { UserCall } from '../core/call'
import { field, isNothing, parse } from '../core/fields'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { loggedIn } from '../core/route'
import { digest } from '../core/secrets'
import { MINUTE } from '../core/time'

const PERMIT_LIFETIME = 15 * MINUTE

/** A login that has just proved the current number may name a new one. */
const permits = new Kind<{ tokenHash: string }>('phoneChangePermit', {
  label: '手机号验证',
  indexes: ['tokenHash'],
})

/**
 * The permit is found by the digest of the call's token, so a second login of the same user has
 * none.
 */
function permitOf(call: UserCall) {
  const from = permits.expire(call, PERMIT_LIFETIME)
  return (
    permits.first(call, { tokenHash: digest(call.token), from }) ?? refuse('请先验证当前手机号')
  )
}

/**
 * Sending and redeeming both build their target here, so a code sent to the old number cannot
 * prove the new one.
 */
const smsTo = (call: UserCall, phone: string) => ({
  purpose: `number of user ${call.user.id}`,
  phone,
})

/** Redeems the code that `getSmsCodeByUser` has sent to this number. */
export function proveNumber(call: UserCall, phone: string) {
  const { smscode, uuid } = parse(z.object({ smscode: field.text, uuid: field.text }), call.input)
  redeemSmsCode(call, smsTo(call, phone), smscode, uuid)
}

/**
 * The permit comes first, so a login without one is not told whether a number is taken.
 */
function newNumber(call: UserCall) {
  permitOf(call)
  const tel = parse(mobile, call.input.tel)
  return userByPhone(call, tel) ? refuse('该手机号已被使用') : tel
}

function sendCode(call: UserCall) {
  const phone = isNothing(call.input.tel) ? call.user.phonenumber : newNumber(call)
  return { uuid: sendSmsCode(call, smsTo(call, phone)) }
}

function proveCurrentNumber(call: UserCall) {
  proveNumber(call, call.user.phonenumber)
  permits.insert(call, { tokenHash: digest(call.token) })
}

function changeNumber(call: UserCall) {
  const phonenumber = newNumber(call)
  proveNumber(call, phonenumber)
  // Spending the permit and storing the number succeed or fail together.
  call.store.transaction(() => {
    permits.remove(call, permitOf(call))
    users.update(call, call.user, { phonenumber })
  })
}

export const phoneChangeRoutes = [
  loggedIn.post('/system/sms/getSmsCodeByUser', sendCode),
  loggedIn.post('/system/sms/validateSmsByUser', proveCurrentNumber, { atomic: false }),
  loggedIn.post('/system/user/profile/editUserPhone', changeNumber, { atomic: false }),
]
