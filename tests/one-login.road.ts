/*
 * Checks that a form is sent only under the person and company it was opened for. The login is
 * changed behind the page's back, by a second window, by another token in the page's storage or by
 * ending it at the service, and the form then has to save, ask, or lead to the login page. The
 * renaming form is the usual example: `startRenaming` types a name without saving it. The last
 * tests cover a company certified during a login and a service that cannot be reached.
 */
import { addMember, firms, userByPhone } from '@server/service/account/people'
import { BUYING_FIRM, SUPPLYING_FIRM, TRADERS_SECOND_FIRM } from '@server/service/account/seed'
import { acceptAgreement, COMPANY_LIST, typePassword } from './support/account'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { DEMO_PASSWORD, type TestServer } from './support/server'

const LOGIN = '/pages/login/login'
const SETTINGS = '/pages/my/settings/settings/settings'
const NAME = '/pages/my/settings/name/name'

const nameField = (phone: Phone) => phone.screen.getByPlaceholder('请修改姓名')

async function startRenaming(phone: Phone) {
  await phone.tap('昵称')
  await phone.type('请修改姓名', '陈小立')
}

/**
 * Asks the service with a token of its own, so the answer does not depend on what a page shows.
 */
const nameOf = async (server: TestServer, person: string) => {
  const token = await server.tokenOf(person)
  return (await server.call('get', '/system/user/getUserInfo', {}, token)).user.nickName
}

async function logIn(phone: Phone, person: string, company = BUYING_FIRM.entName) {
  await typePassword(phone, person, DEMO_PASSWORD)
  await acceptAgreement(phone)
  await phone.tap('登录')
  await phone.tap(company)
}

/** As if another window had logged this person in. */
const replaceLogin = async (phone: Phone, token: string) =>
  phone.page.evaluate((text) => localStorage.setItem('Dozor-Token', text), token)

test('a form sends nothing once another window works for another company or person', async ({
  phoneOf,
  server,
}) => {
  await server.arrange(async ({ context, as }) => {
    const { firmId } = as(PEOPLE.supplierTrader).call
    // Makes the trader a member of the supplying firm, so that the other window's company list
    // offers it.
    addMember(context, firmId, userByPhone(context, PEOPLE.trader)!)
  })
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.sees('陈立')
  await startRenaming(phone)

  const other = await phone.openWindow(COMPANY_LIST)
  await other.tap(SUPPLYING_FIRM.entName)
  await other.isTold('切换成功')
  // Whoever just comes back to the form has sent nothing that could be refused.
  for (const hidden of [true, false]) await phone.setHidden(hidden)
  await phone.settle()
  await expect(phone.page.getByRole('dialog')).toHaveCount(0)
  await phone.tap('确认修改')
  // The tap after the pause needs this button, so a question that closes by itself within half a
  // second fails the test.
  await phone.page.getByText('留在本页').waitFor()
  await phone.page.waitForTimeout(500)
  await phone.tap('留在本页')
  await expect(nameField(phone)).toHaveValue('陈小立')

  // The same person for another company makes the form ask again. With another person's token,
  // below, the test takes the way out, which ends on the home page.
  await replaceLogin(phone, await server.tokenOf(PEOPLE.trader, TRADERS_SECOND_FIRM.entName))
  await phone.tap('确认修改')
  await phone.tap('留在本页')

  await replaceLogin(phone, await server.tokenOf(PEOPLE.manager))
  await phone.tap('确认修改')
  await phone.tap('重新打开')
  await phone.isAt('/pages/index/new_index')
  expect(await nameOf(server, PEOPLE.trader)).toBe('陈立')
  expect(await nameOf(server, PEOPLE.manager)).toBe('李敏')
})

test('a form saves under the same person and company, whatever login they have by now', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.sees('陈立')
  await startRenaming(phone)
  // Another token, but for the same person and company, so the form saves without a question.
  await replaceLogin(phone, await server.tokenOf(PEOPLE.trader))
  await phone.tap('确认修改')
  await phone.isAt(SETTINGS)
  await phone.sees('陈小立')
})

