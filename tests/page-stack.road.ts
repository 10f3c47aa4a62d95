/*
 * Checks what a step back does, with `page.goBack` for the browser's button and `phone.back` for
 * the title bar's, and what happens when a page's code or styles come late or not at all. An open
 * sheet, question or menu takes the browser's step first, then a form with input asks, and only
 * then is the page left. Tests that need a deeper stack use `openSupplierForm`, which ends two
 * pages above the contacts. Where nothing lies behind a tab, the step must end at about:blank.
 */
import { CONTRACTS } from '@server/service/contracts/seed'
import { AS_SHIPPED } from './support/browser'
import { DETAIL, openContract } from './support/deal/contract'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { chooseAction, openFromWorkbench } from './support/steps'

const HOME = '/pages/index/new_index'
const MY = '/pages/my/my'
const CONTACTS = '/pages/maillist/maillist'
const SUPPLIERS = '/pages/maillist/supplier-list'
const NEW_SUPPLIER = '/pages/supplier/supplier-add/supplier-add'
const LOGIN = '/pages/login/login'
const AGREEMENT = '/pages/common/webview/index'

async function openSupplierForm(phone: Phone) {
  await phone.tap('我的供应商')
  await phone.isAt(SUPPLIERS)
  await phone.tap('+新增')
  await phone.isAt(NEW_SUPPLIER)
}

/** Such a phone fetches each page's code only when it is opened. */
async function restartNeverIdle({ page }: Phone) {
  // The stub never runs its callback, so nothing is fetched in idle time. An init script takes
  // effect only with the next load, hence the reload, and the cache is cleared after it so that
  // later pages must come over the network.
  await page.addInitScript('window.requestIdleCallback = () => 0')
  await page.reload()
  const session = await page.context().newCDPSession(page)
  await session.send('Network.clearBrowserCache')
}

test("the browser's back button closes an open sheet first, and then asks for what was typed", async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS)
  await openSupplierForm(phone)
  await phone.type('请输入名称', '宝山新钢')
  await phone.tap('公司地址')
  const sheet = phone.screen.getByText('请选择所在地区')
  await expect(sheet).toBeVisible()

  await phone.page.goBack()
  await expect(sheet).toBeHidden()
  await expect(phone.page).toHaveURL(NEW_SUPPLIER)

  // The first step back was used up by the sheet, so this one reaches the form, which asks because
  // of the typed name.
  await phone.page.goBack()
  await phone.tap('继续填写')
  await expect(phone.screen.getByPlaceholder('请输入名称')).toHaveValue('宝山新钢')
  await phone.back({ leaving: true })
  await phone.isAt(SUPPLIERS)
})

test('on a tab, which has nothing behind it, going back closes an open sheet first', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(undefined, MY)
  const sheet = phone.page.getByRole('dialog', { name: '手机一键登录' })
  // Neither way of closing may leave an extra step in the history, or the one at the end would not
  // reach about:blank.
  for (const close of [() => phone.page.goBack(), () => phone.tap('关闭')]) {
    await phone.tap('暂未登录，立即登录')
    await expect(sheet).toBeVisible()
    await close()
    await expect(sheet).toBeHidden()
    await phone.isAt(MY)
  }
  await phone.page.goBack()
  await expect(phone.page).toHaveURL('about:blank')
})

test('a form that lies right on a tab is left after its question', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(phone, '创建合同')
  await phone.type('请输入合同名称', '写了一半')
  await phone.page.goBack()
  await phone.tap('离开', phone.page.getByRole('dialog'))
  await phone.isAt('/pages/works/works')
})

test("the browser's back button declines a question, which can be asked again", async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  await openContract(phone, CONTRACTS.inApproval)
  const question = phone.page.getByRole('dialog')
  await chooseAction(phone, '审批', '撤回审批')
  await expect(question).toBeVisible()

  await phone.page.goBack()
  await expect(question).toBeHidden()
  // Compares the path alone, so a query in the address does not matter.
  await expect(phone.page).toHaveURL(({ pathname }) => pathname === DETAIL)
  await chooseAction(phone, '审批', '撤回审批')
  await expect(question).toBeVisible()
})

test("the browser's back button closes an open menu, and the title bar's leaves the page", async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  await openContract(phone, CONTRACTS.inApproval)
  const menu = phone.screen.getByRole('menu')
  await phone.tap('审批')
  await expect(menu).toBeVisible()
  await phone.page.goBack()
  await expect(menu).toBeHidden()
  await phone.isAt(DETAIL)

  await phone.tap('审批')
  await expect(menu).toBeVisible()
  await phone.back()
})

