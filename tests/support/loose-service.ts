import { once } from 'node:events'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { WebSocket, WebSocketServer } from 'ws'
import { timestamp } from '@common/days'
import { pick } from '@common/loose'
import { INVOICE_REQUEST } from '@common/office-forms'
import { HOSTED } from '@server/service/core/hosted'
import type { TestServer } from './server'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- replies and bodies of every call
type Json = any

/** Real tokens hold such characters. */
const TOKEN_END = '/+=='
const ownToken = (text: string) => text.replaceAll(TOKEN_END, '')

const FIGURE =
  /(price|money|weight|amount|freight|charges|cost|interest|profit|proportion|\wtotal)$|^(unitPrices|salesWeightNew|changeWeightShow|invoiceResidue|finishNumber|remark3)$/i
const SUM = /(price|money|amount)$/i
const FIGURE_FORMAT = { minimumFractionDigits: 2, maximumFractionDigits: 20 }

const DAY = /^\d{4}-\d\d-\d\d$/
const TIME = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/
/** A time of the world, as this service spells it. */
const WORLD_TIME = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|\+05:00)$/
const MIDNIGHT = ' 00:00:00'

/** Times end with "Z", and days are midnights of a zone that no machine of ours is likely to have. */
const asWorldTime = (text: string) => new Date(text).toISOString()
function asWorldDay(text: string) {
  const there = new Date(text + MIDNIGHT).getTime() + 5 * 3_600_000
  return new Date(there).toISOString().replace('Z', '+05:00')
}

/** The forms send an address to which no goods go too, and get it back. */
const HIDDEN_ADDRESS = { projectId: -1, removed: 1, receiveCompany: '', receiveAddress: '' }

function loosenList(name: string, rows: unknown[]) {
  if (name === 'receiveAddressList') return [...rows, HIDDEN_ADDRESS]
  if (rows.length || !name) return rows
  // A reply's own rows are null where there are none; a record leaves its empty lists out.
  return ['rows', 'data'].includes(name) ? null : undefined
}

function loosenText(name: string, text: string) {
  if (name === 'access_token') return text + TOKEN_END
  if (name === 'bissinessContent' && text.startsWith('{')) return loosely(JSON.parse(text))
  if (DAY.test(text)) return asWorldDay(text)
  return TIME.test(text) ? asWorldTime(text) : text || null
}

/** What binary fractions leave of it: 5.899999999979627 in place of 5.9, and not quite 0 in place of 0. */
const asRemainder = (value: number) => value + 100_000.04 - 0.02 - 100_000.02

function loosenNumber(name: string, value: number) {
  if (name === 'total') return undefined
  // A record's own id stays a number and references to it become text, so that the two never `===`.
  if (!FIGURE.test(name)) return name === 'id' ? value : String(value)
  const text = asRemainder(value).toLocaleString('en', FIGURE_FORMAT)
  return SUM.test(name) ? `￥${text}元` : text
}

function loosen(name: string, value: unknown) {
  // Which save was the latest on a record only the embedded service tells.
  if (name === 'saves') return undefined
  if (Array.isArray(value)) return loosenList(name, value)
  if (typeof value === 'string') return loosenText(name, value)
  if (typeof value === 'boolean') return String(Number(value))
  return typeof value === 'number' ? loosenNumber(name, value) : value
}

/** Every record holds an object that no page knows of. */
const withExtra = (value: Json) => (value?.id ? { ...value, params: {} } : value)

const loosely = (reply: unknown) =>
  JSON.stringify(reply, (name, value) => withExtra(loosen(name, value)))

/** A body as the embedded service takes it. */
const ownSpelling = (body: unknown) =>
  JSON.parse(ownToken(JSON.stringify(body)), (_, value) =>
    typeof value === 'string' && WORLD_TIME.test(value)
      ? timestamp(new Date(value)).replace(MIDNIGHT, '')
      : value,
  )

