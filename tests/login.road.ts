/*
 * Takes the phone through the ways into the app: password, SMS code, one-tap login and
 * registration. A login is followed by the choice of a company, and what the user may open next
 * depends on whether that company is certified. Tests that call phoneOf without a person start
 * logged out. Some of them change the browser itself, by blocking storage, faking the clock or
 * holding back a request, and each does so before the step that it is meant to affect.
 */
import { tabs } from '@/pages'
import { BUYING_FIRM, TRADERS_SECOND_FIRM } from '@server/service/account/seed'
import {
  acceptAgreement,
  COMPANY_LIST,
  enter,
  logInAfterRegistering,
  register,
  typePassword,
  typeSmsCode,
} from './support/account'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { DEMO_CODE, DEMO_PASSWORD } from './support/server'

const LOGIN = '/pages/login/login'

/**
 * Leaves the outcome to the caller, so a wrong code can be passed. The form stays open after a
 * refusal, and then only the code has to be typed again.
 */
async function startOneTapLogin(phone: Phone, code: string) {
  await acceptAgreement(phone)
  await phone.tap('手机一键登录')
  await typeSmsCode(phone, PEOPLE.trader, code)
  await phone.tap('验证并登录')
}

test('where cookies are blocked, a login lasts until the app is closed', async ({ phoneOf }) => {
  const phone = await phoneOf()
  // An init script runs before the page's own scripts on each navigation, so it has to be added
  // before goto. With the throwing getter, merely reading window.localStorage fails, as it does in
  // a browser that blocks storage.
  await phone.page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      get() {
        throw new DOMException('Access is denied for this document.', 'SecurityError')
      },
    }),
  )
  await phone.page.goto(LOGIN)
  await typePassword(phone, PEOPLE.trader, DEMO_PASSWORD)
  await acceptAgreement(phone)
  await phone.tap('登录')
  await enter(phone, BUYING_FIRM.entName)
  await phone.tab('我的')
  await phone.sees('陈立')
})

test('a visitor logs in by password, reaches the five tabs and stays logged in', async ({
  phoneOf,
}) => {
  const phone = await phoneOf()
  await phone.tab('工作台')
  await phone.isAt(LOGIN)
  const captcha = phone.screen.getByAltText('图形验证码')
  // An image that failed to load has a natural width of 0, so this also proves that the picture
  // arrived.
  await expect(captcha).toHaveJSProperty('naturalWidth', 208)

  await typePassword(phone, PEOPLE.trader, 'a-slip')
  // The password is wrong as well, but the missing agreement has to be reported first.
  await phone.tap('登录')
  await phone.isTold('请勾选隐私协议')
  await acceptAgreement(phone)
  // Read before the failed attempt, so that the picture shown afterwards can be compared with it.
  const firstPicture = await captcha.getAttribute('src')
  await phone.tap('登录')
  await phone.isTold('手机号或密码错误')
  await expect(captcha).not.toHaveAttribute('src', firstPicture!)

  // The code is used up, too.
  await typePassword(phone, PEOPLE.trader, DEMO_PASSWORD)
  await phone.tap('登录')
  await phone.sees('请选择登录企业')
  await enter(phone, BUYING_FIRM.entName)

  await phone.page.reload()
  // reverse() works in place, so it is given a copy and the imported list keeps its order.
  for (const { label, route } of [...tabs].reverse()) {
    await phone.tab(label)
    await phone.isAt(route)
  }
})

test('a user logs in by SMS code, and can ask for one only once a minute', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, LOGIN)
  // Timers that run by then could not be stopped any more.
  await phone.settle()
  await phone.page.clock.install()
  await phone.tap('验证码登录')
  await phone.tap('发送验证码')
  await phone.isTold('请正确填写手机号码')
  await typeSmsCode(phone, PEOPLE.manager)
  // Matches 50 to 59 seconds, which leaves a slow run some time before the check.
  await expect(phone.screen.getByText(/^5\d秒重发$/)).toBeDisabled()
  // 61 seconds on the fake clock carry the countdown past its minute without a real wait.
  await phone.page.clock.fastForward(61_000)
  await expect(phone.screen.getByText('重新发送')).toBeEnabled()

  // A phone may drop the app while its user looks for the code.
  await phone.page.reload()
  // The reload empties the form, so the number and the agreement are entered again, but no second
  // code is requested.
  await phone.tap('验证码登录')
  await phone.type('您的手机号', PEOPLE.manager)
  await phone.type('短信验证码', DEMO_CODE)
  await acceptAgreement(phone)
  await phone.tap('登录')
  await enter(phone, BUYING_FIRM.entName)
})

test('an SMS may arrive before the app hears that it was sent', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, LOGIN)
  await phone.tap('验证码登录')
  await phone.type('您的手机号', PEOPLE.manager)
  await acceptAgreement(phone)
  let answer = () => {}
  // The executor runs at once, so answer already holds the resolver before the route is set up.
  const isTyped = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/cloud/ksn-request', async (route) => {
    // Requests share one address and carry their real target in the body. Only the one for the SMS
    // code waits here; the rest pass straight on.
    if (route.request().postDataJSON().url.includes('getSmsCode')) await isTyped
    await route.continue()
  })
  await phone.screen.getByText('发送验证码').tap()
  await phone.screen.getByPlaceholder('短信验证码').fill(DEMO_CODE)
  await phone.screen.getByRole('button', { name: '登录', exact: true }).tap()
  // Until now the server has not even received the request for the code, though code and login
  // were already entered.
  answer()
  await phone.sees('请选择登录企业')
})

test('after a one-tap login with a slip, a user enters one company and switches to the other', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(undefined, LOGIN)
  await startOneTapLogin(phone, '000000')
  await phone.isTold('验证码错误')
  await phone.type('短信验证码', DEMO_CODE)
  await phone.tap('验证并登录')
  await phone.isAt(COMPANY_LIST)
  expect(new URL(phone.page.url()).search).toBe('')

  await enter(phone, TRADERS_SECOND_FIRM.entName)

  // That one isn't certified, so nobody can work for it yet.
  await phone.tab('我的')
  await phone.tap('选择企业')
  await phone.isAt(COMPANY_LIST)
  await phone.tap(BUYING_FIRM.entName)
  await phone.isAt('/pages/my/my')
  await phone.sees(BUYING_FIRM.entName)
})

test('a login without a company is led to the list, where one can be certified', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(undefined, LOGIN)
  await startOneTapLogin(phone, DEMO_CODE)
  await phone.isAt(COMPANY_LIST)

  // Going straight to the workbench must not get round the choice of a company.
  await phone.page.goto('/pages/works/works')
  await phone.isAt(COMPANY_LIST)
  await phone.tap(TRADERS_SECOND_FIRM.entName)
  await phone.isAt('/pages/enterprise/enterprise')
})

test('a new user registers, logs in and is asked to certify', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, '/pages/login/register')
  await register(phone, '13600000009', 'steel-2030')
  await phone.tap('立即注册')
  await phone.isTold('验证码已失效')

  await logInAfterRegistering(phone, '13600000009', 'steel-2030')
  // The company's name ends the user's name with the last four digits of the number: 13600000009
  // gives 0009.
  await enter(phone, '用户0009的企业')
  await phone.tab('工作台')
  await phone.isAt('/pages/person/person')
})
