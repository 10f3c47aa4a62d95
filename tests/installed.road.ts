/*
 * Checks the app as an installed one: its service worker, the copy of the app that it keeps, new
 * deployments, work without a network and notifications. Almost every test first waits until the
 * worker controls the page, because only then can a later step do without the server. Two tests
 * run against a site that can switch to a second version, and they start and close their own phone
 * and site. The kept entry page is read, and at times overwritten, directly in the browser's
 * cache.
 */
import { join } from 'node:path'
import { chromium, type WebSocketRoute } from '@playwright/test'
import { AS_SHIPPED, browserOptions, PHONE } from './support/browser'
import { deployments } from './support/deployment'
import { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'

/**
 * Shared by the browser of the fixtures and by the separate window with a profile below.
 */
const launchOptions = browserOptions({ whole: true })
test.use({ launchOptions })

/**
 * `controller` stays null until a worker has taken charge of this very page. The null argument
 * only fills the place before the options.
 */
const untilInstalled = ({ page }: Phone) =>
  page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 60_000 })

/** The entry page that opens without the server. With `damage`, that takes its place. */
const keptPage = ({ page }: Phone, damage?: string) =>
  page.evaluate(async (damage) => {
    // Uses the first cache and finds the page by a part of its address, so a key with something
    // after the name also fits. Writing under the same key replaces the entry and adds none. An
    // entry must already be there, so the installation has to be awaited first.
    const cache = await caches.open((await caches.keys())[0])
    const key = (await cache.keys()).find(({ url }) => url.includes('/index.html'))!
    if (damage) await cache.put(key, new Response(damage))
    return (await cache.match(key))!.text()
  }, damage)

test('Chromium offers to install the app', async ({ server }) => {
  // A private window installs nothing, so this one has a profile.
  const profile = join(server.dataDir, 'profile')
  const context = await chromium.launchPersistentContext(profile, { ...launchOptions, ...PHONE })
  const page = await context.newPage()
  await page.goto(server.url)
  const session = await context.newCDPSession(page)
  const manifest = await session.send('Page.getAppManifest')
  const { installabilityErrors } = await session.send('Page.getInstallabilityErrors')
  // Closed before the checks, so a failed one does not leave this window open.
  await context.close()
  expect(manifest).toMatchObject({ errors: [], data: expect.stringContaining('standalone') })
  expect(installabilityErrors).toEqual([])
})

test('an open app lives through a deployment, and the next launch has the new version', async ({
  browser,
  server,
}) => {
  const site = await deployments(server)
  const settings = '/pages/my/settings/settings/settings'
  // Started by hand because the phone must talk to the deployment site. The test therefore checks
  // the errors and closes the context and the site itself.
  const phone = await Phone.start(browser, site, PEOPLE.trader, settings, AS_SHIPPED)
  const { page } = phone
  const script = page.locator('script[type=module]')
  await untilInstalled(phone)
  await phone.tap('昵称')
  await phone.type('请修改姓名', '写了一半')

  // With this text in place first, the real page found further down must have been written by the
  // update.
  await keptPage(phone, '系统维护中')
  site.deployNext()
  // `void` keeps the registration, an object of the browser, from being handed back to the test.
  await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()))
  const waiting = () => page.evaluate(async () => !!(await navigator.serviceWorker.ready).waiting)
  // A waiting worker has finished installing but does not control the open page, so the
  // half-written name must still be there.
  await expect.poll(waiting, { timeout: 60_000 }).toBe(true)
  expect(await keptPage(phone)).toContain('<div id="app">')
  await expect(phone.screen.getByPlaceholder('请修改姓名')).toHaveValue('写了一半')

  // The cropper is fetched only now, and the server no longer has it.
  await phone.back({ leaving: true })
  await phone.tap('上传头像')
  await phone.choose(phone.screen.getByText('选择图片'), SAMPLES.picture)
  await expect(phone.screen.locator('.cropper-container')).toBeVisible()
  await expect(script).toHaveAttribute('src', /\.v1\.js$/)

  await page.goto('/')
  await phone.sees('采购订单')
  await expect(script).toHaveAttribute('src', /\.v2\.js$/)

  const kept = await page.evaluate(async () => {
    const all = await Promise.all((await caches.keys()).map((name) => caches.open(name)))
    const requests = await Promise.all(all.map((cache) => cache.keys()))
    // Keeps the first part of each path: `/assets/a.js` splits into an empty text, `assets` and
    // `a.js`. The three names expected below mean that replies with business data are not kept.
    return requests.flat().map((request) => new URL(request.url).pathname.split('/')[1])
  })
  expect([...new Set(kept)].sort()).toEqual(['assets', 'index.html', 'static'])
  expect(phone.errors).toEqual([])
  await page.context().close()
  site.close()
})