/** By path: leaves out of a reply what only the embedded service adds, and has the rest at another place. */
const DIFFERENCES: [RegExp, (reply: Json) => void][] = [
  [
    /\/purchaseorder\/\d+$/,
    ({ data: order }) => {
      if (!order.source) order.receiveCompany = order.sysTenantBank = undefined
      for (const line of order.itemList) delete line.projectName
    },
  ],
  [
    /\/waybillaccept\/\d+$/,
    ({ data }) => {
      data.model.itemList = data.itemList
      data.itemList = null
    },
  ],
  [
    /\/warehouseorder\/\d+$/i,
    ({ data: order }) => {
      order.areaInfo ??= [order.receiveProvince, order.receiveCity, order.receiveDistrict]
      order.receiveProvince = order.receiveCity = order.receiveDistrict = undefined
    },
  ],
  [
    /\/dict\/data\/type\//,
    ({ data: entries }) => entries.forEach((entry: Json, at: number) => (entry.dictSort = at)),
  ],
  [
    /\/oa\/invoice\/listUserId/,
    ({ rows }) => {
      for (const row of rows) {
        row.oaApproveRise = [pick(row, INVOICE_REQUEST.facts)]
        for (const fact of INVOICE_REQUEST.facts) delete row[fact]
      }
    },
  ],
]

function differently(url: string, reply: Json) {
  // Neither does a real service know which saves a page has seen, nor need it say that all went well.
  delete reply.saves
  delete reply.isSave
  if (reply.code === 200) delete reply.msg
  if (reply.code === 500) reply.code = 409
  if (reply.data || reply.rows) DIFFERENCES.find(([path]) => path.test(url))?.[1](reply)
  return reply
}

interface Habit {
  path: RegExp
  /** `carryOut` has the embedded service do it. */
  answer(carryOut: () => Promise<Json>): Json
}

/**
 * Stands in for a firm's real service at `SERVICE_URL`. It passes everything on to an embedded
 * service, and answers loosely: numbers, flags and sums as text ("￥1,200.00元"), figures with the
 * traces of binary fractions, times of the world, null for empty texts, no empty lists and no
 * `total`, and more on a record than anybody asked for. It refuses with 409.
 */
export class LooseService {
  url = ''
  /** Every call so far, to look at what the app has sent. */
  readonly calls: { method: string; url: string; body: Json }[] = []
  refusesLinks = false
  private readonly habits: Habit[] = []

  private readonly http = createServer(async (request, response) => {
    const { method = 'get', url = '', headers } = request
    const body = await json(request).catch(() => undefined)
    // The road has ended, and its server was stopped in the middle of a call.
    if (!request.complete) return response.destroy()
    if (!body) return this.host(method, url, response)
    this.calls.push({ method, url, body })
    const data = ownSpelling(body)
    const token = tokenIn(headers.authorization)
    const carryOut = () => this.behind.call(method, url, data, token).catch(() => ({ code: 502 }))
    const habit = this.habits.find(({ path }) => path.test(url))
    const reply = await (habit ? habit.answer(carryOut) : carryOut())
    if (!reply) return response.destroy()
    const answer = loosely(differently(url, reply))
    response.end(answer.replaceAll(`"${HOSTED}/`, `"${this.url}${HOSTED}/`))
  })

  /** Its web pages and papers, which it lets the app read. */
  private async host(method: string, url: string, response: ServerResponse) {
    const page = await fetch(this.behind.url + url, { method })
    const type = page.headers.get('content-type') ?? ''
    response.writeHead(page.status, { 'content-type': type, 'access-control-allow-origin': '*' })
    response.end(Buffer.from(await page.arrayBuffer()))
  }

  constructor(readonly behind: TestServer) {
    const links = new WebSocketServer({ server: this.http, verifyClient: () => !this.refusesLinks })
    links.on('connection', (front, { url, headers }) => {
      const back = new WebSocket(behind.url + url, tokenIn(headers.authorization))
      const opened = new Promise((resolve) => back.on('open', resolve))
      front.on('message', (frame) => opened.then(() => back.send(String(frame))))
      back.on('message', (frame) => front.send(loosely(JSON.parse(String(frame)))))
      front.on('error', () => {}).on('close', () => back.terminate())
      back.on('error', () => {}).on('close', () => front.terminate())
    })
  }

  async start() {
    await once(this.http.listen(0, '127.0.0.1'), 'listening')
    this.url = `http://127.0.0.1:${(this.http.address() as AddressInfo).port}`
    return this
  }

  /** Has it answer some calls in a way of its own. Without an answer it cuts the line. */
  answers(path: RegExp, answer: Habit['answer']) {
    this.habits.push({ path, answer })
  }

  /** The body of the latest call whose path ends so. */
  sent(pathEnd: string): Json {
    return this.calls.filter(({ url }) => url.split('?')[0].endsWith(pathEnd)).at(-1)?.body
  }

  async dispose() {
    this.http.close()
    await this.behind.dispose()
  }
}

const tokenIn = (authorization = '') => ownToken(authorization.replace('Bearer ', ''))
