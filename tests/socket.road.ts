/*
 * Tests the app's web socket through loss and return: a server restart, repeated failure, no
 * network, a login ended elsewhere and logging out. Each test has `watchLinks` load the app anew
 * under a paused clock and record its links, then waits for one open link with a heartbeat before
 * it breaks anything. App time moves only where a test runs it, while server and network go on in
 * real time.
 */
import type { WebSocket } from '@playwright/test'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'

/**
 * In milliseconds of the app's clock; the counts and waits below hold only while the app keeps the
 * same pace.
 */
const HEARTBEAT = 15_000
const RETRY = 3_000
const RETRIES = 5

/** Starts the app anew with its clock in our hands, and watches every link that it opens. */
async function watchLinks({ page }: Phone) {
  const links: WebSocket[] = []
  const beating = new Set<WebSocket>()
  // Leaves the running app first, so that its old link is not counted and the clock is in place
  // before the app sets a timer.
  await page.goto('about:blank')
  page.on('websocket', (link) => {
    links.push(link)
    link.on('framesent', ({ payload }) => payload === '{"text":"ping"}' && beating.add(link))
  })
  await page.clock.install({ time: 0 })
  await page.clock.pauseAt(60_000)
  await page.goto('/pages/my/my')

  const open = () => links.filter((link) => !link.isClosed())
  // Each poll runs 3 seconds of app time, with 200 ms of real time between polls in which
  // connections can open or fail. A heartbeat due after 15 seconds takes about five polls.
  const passTimeUntil = (holds: () => boolean | Promise<boolean>) =>
    expect
      .poll(() => page.clock.runFor(RETRY).then(holds), { intervals: [200], timeout: 30_000 })
      .toBe(true)

  return {
    links,
    open,
    passTimeUntil,
    /** Waits for exactly one open link, and for its heartbeat. */
    async beats() {
      await expect.poll(open).toHaveLength(1)
      await passTimeUntil(() => beating.has(open()[0]))
    },
  }
}

test('after a restart of the server the link comes back, and with it what could not be read', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  const socket = await watchLinks(phone)
  await socket.beats()
  expect(socket.links[0].url()).toMatch(/\/websocket\/websocket\/message\/KESTRINEDEMO\/\d+$/)
  await phone.tab('工作台')
  await phone.sees('采购订单')

  await phone.page.route('**/cloud/**', (route) => route.abort())
  await phone.tap('采购订单')
  await socket.passTimeUntil(() => phone.screen.getByText('重新加载').isVisible())
  // Reading works again from here, yet nobody taps the reload button: the list has to come back
  // with the link.
  await phone.page.unroute('**/cloud/**')

  await server.kill()
  await server.start()
  await socket.passTimeUntil(() => socket.links.length > 1)
  await socket.beats()
  await expect(phone.screen.locator('.list-card').first()).toBeVisible()
})

test('a link that fails again and again is tried once a minute, and comes back with the foreground', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  const socket = await watchLinks(phone)
  await socket.beats()
  await phone.setHidden(true)
  await server.kill()
  // The first link and its five retries make six. The next 30 seconds bring no more, and a further
  // minute brings the seventh.
  await socket.passTimeUntil(() => socket.links.length === 1 + RETRIES && !socket.open().length)
  await phone.page.clock.runFor(10 * RETRY)
  expect(socket.links).toHaveLength(1 + RETRIES)
  await phone.page.clock.runFor(60_000)
  await expect.poll(() => socket.links.length).toBe(2 + RETRIES)

  await server.start()
  // `beats` first waits with the clock standing still, so the link has to come from the
  // foreground, not from the next minute's try.
  await phone.setHidden(false)
  await socket.beats()
})

test('without a network the app says so, and links anew when it returns', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const socket = await watchLinks(phone)
  await socket.beats()
  await phone.setHidden(true)
  await phone.page.context().setOffline(true)
  await phone.setHidden(false)
  await expect(phone.page.getByText('无网络，请检查网络')).toBeAttached()

  await phone.page.context().setOffline(false)
  await expect.poll(() => socket.links.length).toBeGreaterThan(1)
  await socket.beats()
})

test('a login that ends elsewhere loses its link, and the app forgets the user', async ({
  phoneOf,
  server,
}) => {
  const phone = await phoneOf(PEOPLE.trader)
  const socket = await watchLinks(phone)
  await socket.beats()
  await phone.sees('陈立')

  const token = await phone.page.evaluate(() => localStorage.getItem('Dozor-Token'))
  // Sent from outside the page, so the app is not told of it by any action of its own.
  await server.call('post', '/auth/logout', {}, token!)
  await phone.page.clock.runFor(HEARTBEAT)
  await expect.poll(socket.open).toEqual([])
  await phone.setHidden(true)
  await phone.setHidden(false)
  await expect(phone.screen).not.toContainText('陈立')
})

test('logging out closes the link for good', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const socket = await watchLinks(phone)
  await socket.beats()
  await phone.tap('陈立')
  await phone.tap('退出登录')
  await expect.poll(socket.open).toEqual([])
  // Ten retry intervals without a second link show that this closing starts no retries.
  await phone.page.clock.runFor(10 * RETRY)
  expect(socket.links).toHaveLength(1)
})
