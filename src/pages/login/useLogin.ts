/*
 * Runs the login form: it gets a captcha, checks the input, sends the credentials and then asks
 * which companies the account has. The password and SMS ways share one path through `logIn` and
 * `offerCompanies`, which ends by filling `choice` with the token and the companies. The one-tap
 * way only checks the agreement and hands over to an event.
 */
import { onScopeDispose, reactive, ref } from 'vue'
import type { Check } from '@common/check'
import { LOGIN_TYPE, type LoginForm, type Tenant } from '@common/user'
import { getCodeImg, getSmsCode, login } from '@/api/login'
import { getCompanyListByUserId } from '@/api/tenant'
import { useFollowUp } from '@/composables/useFollowUp'
import { useSave } from '@/composables/useSave'
import { useSmsCode } from '@/composables/useSmsCode'
import { appEvents } from '@/kit/events'
import { toast, withLoading } from '@/kit/feedback'
import { showFailure } from '@/kit/fields'
import { navigateBack } from '@/kit/navigation'
import { newestOnly, wait } from '@/utils/async'

const NOT_ACCEPTED = '请勾选隐私协议'
const RETRY_MS = 3_000

function useCaptcha() {
  const ask = newestOnly(getCodeImg)
  const captcha = reactive({ picture: '', uuid: '', renew })

  async function renew() {
    const reply = await ask()
    // Any other reply leaves the old picture and uuid together, since a code is only valid with
    // the uuid of its own picture.
    if (reply?.code !== 200) return
    captcha.picture = `data:image/gif;base64,${reply.img}`
    captcha.uuid = reply.uuid
  }

  /** Nobody can log in without a picture, so one is asked for until it comes. */
  async function keepAsking() {
    while (!closed && !captcha.picture) {
      // A rejected request must not end the loop, so its error is dropped and the next try follows
      // after RETRY_MS.
      await renew().catch(() => {})
      await wait(RETRY_MS)
    }
  }

  // Has to be declared before `keepAsking` is called, because that reads it at once, before its
  // first await.
  let closed = false
  onScopeDispose(() => (closed = true))
  keepAsking()
  return captcha
}

/** The three ways to log in, up to the choice of a company. Nothing is stored before that. */
export function useLogin() {
  const form = reactive({ mobile: '', password: '', code: '', smscode: '', accepted: false })
  const captcha = useCaptcha()
  const followUp = useFollowUp()
  const sms = useSmsCode({
    purpose: 'login',
    // Getters, so that the number is read when it is needed and not when the form is still empty.
    phone: () => form.mobile,
    send: () => getSmsCode(form.mobile),
    pauseFrom: 'sent',
  })
  const choice = ref<{ token: string; companies: Tenant[] }>()

  /** Answers the last reply, good or bad. */
  async function offerCompanies(credentials: LoginForm) {
    // `bySms` leaves `smsuuid` empty; it is filled here, before the login call needs it.
    if (credentials.loginType === LOGIN_TYPE.sms) credentials.smsuuid = await sms.uuidOfCode()
    const reply = await login(credentials)
    if (reply.code !== 200 || !reply.data?.access_token) return reply
    const offer = await getCompanyListByUserId(reply.data)
    if (offer.code !== 200) return offer
    const companies = offer.data?.companyList ?? []
    // An empty list leaves `choice` unset, so such a login counts as not finished although the
    // service accepted it.
    if (companies.length) choice.value = { token: reply.data.access_token, companies }
    else {
      toast('暂无企业')
      followUp(() => navigateBack())
    }
    return offer
  }

  const { save: logIn } = useSave({
    checks: (_: LoginForm, ownChecks: Check[]) => [
      [form.mobile, '请输入手机号'],
      ...ownChecks,
      [form.accepted, NOT_ACCEPTED],
    ],
    async send(credentials) {
      try {
        return await withLoading(offerCompanies(credentials), '登录中...')
      } finally {
        // Any try uses the captcha up.
        if (credentials.loginType === LOGIN_TYPE.password && !choice.value) {
          // Reached after a bad reply, a thrown error and an account without companies alike. The
          // typed code belongs to the old picture, so it goes too.
          captcha.renew()
          form.code = ''
        }
      }
    },
    failure: '登录失败！',
  })

  function byPassword() {
    const { mobile: username, password, code } = form
    return logIn(
      { loginType: LOGIN_TYPE.password, username, password, code, uuid: captcha.uuid, status: 1 },
      [
        [password, '请输入密码'],
        [code, '请输入验证码'],
      ],
    )
  }

  function bySms() {
    const { mobile: username, smscode } = form
    return logIn({ loginType: LOGIN_TYPE.sms, username, smscode, smsuuid: '' }, [
      [smscode, '请输入验证码'],
    ])
  }

  function byOneTap() {
    const fault = showFailure([[form.accepted, NOT_ACCEPTED]])
    return fault ? toast(fault) : appEvents.emit('toLogin', 'back')
  }

  return { form, captcha, sms, choice, byPassword, bySms, byOneTap }
}
