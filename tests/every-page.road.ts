import type { Request } from '@playwright/test'
import { pages } from '@/pages'
import { OPENED_BY, pageQueries, type PageName } from './support/page-queries'
import { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'

// What holds for every page, so that a new one is covered from its first day. A page that needs a
// record fails here until `pageQueries` names one. SHOTS=folder saves a picture of each.

/** The pages are dealt out to this many roads, which run side by side. */
const SHARES = 6
const SLIPS = /undefined|\bnull\b|NaN|\[object Object\]|Invalid Date/g

const softly = expect.configure({ soft: true })

/** The two pages may open in different seconds, and a form holds the present time. */
const isNow = (line: string) =>
  /^(刚刚|\d+分钟前)$/.test(line) || Math.abs(Date.now() - Date.parse(line)) < 120_000

/** What a list says at its end depends on whether the service tells a total. */
const linesOf = (text: string) =>
  text
    .replace(/没有更多了|加载中\.\.\./, '')
    .split('\n')
    .filter((line) => line && !isNow(line))

/** The lines of two pages that only one of them has. */
function differencesOf(expected: string, received: string) {
  const [first, second] = [linesOf(expected), linesOf(received)]
  return [
    ...first.filter((line) => !second.includes(line)).map((line) => `- ${line}`),
    ...second.filter((line) => !first.includes(line)).map((line) => `+ ${line}`),
  ]
}

/** Watches a phone's calls; answers the means to wait for a page, and to hear of its faults. */
async function watch({ page, screen, errors }: Phone) {
  const running = new Set<Request>()
  const refusals: string[] = []
  // Each page is a new launch, which would fetch all the other pages' code as well.
  await page.addInitScript('window.requestIdleCallback = () => 0')
  page.on('request', (call) => call.url().includes('/cloud/') && running.add(call))
  page.on('requestfailed', (call) => running.delete(call))
  page.on('requestfinished', async (call) => {
    if (!running.has(call)) return
    const reply = await (await call.response())?.json().catch(() => undefined)
    // The page that made it may have been left meanwhile.
    const isCurrent = running.delete(call)
    if (isCurrent && reply?.code && Number(reply.code) !== 200)
      refusals.push(`${call.postDataJSON().url}: ${reply.msg}`)
  })

  const waiting = screen.locator('.full-loading, .paged-list:not(:has(.paged-row)) .van-loading')
  const isAtRest = async () => !running.size && !(await waiting.count()) && !running.size

  async function rest(name: string) {
    // By the frame after its own, a page has made its first calls.
    await screen.evaluate(() => new Promise(requestAnimationFrame))
    await expect.poll(isAtRest, { message: `${name} comes to rest`, intervals: [30] }).toBe(true)
  }
  await rest('the first page')

  return {
    page,
    rest,
    async open(address: string) {
      running.clear()
      refusals.length = errors.length = 0
      await page.goto(address)
    },
    /** All that stands there, in its fields too. */
    text: () =>
      screen.evaluate((top: HTMLElement) => {
        const fields = [...top.querySelectorAll<HTMLInputElement>('input, textarea')]
        return [top.innerText, ...fields.map((field) => field.value)].join('\n')
      }),
    /** Script errors, and what no text or field should hold. */
    async slips() {
      return [...errors.splice(0), ...((await this.text()).match(SLIPS) ?? [])]
    },
    async failures() {
      const notices = screen.locator('.no-data', { hasText: '重新加载' })
      return [...refusals.splice(0), ...(await notices.allInnerTexts())]
    },
  }
}

// Behind a loose service every page shows what it shows on the embedded one.
test.use({ loose: true })

for (let share = 0; share < SHARES; share++) {
  test(`every page opens with its record, and survives without (${share + 1} of ${SHARES})`, async ({
    browser,
    server,
    service,
    phoneOf,
  }) => {
    const plainPhones: Phone[] = []
    /** Someone's phone at the loose service, and another of theirs at the embedded one behind it. */
    async function bothOf(person: string) {
      const plain = await Phone.start(browser, service!.behind, person)
      plainPhones.push(plain)
      return Promise.all([watch(await phoneOf(person)), watch(plain)])
    }
    const queries = await server.arrange(pageQueries)
    const names = (Object.keys(pages) as PageName[]).filter((_, at) => at % SHARES === share)
    const traders = await bothOf(PEOPLE.trader)

    for (const name of names) {
      const both = OPENED_BY[name] ? await bothOf(OPENED_BY[name]) : traders
      const [app, plain] = both
      const query = queries[name] as Record<string, string> | undefined

      await Promise.all(
        both.map(async (one) => {
          await one.open(`/pages/${name}?${new URLSearchParams(query)}`)
          await one.rest(name)
        }),
      )
      const differences = async () =>
        differencesOf(...(await Promise.all([plain.text(), app.text()])))
      // Some figures count up to their value.
      await softly.poll(differences, { message: name }).toEqual([])
      expect.soft([...(await app.slips()), ...(await app.failures())], name).toEqual([])
      const { SHOTS } = process.env
      if (SHOTS) await app.page.screenshot({ path: `${SHOTS}/${name.replaceAll('/', '_')}.png` })

      if (!query) continue
      await app.open(`/pages/${name}`)
      await app.rest(`${name} without its query`)
      expect.soft(await app.slips(), `${name} without its query`).toEqual([])
    }
    for (const { page } of plainPhones) await page.context().close()
  })
}

const MENUS = {
  'index/new_index': '.tile-grid button',
  'works/works': '.tile-grid button',
  'my/my': '.card .van-cell--clickable',
}

for (const [tab, selector] of Object.entries(MENUS)) {
  test(`every menu entry of ${tab} opens a page that works`, async ({ phoneOf }) => {
    const phone = await phoneOf(PEOPLE.trader)
    const app = await watch(phone)
    await app.open(`/pages/${tab}`)
    const entries = phone.screen.locator(selector)
    await entries.first().waitFor()
    await app.rest(tab)

    for (const entry of await entries.all()) {
      const label = await entry.innerText()
      // It acts in place.
      if (label.includes('缓存')) continue
      await entry.tap()
      await expect(phone.screen, label).not.toHaveAttribute('data-route', `/pages/${tab}`)
      await app.rest(label)
      expect.soft([...(await app.slips()), ...(await app.failures())], label).toEqual([])
      const isTab = await phone.screen.locator('.tab-bar').count()
      await (isTab ? app.open(`/pages/${tab}`) : phone.back())
      await app.rest(tab)
    }
  })
}
