/*
 * Runs logins, registration and company choice through the dispatcher of one test service. The
 * helpers fetch a fresh captcha or SMS code and build the form that redeems it, so a test spends
 * its own codes. All tests share one database, and what they store, such as counted misses, stays
 * for those after them.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { ApiResult } from '@common/protocol'
import { DAY } from '../core/time'
import { testService } from '../testing'
import { sendSmsCode } from './codes'
import { hashPassword } from './passwords'
import { users } from './people'
import { PEOPLE } from './seed'
import { identify } from './sessions'

const { dispatch, context, trader, supplierTrader } = await testService()
const COMPANY = '/system/tenant/company'
/**
 * The service hands out this fixed text for captchas and SMS codes alike, so only the uuid tells
 * one sending from another.
 */
const CODE = context.settings.demoCode
const STRANGER = '13600000009'

type Answer = ApiResult<Record<string, string>> & { uuid: string }

const call = (method: string, url: string, data?: object, token = '') =>
  dispatch({ method, url, data, header: { Authorization: `Bearer ${token}` } }) as Promise<Answer>
const logIn = (form: object, address?: string) =>
  dispatch({ method: 'post', url: '/auth/ksnlogin', data: form }, address) as Promise<Answer>

async function passwordForm(username = PEOPLE.trader) {
  const { uuid } = await call('get', '/code')
  return { loginType: 1, username, password: context.settings.demoPassword, code: CODE, uuid }
}

/**
 * Type 2 asks for a code to log in, type 1 for one to register.
 */
async function smsForm(username = PEOPLE.trader, sendType = 2) {
  const { data } = await call('post', '/system/sms/getSmsCode', { tel: username, sendType })
  return { loginType: 2, username, smscode: CODE, smsuuid: data.uuid }
}

const tokenOf = async (phone: string) => (await logIn(await smsForm(phone))).data.access_token

// setSystemTime moves the clock that Date reads, and it would stay moved for the next tests.
afterEach(() => void vi.useRealTimers())

describe.each([
  ['a captcha', passwordForm, { code: '0000' }, 1],
  ['an SMS code', smsForm, { smscode: '0000' }, 3],
])('%s', (_, freshForm, wrongCode, tries) => {
  const spent = { code: 500, msg: '验证码已失效，请重新获取' }

  test('works once', async () => {
    const form = await freshForm()
    expect((await logIn(form)).data.userId).toBe(trader.call.user.id)
    expect(await logIn(form)).toEqual(spent)
  })

  test(`is used up by wrong tries: ${tries}`, async () => {
    const form = await freshForm()
    // An SMS code goes from 3 tries to 2, to 1, and is then removed, so even the right code fails
    // afterwards.
    for (let left = tries; left > 0; left--) {
      expect((await logIn({ ...form, ...wrongCode })).msg).toBe('验证码错误')
    }
    expect(await logIn(form)).toEqual(spent)
  })

  test('expires', async () => {
    const form = await freshForm()
    vi.setSystemTime(Date.now() + 6 * 60_000)
    expect(await logIn(form)).toEqual(spent)
  })
})

test.each([
  ['a wrong password', async () => ({ ...(await passwordForm()), password: 'guess' })],
  ['an unknown number', () => passwordForm(STRANGER)],
  ["another number's SMS code", async () => ({ ...(await smsForm()), username: PEOPLE.manager })],
  ['an SMS code for registering', () => smsForm(PEOPLE.trader, 1)],
])('%s logs nobody in', async (_, form) => {
  // SMS codes are stored under purpose and number, so the last two cases find none and are told
  // that it has lapsed, hence the two words in the pattern.
  expect(await logIn(await form())).toEqual({ code: 500, msg: expect.stringMatching(/错误|失效/) })
})

test.each([
  ['203.0.113.7', '203.0.113.7', '203.0.113.8'],
  ['2001:db8:1:2::7', '2001:db8:1:2:9:9:9:9', '2001:db8:1:3::7'],
])('a hundred misses from %s close the login to its network alone', async (from, near, far) => {
  const passwordMiss = { ...(await passwordForm()), password: 'guess' }
  expect((await logIn(passwordMiss, from)).msg).toBe('手机号或密码错误')
  const smsMiss = { ...(await smsForm()), smscode: '0000' }
  // With the password miss these make a hundred. The code is gone after three tries, but a refusal
  // for want of a code counts as a miss too.
  for (let left = 99; left > 0; left--) await logIn(smsMiss, from)

  // Both forms are right here, so the count alone refuses them. For IPv6 the first four groups
  // decide who shares it.
  expect((await logIn(await smsForm(), near)).msg).toContain('错误次数过多')
  expect((await logIn(await passwordForm(), near)).msg).toContain('错误次数过多')
  expect((await logIn(await smsForm(), far)).code).toBe(200)

  vi.setSystemTime(Date.now() + 61 * 60_000)
  expect((await logIn(await smsForm(), near)).code).toBe(200)
})

