import type { ApiResult } from '@common/protocol'
import { LOGIN_TYPE, SMS_TYPE, type FreshLogin, type LoginForm } from '@common/user'
import { callCloud } from '@/kit/cloud'
import { deployment } from '@/kit/deployment'
import { post, readUser, request } from './request'
import { tidyReply } from './tidy-reply'

/** Names this app, and the role in which its users log in. */
export const LOGIN_SOURCE = { loginFrom: 3, loginRole: 2 }

const headers = { isToken: false }
const postAsVisitor = <Data>(url: string, data: object) =>
  request<ApiResult<Data>>({ url, method: 'post', headers, data })

const smsSender = (sendType: number) => (tel: string) =>
  postAsVisitor<{ uuid: string }>('/system/sms/getSmsCode', { tel, sendFrom: 2, sendType })

export const getCodeImg = () =>
  request<ApiResult & { img: string; uuid: string }>({ url: '/code', headers, timeout: 20_000 })
export const getSmsCodeRegister = smsSender(SMS_TYPE.register)
export const getSmsCode = smsSender(SMS_TYPE.login)
export const login = (form: LoginForm) =>
  postAsVisitor<FreshLogin | undefined>('/auth/ksnlogin', { ...form, ...LOGIN_SOURCE })
export async function register(
  username: string,
  password: string,
  smsuuid: string,
  smscode: string,
) {
  const form = { username, password, smsuuid, smscode, systemType: 'steel' }
  const reply = await postAsVisitor<
    { code: number; msg?: string; access_token?: string } | undefined
  >('/auth/register', form)
  // What it holds is a reply again, with a `code` of its own.
  return { ...reply, data: tidyReply(reply.data) }
}
export const getInfo = readUser
export const logout = () => post('/auth/logout')

/** The one-tap login, through the cloud function: `openid` is the number, `access_token` its proof. */
export const cloudLogin = (proof: { openid: string; access_token: string }) =>
  callCloud<{ result: ApiResult<FreshLogin> }>('uniLogin', {
    ...proof,
    ...LOGIN_SOURCE,
    loginType: LOGIN_TYPE.oneTap,
    ksnAppCode: deployment.appCode,
  })
    .then(({ result }) => (result ? tidyReply(result) : Promise.reject()))
    .catch(() => Promise.reject('登录失败2'))

// Further ways in, for services that offer them.
const STEEL_APP = { systemType: 'steel', loginFrom: LOGIN_SOURCE.loginFrom }
export const smslogin = (username: string, smsuuid: string, smscode: string) =>
  postAsVisitor('/auth/smslogin', { username, smsuuid, smscode, ...STEEL_APP })
export const uniLogin = (username: string, password: string, code: string, uuid: string) =>
  postAsVisitor('/auth/unilogin', { username, password, code, uuid, ...STEEL_APP })
export const wxBindTel = (form: object) => post('/auth/wxBindTel', form)
