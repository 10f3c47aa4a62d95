import { isYes } from '@common/flag'
import type { CallRecord } from '@common/protocol'
import { identify } from '../account/sessions'
import { Allowance } from './allowance'
import { checkDictionaries, type ServiceContext } from './area'
import type { Context, Dispatch, OpenCall } from './call'
import { reportFault } from './faults'
import { answerAndKeep, earlierAnswer, keepAwaited, noteChanges } from './repeats'
import { Refusal, refuse, Reply, topLevel } from './reply'
import { createRouter, type Access, type Route } from './route'
import { answerUpToDate, besides } from './saves'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The ids of the records that a body names; some forms send a list of them. */
function namedIn(data: unknown) {
  const ids = [data].flat().map((part) => isRecord(part) && part.id)
  return ids.filter((id) => typeof id !== 'object' && Number(id) > 0).map(Number)
}

/**
 * The ids that an address names. Such a call carries no form, so whoever makes it goes by all that the
 * page shows, and that includes what hangs on the record.
 */
function namedInPath({ id, ids = id }: Record<string, string>) {
  const named = (ids?.split(',') ?? []).map(Number).filter((id) => id > 0)
  return named.flatMap((id) => [id, besides(id)])
}

/** The records that a call saves and rests on, as far as the core can tell. */
function recordsOf(
  { store }: ServiceContext,
  { adds, isUpkeep }: Route,
  { firmId, path, body }: Pick<OpenCall, 'firmId' | 'path' | 'body'>,
) {
  // A body may name any id, also one of strangers.
  const reach = 'SELECT 1 FROM records WHERE id = ? AND (firm IS NULL OR ? IN (firm, other_firm))'
  const isInReach = (id: number) => !!store.sql(reach).get(id, firmId ?? null)
  const named = isUpkeep ? [] : namedIn(body).filter(isInReach)
  return {
    subjects: new Set(adds ? [] : named),
    touched: new Set(adds ? named : []),
    basis: new Set(isUpkeep ? [] : namedInPath(path)),
  }
}

const DEEPEST_BODY = 20

/**
 * Handlers convert any value to a text or a number. That would throw for one that is nested too
 * deeply or has a field named `toString`.
 */
function isReadable(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return true
  if (depth > DEEPEST_BODY || Object.hasOwn(value, 'toString')) return false
  return Object.values(value).every((inner) => isReadable(inner, depth + 1))
}

/** Query fields; the date range comes as `params[beginTime]` and `params[endTime]`. */
function parseQuery(text = '') {
  const pairs = [...new URLSearchParams(text)]
  const nested = pairs.flatMap(([name, value]) => {
    const inner = /^params\[(\w+)\]$/.exec(name)?.[1]
    return inner ? [[inner, value]] : []
  })
  return { ...Object.fromEntries(pairs), params: Object.fromEntries(nested) }
}

export function bearerOf(header: CallRecord['header'] = {}) {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'authorization')
  return (name && /^Bearer (.+)$/.exec(header[name])?.[1]) || ''
}

/** Only a missing or dead token is a 401, since that logs the user out. */
function admit({ user, firmId }: Pick<OpenCall, 'user' | 'firmId'>, access: Access) {
  if (access === 'open') return
  if (!user) refuse('登录状态已过期，请重新登录', 401)
  if (access !== 'login' && !isYes(user.isAuth)) refuse('请先完成个人实名认证', 403)
  if (access === 'firm' && !firmId) refuse('请先选择企业', 403)
}

const bodyOf = (result: unknown) =>
  (result instanceof Reply ? result : topLevel({ data: result })).body

function failure(record: CallRecord, error: unknown) {
  if (error instanceof Refusal) return { code: error.code, msg: error.message }
  if (error instanceof URIError) return { code: 400, msg: '请求地址有误' }
  reportFault(record, error)
  return { code: 500, msg: '服务出错，请稍后重试' }
}

/** In characters: far more than any page needs. */
const MOST_READ = 25_000_000
/** Far more than anybody types. */
const DAILY_MEGABYTES = 50

/** Answers call records: finds the route, checks the caller, runs the handler in a transaction. */
export function createDispatcher(context: ServiceContext): Dispatch {
  checkDictionaries(context.areas)
  const findRoute = createRouter(context.areas.flatMap((area) => area.routes))
  const allowance = new Allowance(DAILY_MEGABYTES, '您今天保存的内容过多，请明天再试')

  async function run(record: CallRecord, address = '') {
    const { method = 'get', url, data, header, callId } = record
    // An app that has been open since before an update may still run a version that sends no `own`.
    const { seen = {}, lost = [], own = lost, shown = {} } = record
    const [pathname, query] = url.split(/\?(.*)/s)
    const { route, path } = findRoute(method.toUpperCase(), pathname) ?? refuse('接口不存在', 404)
    const token = bearerOf(header)
    const frames: Parameters<Context['notify']>[] = []
    const caller = identify(context, token)
    admit(caller, route.access)
    if (!isReadable(data)) refuse('请求格式有误', 400)
    const call: OpenCall = {
      ...context,
      ...caller,
      token,
      address,
      path,
      ...recordsOf(context, route, { ...caller, path, body: data }),
      body: data,
      seen,
      own,
      shown,
      input: { ...parseQuery(query), ...(isRecord(data) ? data : {}) },
      changed: new Map(),
      readable: { left: MOST_READ },
      notify: (...frame) => frames.push(frame),
    }

    const answer = () =>
      answerUpToDate(call, record, () => {
        const result = route.handle(call)
        if (result instanceof Promise) {
          result.catch(() => {})
          throw new Error(`${route.method} ${route.path} awaits, so it needs \`atomic: false\``)
        }
        return bodyOf(result) as object
      })
    function answerAtOnce() {
      const isKept = callId && call.user
      const earlier = isKept && earlierAnswer(call, record)
      if (earlier) return earlier
      const sizeBefore = context.store.size()
      const reply = isKept ? answerAndKeep(call, record, answer) : answer()
      noteChanges(call)
      if (call.user) allowance.spend(call.user.id, context.store.size() - sizeBefore)
      return reply
    }
    async function answerInTime() {
      const earlier = callId && earlierAnswer(call, record)
      if (earlier) return earlier
      const reply = bodyOf(await route.handle(call))
      if (callId) context.store.transaction(() => keepAwaited(call, record, reply))
      return reply
    }
    const reply =
      route.atomic === false ? await answerInTime() : context.store.transaction(answerAtOnce)
    for (const frame of frames) context.notify(...frame)
    return reply
  }

  return (record, address) => run(record, address).catch((error) => failure(record, error))
}
