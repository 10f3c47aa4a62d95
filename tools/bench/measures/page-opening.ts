/*
 * Times a tap on the home page until the order list's frame, and then its rows, are painted. Seven
 * phones are started in turn, and each gives one first and one second opening, so that what the
 * first has loaded can speed up only the second.
 */
import type { Phone } from '../../../tests/support/phone'
import { middleOf, phoneAtRest, slowDown, tapToFrames, type Measure } from '../measure'

const ORDERS = '[data-route="/pages/purchase/purchase-list/purchase-list"]'
const RUNS = 7
const DISTANCE = 150
const REST = 600

async function moveAwayFromServer({ page }: Phone) {
  const session = await page.context().newCDPSession(page)
  await session.send('Network.enable')
  // A throughput of -1 sets no limit, so distance shows as latency alone.
  const line = { offline: false, latency: DISTANCE, downloadThroughput: -1, uploadThroughput: -1 }
  await session.send('Network.emulateNetworkConditions', line)
}

async function openOrders(phone: Phone) {
  const entry = phone.screen.getByText('采购订单').first()
  // Both times count from the tap, so `rows` includes the wait for the frame.
  const [frame, rows] = await tapToFrames(entry, ORDERS, `${ORDERS} .paged-row`)
  await phone.page.waitForTimeout(REST)
  await phone.back()
  await phone.page.waitForTimeout(REST)
  return { frame, rows }
}

/** The order list, opened twice from the home page at rest, on a slow phone far from the server. */
export default (async (bench) => {
  const first = []
  const second = []
  while (first.length < RUNS) {
    const phone = await phoneAtRest(bench)
    // The phone is slowed and moved away only once at rest, which keeps its start out of the
    // conditions measured.
    await slowDown(phone.page)
    await moveAwayFromServer(phone)
    first.push(await openOrders(phone))
    second.push(await openOrders(phone))
    await phone.page.context().close()
  }

  // Frame and rows each get a middle value of their own, which may come from different runs.
  const [opened, again] = [first, second].map((runs) => ({
    frame: middleOf(runs.map((run) => run.frame)),
    rows: middleOf(runs.map((run) => run.rows)),
  }))
  const where = `slowed 4×, ${DISTANCE} ms away`
  return [
    { name: `tap to a page's frame, first opening, ${where}`, value: opened.frame, atMost: 100 },
    { name: 'tap to its frame, second opening', value: again.frame, atMost: 100 },
    { name: 'tap to its rows, first opening', value: opened.rows, atMost: 280 },
    { name: 'tap to its rows, second opening', value: again.rows, atMost: 230 },
  ].map((figure) => ({ ...figure, unit: 'ms' }))
}) satisfies Measure