test('one address gets 300 SMS codes an hour', async () => {
  const data = { tel: STRANGER, sendType: 1 }
  const ask = (address: string) =>
    dispatch({ method: 'post', url: '/system/sms/getSmsCode', data }, address)
  for (let left = 300; left > 0; left--) {
    expect(await ask('203.0.113.7')).toMatchObject({ code: 200 })
  }
  expect(await ask('203.0.113.7')).toMatchObject({ code: 500 })
  expect(await ask('203.0.113.8')).toMatchObject({ code: 200 })
})

test('a login lasts for 30 days after its last use', async () => {
  const token = await tokenOf(PEOPLE.trader)
  const isLive = async () => (await call('get', '/system/user/getUserInfo', {}, token)).code === 200
  // The steps add up to days 29, 58 and 89. Day 58 is live only because the use on day 29 renewed
  // the login.
  for (const [days, lives] of [
    [29, true],
    [29, true],
    [31, false],
  ] as const) {
    vi.setSystemTime(Date.now() + days * DAY)
    expect(await isLive()).toBe(lives)
  }
})

test('while nothing can be stored, a login goes on reading', async () => {
  const token = await tokenOf(PEOPLE.trader)
  vi.setSystemTime(Date.now() + 2 * DAY)
  // This makes SQLite refuse writes, so identify has to manage by reading alone. It is undone even
  // when the test fails, since the other tests need the same store.
  context.store.sql('PRAGMA query_only = ON').run()
  onTestFinished(() => void context.store.sql('PRAGMA query_only = OFF').run())
  expect(identify(context, token).user?.phonenumber).toBe(PEOPLE.trader)
})

test('without a demo code, the SMS code is drawn at random and printed', async () => {
  const printed = vi.spyOn(console, 'log').mockImplementation(() => {})
  const settings = { ...context.settings, demoCode: '' }
  // The call goes straight to sendSmsCode with changed settings, since the service behind dispatch
  // keeps its demo code. Both use the same store, so the login below finds the code.
  const call = { ...trader.call, settings }
  const smsuuid = sendSmsCode(call, { purpose: 'login', phone: PEOPLE.trader })
  const smscode = /: (\d{6})$/.exec(printed.mock.calls[0][0])?.[1]
  printed.mockRestore()
  expect((await logIn({ loginType: 2, username: PEOPLE.trader, smsuuid, smscode })).code).toBe(200)
})

test('registering cannot take over an account', async () => {
  // The code is valid for registering, so the refusal comes from the existing account.
  const form = { ...(await smsForm(PEOPLE.trader, 1)), password: 'mine-now' }
  expect((await call('post', '/auth/register', form)).msg).toContain('已注册')
})

test('business needs a live login, a certified person and a chosen company', async () => {
  const business = (token?: string) => call('post', `${COMPANY}/steelAppMailList`, {}, token)
  expect((await business()).code).toBe(401)
  // This fresh login has no company either, so the answer also shows that certification is asked
  // for first.
  expect(await business(await tokenOf(PEOPLE.newcomer))).toEqual({
    code: 403,
    msg: '请先完成个人实名认证',
  })

  const token = await tokenOf(PEOPLE.trader)
  expect(await business(token)).toEqual({ code: 403, msg: '请先选择企业' })
  await call('post', `${COMPANY}/loginToCompany`, { companyId: trader.call.firmId }, token)
  expect((await business(token)).code).toBe(200)

  await call('post', '/auth/logout', {}, token)
  expect((await business(token)).code).toBe(401)
})

test.each([
  ['enter a foreign company', 'loginToCompany', { companyId: supplierTrader.call.firmId }],
  ['switch to a foreign company', `switchToCompany/${supplierTrader.call.firmId}`, {}],
  ['switch to an uncertified company', `switchToCompany/${trader.call.user.firmIds[1]}`, {}],
  ["list another's companies", 'getMyTenantListByUserId', { userId: supplierTrader.call.user.id }],
])('nobody can %s', async (_, action, data) => {
  expect((await trader.send('post', `${COMPANY}/${action}`, data)).code).toBe(500)
})

test("a stranger who asks for a code to one's number, and tries it, does not void one's own", async () => {
  // The stranger's code is the later one. The uuid in the form still picks the owner's, where a
  // form without it would get the newest.
  const [own, strangers] = [await smsForm(), await smsForm()]
  for (let left = 3; left > 0; left--) await logIn({ ...strangers, smscode: '0000' })
  expect((await logIn(own)).code).toBe(200)
})

test('a password that is changed while it is being checked logs nobody in', async () => {
  const passwordHash = await hashPassword('changed-meanwhile')
  // Not awaited, so the new hash is stored before the login can finish, although the form's
  // password was right when it began. The trader keeps the changed password, so tests that use
  // passwordForm for the trader must stand above.
  const login = logIn(await passwordForm())
  users.update(context, trader.call.user, { passwordHash })
  expect((await login).msg).toBe('手机号或密码错误')
})
