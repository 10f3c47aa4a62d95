/*
 * Creates 5,000 orders, times the service's answers to a set of calls, then opens the order list
 * on a phone and times scrolling, loading a further page and starting to choose. The service
 * opened here for the first half is closed before the phone starts.
 */
import { join } from 'node:path'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { createService, type Service } from '@server/service'
import { PEOPLE } from '@server/service/account/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { demoOrder, demoPayee } from '@server/service/purchase/demo'
import { ORDER_PATH } from '@server/service/purchase/records'
import { readSettings } from '@server/settings'
import {
  median,
  millisecondsOf,
  phoneAtRest,
  slowDown,
  tapToFrames,
  type Figure,
  type Measure,
} from '../measure'
import { frameTimes, startWithRows, timeToNextPage } from '../scrolling'

const ORDERS = 5000
const STATES = [
  PURCHASE_ORDER.draft,
  PURCHASE_ORDER.inApproval,
  PURCHASE_ORDER.awaitsDelivery,
] as const
const SUPPLIERS = [PARTNERS.supplier, PARTNERS.settledSupplier, PARTNERS.longNamedSupplier]
const LIST = '[data-route$="/purchase-list"]'
const ROWS = `${LIST} .paged-row`

const PAGE = `${ORDER_PATH}/list?pageSize=10`
/**
 * At ten to a page, 5,000 orders make the last page number 500.
 */
const CALLS = {
  'a page': ['get', PAGE],
  'a page by status': ['get', `${PAGE}&status=${PURCHASE_ORDER.awaitsDelivery}`],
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
      // The state changes with each order and the supplier with every third, so nine orders in a
      // row cover each pairing once. Order 4 is in approval, with the settled supplier. If both
      // changed together, each state would keep to one supplier.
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
      // The cast converts nothing, so `Number` lets the code be 200 as a number or as text.
      const { code, msg } = (await dispatch({ method, url, header })) as Record<string, string>
      if (Number(code) !== 200) throw new Error(msg)
    }
    figures.push(figure(`service time for ${name}`, await median(21, () => millisecondsOf(ask))))
  }
  return figures
}

/** The purchase order list of a firm that has been trading for years. */
export default (async ({ browser, server }) => {
  const service = await createService(readSettings(), join(server.dataDir, 'kestrine.db'))
  await fill(service)
  const figures = await serviceTimes(service, await server.tokenOf(PEOPLE.trader))
  service.close()

  const { page, screen } = await phoneAtRest({ browser, server }, '工作台')
  const entry = screen.getByText('采购订单', { exact: true }).first()
  // This must come before the tap, as it turns the list's first request into one for 5,000 rows. A
  // later request for page 2 becomes one for page 501.
  await startWithRows(page, ORDERS)
  // Serves only to wait for the rows; the processor is slowed afterwards, so that loading them all
  // isn't drawn out.
  await tapToFrames(entry, ROWS)
  await slowDown(page)
  const body = page.locator(`${LIST} main`)
  const frames = await frameTimes(body)
  // The times come sorted, shortest first: of 300, a part of 0.5 picks index 150 and 0.95 picks
  // index 285.
  const share = (part: number) => frames[Math.floor(frames.length * part)]
  // The arguments are worked out in order, so the further page is in the list before choosing is
  // tapped.
  figures.push(
    figure('frame of scrolling with all loaded, slowed 4×, median', share(0.5), 17),
    figure('frame of scrolling with all loaded, slowed 4×, 95th percentile', share(0.95), 34),
    figure('one more page under them, slowed 4×', await timeToNextPage(body)),
    figure(
      'tap to choosing among them, slowed 4×',
      (await tapToFrames(page.getByText('选择采购单'), `${LIST} .choosing`))[0],
    ),
  )
  await page.context().close()
  return figures
}) satisfies Measure
