/*
 * Checks what users may change of their own account: profile, password and phone number. The tests
 * share one service and one trader, so their order matters: the first expects the original number,
 * which the last one replaces, and the password changes in between. Refused calls through `trader`
 * throw, while those of `logIn` return a reply whose `msg` is compared.
 */
import { expect, test } from 'vitest'
import { PEOPLE } from '../account/seed'
import { identify, startSession } from '../account/sessions'
import { testService } from '../testing'

const { context, dispatch, trader, manager } = await testService()

const PROFILE = '/system/user/profile'
const oldPassword = context.settings.demoPassword

/** A login of the trader that lasts for several calls. */
function logIn() {
  // Permits and the ending of sessions hang on the token, so each login needs a session of its
  // own.
  const token = startSession(context, trader.call.user.id)
  const header = { Authorization: `Bearer ${token}` }
  const send = (method: string, url: string, data = {}) =>
    dispatch({ method, url, data, header }) as Promise<{ msg: string; data?: object }>
  return { token, send }
}

test('a profile change takes name and e-mail alone, and keeps an e-mail never typed', async () => {
  await trader.put(PROFILE, { nickName: '陈立', email: 'chen@example.com' })
  // The null e-mail must leave the stored one alone, and the number must be ignored, as it has its
  // own routes.
  await trader.put(PROFILE, { nickName: '陈小立', email: null, phonenumber: '13600000001' })
  expect(await trader.get(PROFILE)).toEqual({
    nickName: '陈小立',
    email: 'chen@example.com',
    tel: PEOPLE.trader,
  })
})

test.each([
  [{ oldPassword: 'guessed', newPassword: 'new-secret' }, '旧密码错误'],
  [{ oldPassword, newPassword: '123' }, '密码长度'],
  [{ oldPassword, newPassword: oldPassword }, '不能与旧密码相同'],
])('a password change with %o is refused', (form, refusal) =>
  expect(trader.put(`${PROFILE}/updatePwd`, form)).rejects.toThrow(refusal),
)

test('a password change ends the other logins of that user', async () => {
  const [here, elsewhere] = [logIn(), logIn()]
  // A login of another user shows that only the trader's sessions end.
  const colleague = startSession(context, manager.call.user.id)
  await here.send('put', `${PROFILE}/updatePwd`, { oldPassword, newPassword: 'new-secret' })

  const alive = [here.token, elsewhere.token, colleague].map((it) => !!identify(context, it).user)
  expect(alive).toEqual([true, false, true])
})

test('the number changes only after this login has proved the old one and the new one', async () => {
  const [here, elsewhere] = [logIn(), logIn()]
  const tel = '13600000001'
  const codeFor = (to: object) => here.send('post', '/system/sms/getSmsCodeByUser', to)
  const change = (login: typeof here, proof?: object) =>
    login.send('post', `${PROFILE}/editUserPhone`, { tel, smscode: '1234', ...proof })

  expect((await codeFor({ tel })).msg).toBe('请先验证当前手机号')
  // Without a `tel`, the code goes to the current number.
  const oldProof = { ...(await codeFor({})).data, smscode: '1234' }
  await here.send('post', '/system/sms/validateSmsByUser', oldProof)
  expect((await codeFor({ tel: PEOPLE.manager })).msg).toBe('该手机号已被使用')
  expect((await change(here, oldProof)).msg).toContain('验证码')

  const { data: sending } = await codeFor({ tel })
  // The code is valid for this user, but the permit belongs to the other login. The refusal comes
  // before the code is redeemed, so `here` can still use it on the next line.
  expect((await change(elsewhere, sending)).msg).toBe('请先验证当前手机号')
  await change(here, sending)
  expect((await trader.get(PROFILE)).tel).toBe(tel)
})
