import { expect, test, vi } from 'vitest'
import { addUser, firms } from './account/people'
import { startSession } from './account/sessions'
import { areas } from './areas'
import type { Call } from './core/call'
import { Kind } from './core/kind'
import { Refusal } from './core/reply'
import type { Route } from './core/route'
import { testService } from './testing'

// What holds for every route, so that a new one is covered from its first day.

const routes = areas.flatMap((area) => area.routes)
const handlers = routes.map((route) => vi.spyOn(route, 'handle'))
const service = await testService({}, { seedHere: true })
const { context, demo, dispatch, trader, supplierTrader, newcomer } = service
/** What the seeds last sent to a route gets past the checks that would stop an empty body. */
const seededCalls = new Map(routes.map((route, at) => [route, handlers[at].mock.lastCall?.[0]]))
vi.restoreAllMocks()

const { store } = context
const businessRoutes = routes.filter((route) => route.access === 'firm')
const nameOf = (route: Route) => `${route.method} ${route.path}`

/** Makes a call and undoes it. `pathValue` stands for each of the path's values. */
async function attempt(route: Route, token: string, pathValue: unknown, data?: unknown) {
  const url = route.path.replace(/:\w+/g, () => String(pathValue))
  const header = { Authorization: `Bearer ${token}` }
  const reply = await store.rehearse(() => dispatch({ method: route.method, url, data, header }))
  return reply as { code: number }
}

const NAMES_A_RECORD = /^ids?$|Ids?$|Code$/

/** A body in which each field that may name a record, sent or not and at any depth, is `value`. */
function naming(value: unknown, body: unknown, fields = NAMES_A_RECORD): unknown {
  if (Array.isArray(body))
    return body.map((row) => (typeof row === 'number' ? value : naming(value, row, fields)))
  if (typeof body !== 'object' || !body) return body
  const isNamed = (name: string | symbol) => typeof name === 'string' && fields.test(name)
  return new Proxy(body, {
    has: (_, name) => isNamed(name) || name in body,
    get: (_, name) => (isNamed(name) ? value : naming(value, Reflect.get(body, name), fields)),
  })
}

/** What a handler answers, as text, when `value` is in its path and in those `fields`; undone. */
async function answerOf(route: Route, caller: Call, value: unknown, fields = NAMES_A_RECORD) {
  const seeded = seededCalls.get(route)
  const [body, input] = [seeded?.body, seeded?.input].map((sent) =>
    naming(value, sent ?? {}, fields),
  )
  const call = { ...caller, path: naming(String(value), {}, /./), body, input } as Call
  try {
    return JSON.stringify(await store.rehearse(async () => route.handle(call)))
  } catch (error) {
    if (!(error instanceof Refusal)) throw new Error(nameOf(route), { cause: error })
    // A line is refused in the name of the record that it belongs to.
    return error.message.endsWith('不存在或无权查看') ? 'missing' : error.message
  }
}

