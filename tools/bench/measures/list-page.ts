/*
 * Fills a database of its own with 100,000 orders and times three list queries by calling a
 * dispatcher directly, with no HTTP or browser between. The record kind and its one route are set
 * up here for the measure.
 */
import { join } from 'node:path'
import { createService } from '@server/service'
import { PEOPLE } from '@server/service/account/seed'
import { startSession } from '@server/service/account/sessions'
import { createDispatcher } from '@server/service/core/dispatch'
import { FirmKind } from '@server/service/core/kind'
import { resource } from '@server/service/core/resource'
import { readSettings } from '@server/settings'
import { median, millisecondsOf, type Figure, type Measure } from '../measure'

const RECORDS = 100_000
/**
 * Status 3 fits one record in ten, 10,000 in all. The search fits one in 500, such as records 77
 * and 577, 200 in all; the 第 before the number keeps out 177.
 */
const FILTERS = { 'first page': '', 'by status': 'status=3', 'by search': 'searchName=第77钢铁' }

const orders = new FirmKind<{ status: number; number: string; seller: string; remark: string }>(
  'order',
  { label: '订单', search: (order) => [order.number, order.seller] },
)

/** The service's own time for ten rows and their total, with all the records in one firm. */
export default (async ({ server }) => {
  const { context, demo, close } = await createService(
    readSettings(),
    join(server.dataDir, 'large.db'),
  )
  const { call } = demo.as(PEOPLE.trader)
  // One transaction spares a commit for each record.
  context.store.transaction(() => {
    for (let at = 0; at < RECORDS; at++) {
      const seller = `唐山第${at % 500}钢铁有限公司`
      orders.create(call, {
        status: at % 10,
        number: `CG${at}`,
        seller,
        remark: '备注'.repeat(150),
      })
    }
  })

  const routes = resource('/order', orders, { list: {} })
  const dispatch = createDispatcher({ ...context, areas: [{ name: 'orders', routes }] })
  const header = { Authorization: `Bearer ${startSession(context, call.user.id, call.firmId)}` }

  async function askFor(filter: string) {
    const reply = await dispatch({ url: `/order/list?pageSize=10&${filter}`, header })
    // Each filter fits far more than ten records, so a shorter page means a failed query, which
    // must not pass for a fast one.
    if ((reply as { rows?: unknown[] }).rows?.length !== 10)
      throw new Error(`No page for ${filter}`)
  }

  const figures: Figure[] = []
  for (const [name, filter] of Object.entries(FILTERS)) {
    const value = await median(21, () => millisecondsOf(() => askFor(filter)))
    figures.push({ name: `list page out of 100,000 records, ${name}`, value, unit: 'ms' })
  }
  close()
  return figures
}) satisfies Measure
