import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { ORDER_STATUS as STATUS } from '@common/purchase-order'
import { createService, type Service } from '@server/service'
import { PEOPLE } from '@server/service/account/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { ORDER_PATH } from '@server/service/purchase'
import { demoOrder, demoPayee } from '@server/service/purchase/demo'
import { readSettings } from '@server/settings'
import { Phone } from '../../../tests/support/phone'
import { median, millisecondsOf, slowDown, tapToFrame, type Figure, type Measure } from '../measure'

const ORDERS = 5000
const STATES = [STATUS.draft, STATUS.inApproval, STATUS.awaitsDelivery] as const
const SUPPLIERS = [PARTNERS.supplier, PARTNERS.settledSupplier, PARTNERS.longNamedSupplier]
const ROWS = '[data-route$="/purchase-list"] .paged-row'

const PAGE = `${ORDER_PATH}/list?pageSize=10`
const CALLS = {
  'a page': ['get', PAGE],
  'a page by status': ['get', `${PAGE}&status=${STATUS.awaitsDelivery}`],
  'a page by invoice status': ['get', `${PAGE}&invoiceStatus=1`],
  'a page by search': ['get', `${PAGE}&searchName=${PARTNERS.supplier}`],
  'the last page': ['get', `${PAGE}&pageNum=${ORDERS / 10}`],
  'the home counters': ['post', '/steel/steel/getIndexInfo'],
}

const figure = (name: string, value: number, atMost?: number): Figure => ({
  name: `5,000 orders: ${name}`,
  value,
  unit: 'ms',
  atMost,
})

/** Through the service's own operations, with their lines, approvals and credits. */
async function fill({ demo, context }: Service) {
  const trader = demo.as(PEOPLE.trader)
  await context.store.batch(async () => {
    for (let at = 0; at < ORDERS; at++) {
      const supplier = SUPPLIERS[Math.floor(at / STATES.length) % SUPPLIERS.length]
      await demoOrder(demo, STATES[at % STATES.length], demoPayee(trader, 'seller', supplier))
    }
  })
}

async function serviceTimes({ dispatch }: Service, token: string) {
  const header = { Authorization: `Bearer ${token}` }
  const figures: Figure[] = []
  for (const [name, [method, url]] of Object.entries(CALLS)) {
    async function ask() {
      const { code, msg } = (await dispatch({ method, url, header })) as Record<string, string>
      if (Number(code) !== 200) throw new Error(msg)
    }
    figures.push(figure(`service time for ${name}`, await median(21, () => millisecondsOf(ask))))
  }
  return figures
}

/** Drags the list to its end until no page is left; answers how long each page took to show. */
const loadAll = (page: Page) =>
  page.evaluate(async (selector) => {
    const body = document.querySelector(selector)!.closest('main')!
    const list = body.querySelector('.paged-list')!
    const times: number[] = []
    while (!list.lastElementChild!.textContent.includes('没有更多了')) {
      const [start, last] = [performance.now(), list.querySelector('.reach')!.previousElementSibling]
      do {
        body.scrollTop = body.scrollHeight
        await new Promise(requestAnimationFrame)
      } while (list.querySelector('.reach')!.previousElementSibling === last)
      times.push(performance.now() - start)
    }
    return times
  }, ROWS)

/** The times between frames of a brisk scroll upwards from the middle, shortest first. */
const frameTimes = (page: Page) =>
  page.evaluate(async (selector) => {
    const body = document.querySelector(selector)!.closest('main')!
    body.scrollTop = body.scrollHeight / 2
    const stamps: number[] = []
    while (stamps.length <= 300) {
      body.scrollTop -= 40
      stamps.push(await new Promise(requestAnimationFrame))
    }
    return stamps
      .slice(1)
      .map((stamp, at) => stamp - stamps[at])
      .sort((a, b) => a - b)
  }, ROWS)

/** The purchase order list of a firm that has been trading for years. */
export default (async ({ browser, server }) => {
  const service = await createService(readSettings(), join(server.dataDir, 'kestrine.db'))
  await fill(service)
  const figures = await serviceTimes(service, await server.tokenOf(PEOPLE.trader))
  service.close()

  async function openList(slowed: boolean) {
    const { page, screen } = await Phone.start(browser, server, PEOPLE.trader, '/pages/works/works')
    await page.waitForLoadState('networkidle')
    if (slowed) await slowDown(page)
    const time = await tapToFrame(screen.getByText('采购订单', { exact: true }).first(), ROWS)
    return { page, time }
  }

  const opening = await median(5, async () => {
    const { page, time } = await openList(true)
    await page.context().close()
    return time
  })

  const { page } = await openList(false)
  const pages = await loadAll(page)
  if ((await page.locator(ROWS).count()) < ORDERS) throw new Error('The list ended early')
  await slowDown(page)
  const frames = await frameTimes(page)
  await page.context().close()
  console.log(pages.filter((_, i) => i % 50 === 0), pages.length)

  return [
    ...figures,
    figure('tap to the first rows, slowed 4×', opening),
    figure('one more page under 4,900 rows', await median(9, async () => pages.pop()!)),
    figure('frame while all rows scroll, slowed 4×, median', frames[frames.length / 2], 17),
    figure('frame while all rows scroll, slowed 4×, 95th percentile', frames[frames.length * 0.95], 34),
  ]
}) satisfies Measure
