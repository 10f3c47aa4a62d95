import { expect, test, vi } from 'vitest'
import { firms, users } from './account/people'
import { startSession } from './account/sessions'
import { areas } from './areas'
import type { Route } from './core/route'
import { testService } from './testing'

// What holds for every route, so that a new one is covered from its first day.

const routes = areas.flatMap((area) => area.routes)
const handlers = routes.map((route) => vi.spyOn(route, 'handle'))
const { context, dispatch, trader, supplierTrader, newcomer } = await testService(
  {},
  { seedHere: true },
)
/** What the seeds last sent to a route gets past the checks that would stop an empty body. */
const seededBodies = new Map(
  routes.map((route, at) => [route, handlers[at].mock.lastCall?.[0].body]),
)
vi.restoreAllMocks()

const { store } = context
const businessRoutes = routes.filter((route) => route.access === 'firm')
const nameOf = (route: Route) => `${route.method} ${route.path}`

const ID_FIELDS = `id bissId bissinessId companyId contractId externalCode orderId planId
  purchaseOrderId pushOrderId requireId supplierId waybillId`.split(/\s+/)

/** The route's seeded body, with `value` in each field that usually names a record. */
function bodyNaming(route: Route, value: unknown, fields = ID_FIELDS) {
  const named = Object.fromEntries(fields.map((name) => [name, value]))
  const seeded = seededBodies.get(route)
  return Array.isArray(seeded) ? [{ ...seeded[0], ...named }] : { ...(seeded as object), ...named }
}

/** Makes a call and undoes it. `pathValue` stands for each of the path's values. */
async function attempt(route: Route, token: string, pathValue: unknown, data?: unknown) {
  const url = route.path.replace(/:\w+/g, () => String(pathValue))
  const header = { Authorization: `Bearer ${token}` }
  store.sql('SAVEPOINT attempt').run()
  const reply = await dispatch({ method: route.method, url, data, header })
  store.sql('ROLLBACK TO attempt').run()
  store.sql('RELEASE attempt').run()
  return reply as { code: number; msg?: string }
}

test('only the way in, the public pages and keyed addresses need no login', async () => {
  const answering = []
  for (const route of routes) {
    if ((await attempt(route, '', 1)).code !== 401) answering.push(route.path)
  }
  expect(answering.filter((path) => !/^\/hosted\/\w+\/:key$/.test(path)).sort()).toEqual([
    '/app/app/appconfig/getAppIndexConfig',
    '/app/app/appconfig/getAppMyConfig',
    '/app/app/appversion/getAppVersion',
    '/auth/ksnlogin',
    '/auth/logout',
    '/auth/register',
    '/code',
    '/system/menu/getAppUserMenuMapAll',
    '/system/sms/getSmsCode',
  ])
})

test('business needs a certified person who has chosen a company', async () => {
  const uncertified = startSession(context, newcomer.call.user.id, newcomer.call.firmId)
  const withoutCompany = startSession(context, trader.call.user.id)
  for (const route of businessRoutes) {
    for (const token of [uncertified, withoutCompany]) {
      expect((await attempt(route, token, 1)).code, nameOf(route)).toBe(403)
    }
  }
})

function strangersLogin() {
  const model = firms.get(context, supplierTrader.call.firmId)
  const firm = firms.insert(context, { ...model, qualificationNum: '91330109MA2KS00055' })
  const person = { ...supplierTrader.call.user, phonenumber: '13600000001', firmIds: [firm.id] }
  return startSession(context, users.insert(context, person).id, firm.id)
}

/** One record of each kind and state that the buying firm has sent to nobody. */
const privateIds = store
  .sql(
    `SELECT max(record.id) FROM records record LEFT JOIN records owner ON owner.id = record.body ->> 'bissinessId'
     WHERE coalesce(record.firm, owner.firm) = :firm AND record.kind != 'membership'
       AND record.other_firm IS NULL AND owner.other_firm IS NULL
     GROUP BY record.kind, record.status`,
  )
  .pluck()
  .all({ firm: trader.call.firmId })

test.each([
  ['an unrelated firm', strangersLogin],
  [
    'the supplier',
    () => startSession(context, supplierTrader.call.user.id, supplierTrader.call.firmId),
  ],
])(
  "to %s, a firm's record is the same as one that does not exist",
  async (_, login) => {
    const token = login()
    const differing = []
    for (const route of businessRoutes) {
      async function replyFor(id: unknown) {
        const reply = await attempt(route, token, id, bodyNaming(route, id))
        // A line is refused in the name of the record that it belongs to.
        return reply.msg?.endsWith('不存在或无权查看') ? 'missing' : JSON.stringify(reply)
      }
      const forUnknown = await replyFor(987654)
      for (const id of privateIds) {
        if ((await replyFor(id)) !== forUnknown) differing.push(`${nameOf(route)} ${id}`)
      }
    }
    expect(privateIds.length).toBeGreaterThan(20)
    expect(differing).toEqual([])
  },
  60_000,
)

test('odd input is refused or passed over, and never makes a handler throw', async () => {
  const token = startSession(context, trader.call.user.id, trader.call.firmId)
  const logged = vi.spyOn(console, 'error')
  const nested = JSON.parse('['.repeat(20_000) + ']'.repeat(20_000))
  const fields = [...ID_FIELDS, 'pageNum', 'pageSize', 'params', 'searchName', 'status', 'itemList']
  const texts = ['NaN', '-1', '1e999', '__proto__', '%E4%', ',', '长'.repeat(5000)]
  for (const route of routes) {
    for (const value of [null, [null], { toString: 1 }, nested, 1e308, ...texts]) {
      await attempt(route, token, typeof value === 'string' ? value : 1, value)
      await attempt(route, token, 1, bodyNaming(route, value, fields))
    }
    expect(logged, nameOf(route)).not.toHaveBeenCalled()
  }
})