test('the kept version opens until the new one has all its code', async ({ browser, server }) => {
  const site = await deployments(server)
  const phone = await Phone.start(browser, site, PEOPLE.trader, '/', AS_SHIPPED)
  const { page } = phone
  const script = page.locator('script[type=module]')
  await untilInstalled(phone)

  // The new entry page is there but its code is not, so a launch must go on showing the first
  // version.
  site.deployNext({ withCode: false })
  await page.goto('/')
  await phone.sees('采购订单')
  await expect(script).toHaveAttribute('src', /\.v1\.js$/)
  // Gives the state of a worker that is being installed or waits for its turn, and undefined if
  // there is none. A failed installation thus ends as undefined.
  const worker = () =>
    page.evaluate(async () => {
      const { installing, waiting } = (await navigator.serviceWorker.getRegistration())!
      return (installing ?? waiting)?.state
    })
  await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()))
  await expect.poll(worker).toBeUndefined()

  site.addCode()
  await page.goto('/')
  await phone.sees('采购订单')
  await expect(script).toHaveAttribute('src', /\.v2\.js$/)
  // `installed` means that the new worker is still waiting, although the second version is already
  // on screen. The page did not need the worker's takeover for that.
  await expect.poll(worker, { timeout: 60_000 }).toBe('installed')
  expect(phone.errors).toEqual([])
  await page.context().close()
  site.close()
})

test('an installed app opens without any network, and reads what it lacks once that is back', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/', AS_SHIPPED)
  const { page } = phone
  const question = page.getByRole('dialog', { name: '网络不给力~' })
  await untilInstalled(phone)
  await phone.whileOffline(async () => {
    // The app itself opens from the kept copy; only the list's data is missing, hence the message
    // inside the page.
    await page.goto('/pages/sales/sales-list/sales-list')
    await phone.sees('网络连接失败', '重新加载')
    await expect(question).toBeVisible()
  })
  // No tap is needed: once the network is back the question closes and the list loads.
  await expect(question).toBeHidden()
  await phone.sees('销售单号')

  await phone.whileOffline(async () => {
    await page.goto('/pages/workorder/add')
    await phone.tap('不了', question)
    await phone.type('请输入标题', '磅单数字看不清')
  })
  // The list of people can be fetched now, and the title typed without a network must survive
  // that.
  await phone.tap('指定受理人')
  await phone.sees('请选择受理人')
  await expect(phone.screen.getByPlaceholder('请输入标题')).toHaveValue('磅单数字看不清')
})

test('an installed app opens although the server takes its time', async ({ phoneOf, server }) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/my', AS_SHIPPED)
  await phone.sees('陈立')
  await untilInstalled(phone)
  // The server may stall only after the worker has control, or the reload would have nothing to
  // open from.
  server.hang()
  await phone.page.reload()
  await phone.sees('陈立')
})

test('clearing the cache replaces what is kept, and the app goes on opening without the server', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/my', AS_SHIPPED)
  const { page } = phone
  await untilInstalled(phone)
  // The returned text confirms that the damage was stored, so the later check cannot pass on an
  // untouched copy.
  expect(await keptPage(phone, 'damaged')).toBe('damaged')

  await phone.tap('清除缓存')
  await phone.isTold('缓存清理完成')
  // Polled because the message may appear before the fresh copy has been stored.
  await expect.poll(() => keptPage(phone), { timeout: 60_000 }).toContain('<!doctype html>')
  server.hang()
  await page.reload()
  await phone.sees('陈立')
})

test('the service worker notifies of a message, and a tap opens the message tab, but asks before it closes a form', async ({
  phoneOf,
}) => {
  const options = { ...AS_SHIPPED, permissions: ['notifications'] }
  const phone = await phoneOf(PEOPLE.trader, '/pages/my/settings/settings/settings', options)
  const { page } = phone
  await untilInstalled(phone)
  let link: WebSocketRoute | undefined
  // Takes effect only for sockets opened afterwards, hence the reload. The handler connects to no
  // server, so the test itself sends the messages through `link`.
  await page.routeWebSocket(/websocket/, (opened) => (link = opened))
  await page.reload()
  await expect.poll(() => link).toBeDefined()
  await phone.tap('昵称')
  await phone.type('请修改姓名', '写了一半')

  // The app has to be hidden before the message arrives, as a notification is meant for a user who
  // is not looking.
  await phone.setHidden(true)
  link!.send(JSON.stringify({ msgType: 6, title: '李敏', content: '到货了' }))
  const [worker] = page.context().serviceWorkers()
  // Handed over as text because `registration` exists only in the worker's scope. While there is
  // no notification the result is undefined and the poll goes on.
  const shown = () => worker.evaluate('registration.getNotifications().then((all) => all[0]?.body)')
  await expect.poll(shown).toBe('到货了')

  // The question about the network is out of date by the time of the tap.
  await phone.whileOffline(async () => {
    await phone.setHidden(false)
    await expect(page.getByRole('dialog', { name: '网络不给力~' })).toBeVisible()
    await phone.setHidden(true)
  })
  await phone.setHidden(false)
  // The test raises the click event itself in the worker, with the notification that is really on
  // show.
  await worker.evaluate(`registration.getNotifications().then(([notification]) =>
    dispatchEvent(new NotificationEvent('notificationclick', { notification })))`)
  // The changed name is unsaved, so the message tab opens only after the user agrees to leave.
  await phone.tap('离开', page.getByRole('dialog', { name: '填写的内容还没有保存' }))
  await phone.isAt('/pages/msg/conversation')
})