/** As a firm's own service does it overnight. */
async function endLogin(phone: Phone, server: TestServer) {
  // Ends the login at the service only. The page keeps its token and finds out with its next
  // request.
  const token = await phone.page.evaluate(() => localStorage.getItem('Dozor-Token'))
  await server.call('post', '/auth/logout', {}, token!)
}

test('a form outlasts the end of the login, but only for the same person', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.sees('陈立')

  await startRenaming(phone)
  await endLogin(phone, server)
  await phone.tap('确认修改')
  await phone.isAt(LOGIN)
  await phone.isTold('请重新登录')
  await logIn(phone, PEOPLE.trader)
  // For the same person the form comes back with its text but has not been sent; it needs a second
  // confirmation.
  await phone.isAt(NAME)
  await expect(nameField(phone)).toHaveValue('陈小立')
  await phone.tap('确认修改')
  await phone.isAt(SETTINGS)
  await phone.sees('陈小立')

  await startRenaming(phone)
  await endLogin(phone, server)
  await phone.tap('确认修改')
  await phone.isAt(LOGIN)
  await logIn(phone, PEOPLE.manager)
  // Another person gets the home page, and not the form with the first one's input.
  await phone.isAt('/pages/index/new_index')
})

test('what could not be read as the login had ended is there after the next one', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/sales/sales-add/sales-add')
  await phone.settle()
  await endLogin(phone, server)
  await phone.tap('请选择客户')
  await phone.isAt(LOGIN)
  await phone.isTold('请重新登录')
  // There is still no valid login behind this page, so its reload button leads to the login page
  // once more.
  await phone.back()
  await phone.tap('重新加载')
  await phone.isAt(LOGIN)
  await logIn(phone, PEOPLE.trader)
  await phone.sees('上海浦筑建设工程有限公司')

  await endLogin(phone, server)
  await phone.page.reload()
  await phone.isAt(LOGIN)
  await phone.isTold('请重新登录')
})

test('a form that opened as the login had ended has its choices once another window has logged in', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.sees('陈立')
  await endLogin(phone, server)
  await phone.page.goto('/pages/workorder/add')
  await phone.isAt(LOGIN)
  // Nobody logs in on this page itself. After the step back the form has to get its choices with
  // the token that is stored by now.
  await replaceLogin(phone, await server.tokenOf(PEOPLE.trader))
  await phone.back()
  await phone.sees('非常紧急')
})

test('a company that gets certified after a login for it is no other login', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, SETTINGS)
  await phone.tap('退出登录')
  await phone.tab('工作台')
  await logIn(phone, PEOPLE.trader, TRADERS_SECOND_FIRM.entName)
  await phone.isAt('/pages/index/new_index')
  await server.arrange(async ({ context }) => {
    // Takes the second of the person's firms, the one the phone has just logged in for, so its
    // certification changes while that login lasts.
    const [, id] = userByPhone(context, PEOPLE.trader)!.firmIds
    firms.update(context, { id }, { isAuth: 1 })
  })
  await phone.tap('采购订单')
  await phone.isAt('/pages/purchase/purchase-list/purchase-list')
})

test('without a service the app keeps its user, says so, and links once it answers', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/my')
  await phone.sees('陈立', BUYING_FIRM.entName)
  const links: string[] = []
  // Listens only from here on, so the link of the first load is not counted.
  phone.page.on('websocket', (link) => links.push(link.url()))

  await phone.page.route('**/cloud/**', (route) => route.abort())
  await phone.page.reload()
  await phone.isTold('暂时连接不上服务')
  await phone.sees('陈立', BUYING_FIRM.entName)
  expect(links).toEqual([])

  await phone.page.unroute('**/cloud/**')
  // Nothing reloads the page in between: the app has to try again by itself and then make its
  // link.
  await expect.poll(() => links.length).toBe(1)
  await phone.sees('关于我们')
})