test('only the way in, the public pages and keyed addresses need no login', async () => {
  const answering = []
  for (const route of routes) {
    if ((await attempt(route, '', 1)).code !== 401) answering.push(route.path)
  }
  expect(answering.filter((path) => !/^\/hosted\/\w+\/:key$/.test(path)).sort()).toEqual([
    '/app/app/apparticle/:id',
    '/app/app/appconfig/getAppGuideConfig',
    '/app/app/appconfig/getAppIndexConfig',
    '/app/app/appconfig/getAppMyConfig',
    '/app/app/appconfig/listAppConfig',
    '/app/app/appnotice/listAppNotice',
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

/** A certified person of a certified firm that has no records at all. */
function stranger() {
  const model = firms.get(context, supplierTrader.call.firmId)
  const firm = firms.insert(context, { ...model, qualificationNum: '91330109MA2KS00055' })
  const { user } = supplierTrader.call
  const fields = { phonenumber: '13600000001', firmIds: [firm.id], passwordHash: '' }
  return demo.as(addUser(context, { ...user, ...fields }).phonenumber)
}

test("a firm's lists and figures are the same whether other firms have records or not", async () => {
  const { call } = stranger()
  async function answers() {
    const all: Record<string, string | undefined> = {}
    for (const route of businessRoutes) {
      const answer = await answerOf(route, call, 1, /^$/)
      // Keys are drawn at random.
      all[nameOf(route)] = answer?.replace(/[\w-]{32,}|\d\d:\d\d:\d\d|\d{13}/g, '')
    }
    return all
  }
  const amongOthers = await answers()
  store
    .sql(
      `DELETE FROM records WHERE id BETWEEN ? AND ? AND kind NOT IN ('firm', 'user', 'membership')`,
    )
    .run(firms.first(context, {})!.id, call.firmId)
  expect(amongOthers).toEqual(await answers())
})

const UNKNOWN = 987654

/** The records that the buying firm has sent to nobody, and their lines; not its own particulars. */
store
  .sql(
    `CREATE TEMP TABLE private AS SELECT record.* FROM records record
     LEFT JOIN records owner ON owner.id = CAST(record.body ->> 'bissinessId' AS INTEGER)
     WHERE coalesce(record.firm, owner.firm) = :firm AND record.body ->> 'companyId' IS NOT :firm
       AND record.other_firm IS NULL AND owner.other_firm IS NULL`,
  )
  .run({ firm: trader.call.firmId })

/** For each state of a kind, one private record's id that stands in this field of its records. */
const privateIdsIn = (kind: string, field: string) =>
  store
    .sql(
      `SELECT max(CAST(body ->> :field AS INTEGER)) FROM private WHERE kind = :kind
       AND CAST(body ->> :field AS INTEGER) IN (SELECT id FROM private) GROUP BY status`,
    )
    .pluck()
    .all({ kind, field }) as number[]

/** The answer for an unknown id, and the ids that would be found where that one was looked for. */
async function probe(route: Route, call: Call) {
  const spies = (['find', 'all', 'count'] as const).map((way) => vi.spyOn(Kind.prototype, way))
  const forUnknown = await answerOf(route, call, UNKNOWN)
  const ids = spies.flatMap(({ mock }) =>
    mock.calls.flatMap(([, sought], at) =>
      Object.entries(typeof sought === 'object' ? (sought ?? {}) : { id: sought })
        .filter(([, value]) => String(value) === String(UNKNOWN))
        .flatMap(([field]) => privateIdsIn((mock.contexts[at] as Kind<object>).name, field)),
    ),
  )
  vi.restoreAllMocks()
  return { forUnknown, ids: new Set(ids) }
}

test.each([
  ['an unrelated firm', stranger],
  ['the supplier', () => supplierTrader],
])("to %s, a firm's record is the same as one that does not exist", async (_, outsider) => {
  const { call } = outsider()
  const differing = []
  let tried = 0
  for (const route of businessRoutes) {
    const { forUnknown, ids } = await probe(route, call)
    for (const id of ids) {
      if ((await answerOf(route, call, id)) !== forUnknown) differing.push(`${nameOf(route)} ${id}`)
      tried++
    }
  }
  expect(tried).toBeGreaterThan(businessRoutes.length)
  expect(differing).toEqual([])
})

test('odd input is refused or passed over, and never makes a handler throw', async () => {
  const token = startSession(context, trader.call.user.id, trader.call.firmId)
  const logged = vi.spyOn(console, 'error')
  const nested = JSON.parse('['.repeat(20_000) + ']'.repeat(20_000))
  const texts = ['NaN', '-1', '1e999', '__proto__', '%E4%', ',', '长'.repeat(5000)]
  const odd = [null, [null], 1e308, ...texts]
  for (const route of routes) {
    for (const value of [...odd, { toString: 1 }, nested]) {
      await attempt(route, token, typeof value === 'string' ? value : 1, value)
    }
    await attempt(route, token, 1, { id: { toString: 1 }, itemList: nested })
    expect(logged, nameOf(route)).not.toHaveBeenCalled()

    // In every field that the handler reads, and then in those alone that name records.
    for (const fields of [/./, NAMES_A_RECORD]) {
      for (const value of odd) await answerOf(route, trader.call, value, fields)
    }
  }
}, 60_000)