test('after a reload the way back is the same', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS)
  await openSupplierForm(phone)
  await phone.page.reload()
  await phone.isAt(NEW_SUPPLIER)
  // The reload drops what the page held in memory, yet both pages beneath must come back, the
  // nearer one first.
  for (const route of [SUPPLIERS, CONTACTS]) {
    await phone.back()
    await phone.isAt(route)
  }
})

test('a page opened by its address is guarded, and has the home page behind it', async ({
  phoneOf,
}) => {
  // With a login the address opens its page, without one the login page comes instead. In both
  // cases a step back leads home, though home was never visited.
  for (const [person, route] of [
    [PEOPLE.trader, SUPPLIERS],
    [undefined, LOGIN],
  ]) {
    const phone = await phoneOf(person, SUPPLIERS)
    await phone.isAt(route!)
    await phone.back()
    await phone.isAt(HOME)
  }
})

test('a tab that is switched to from a page above has nothing behind it', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, MY)
  await phone.screen.getByRole('button', { name: '设置' }).tap()
  await phone.tap('退出登录')
  // Logging out switches from the settings, which lie above a tab, to the home tab. Neither of the
  // two may remain behind it.
  await phone.isAt(HOME)
  await phone.page.goBack()
  await expect(phone.page).toHaveURL('about:blank')
})

test('a page that could not be fetched opens later, over a form that keeps its input', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(undefined, LOGIN)
  // Has to come before the typing, as its reload would empty the form.
  await restartNeverIdle(phone)
  await phone.type('请输入密码', 'half typed')
  await phone.whileOffline(async () => {
    await phone.tap('《用户协议》')
    await phone.isTold('页面加载失败')
    await phone.isAt(LOGIN)
  })
  await phone.tap('《用户协议》')
  await phone.isAt(AGREEMENT)
  await phone.back()
  await expect(phone.screen.getByPlaceholder('请输入密码')).toHaveValue('half typed')
})

test('the first page can be asked for again', async ({ phoneOf }) => {
  const phone = await phoneOf(undefined, LOGIN)
  // Stops the login page's own script, so the app itself starts but cannot show its first page.
  await phone.page.route('**/pages-login*.js', (route) => route.abort())
  await phone.page.reload()
  const question = phone.page.getByRole('dialog', { name: '页面加载失败' })
  await expect(question).toBeVisible()
  await phone.page.unrouteAll()
  await phone.tap('重新加载', question)
  await phone.isAt(LOGIN)
})

test('a page whose styles were lost on the way gets them at the next try', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  await restartNeverIdle(phone)
  await phone.sees('采购计划')
  // Only a style sheet fails here. The page must stay closed all the same, and the next tap has to
  // ask for the styles again.
  await phone.page.route('**/machines*.css', (route) => route.abort())
  await phone.tap('采购订单')
  await phone.isTold('页面加载失败')
  await phone.page.unrouteAll()
  await phone.tap('采购订单')
  // The computed style proves that the sheet has arrived and applies, which visible text alone
  // would not.
  await expect(phone.screen.locator('.figure-grid').first()).toHaveCSS('display', 'grid')
})

test('a chat that is ready only after the user has gone on does not open any more', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS)
  await phone.settle()
  let answer = () => {}
  // The executor runs at once, so `answer` is the real resolver before a request can wait for it.
  const isLeft = new Promise<void>((resolve) => (answer = resolve))
  await phone.page.route('**/cloud/ksn-request', async (route) => {
    // Holds back only the request that starts the conversation; the others go on at once.
    if (route.request().postDataJSON().url.includes('startConversation')) await isLeft
    await route.continue()
  })
  await phone.screen.getByText('李敏').tap()
  await phone.screen.getByText('我的供应商').tap()
  await phone.isAt(SUPPLIERS)
  answer()
  await phone.settle()
  await phone.isAt(SUPPLIERS)
  // The late chat must not have slipped in beneath the suppliers either, so the step back has to
  // reach the contacts.
  await phone.back()
  await phone.settle()
  await phone.isAt(CONTACTS)
})

test('pages slide in and out, and a closed one is gone afterwards', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, CONTACTS, AS_SHIPPED)
  // The event bubbles, so the check for `.page` leaves out animations of elements inside a page.
  await phone.page.evaluate(`
    window.slides = []
    addEventListener('animationend', (e) => e.target.matches('.page') && slides.push(e.animationName))
  `)
  await openSupplierForm(phone)
  await phone.back()
  // Waits until the closed page has left the document before the list is read: two pages slid in,
  // one slid out.
  await expect(phone.page.locator(`[data-route="${NEW_SUPPLIER}"]`)).toHaveCount(0)
  expect(await phone.page.evaluate('slides')).toEqual(['slide-in', 'slide-in', 'slide-out'])
  await phone.tap('+新增')
  await phone.isAt(NEW_SUPPLIER)
})
