import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { WebSocket, WebSocketServer } from 'ws'
import type { TestServer } from './server'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- replies and bodies of every call
type Json = any

/** Real tokens hold such characters. */
const TOKEN_END = '/+=='
const ownToken = (text: string) => text.replaceAll(TOKEN_END, '')
/** A body as the embedded service takes it. */
const ownSpelling = (body: unknown) =>
  JSON.parse(ownToken(JSON.stringify(body)).replaceAll(`${MIDNIGHT}"`, '"'))

/** A record's own id stays a number and references to it become text, so that the two never `===`. */
const isReference = (name: string) => /Id$/.test(name) && name !== 'userId'

const AS_TEXT = [
  ...['code', 'source', 'type', 'msgType', 'showType', 'showStyle', 'dictSort'],
  ...['current', 'evaluate', 'gray', 'removed', 'warehouse'],
  ...['isAuth', 'isOffer', 'isSettleIn', 'isSign', 'isUpdate'],
  ...['allMode', 'agreeMode', 'rejectMode'],
]

const isFigure = (name: string) =>
  /(price|money|weight|amount|freight|charges|cost|interest|profit|proportion)$/i.test(name)

const DAY = /^\d{4}-\d\d-\d\d$/
const TIME = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/
const MIDNIGHT = ' 00:00:00'
/** In hours; no machine that runs the tests is likely to have this one. */
const ZONE = 5

/** "2024-01-31 08:05:00" on this machine's clock as ISO text of another zone. */
function asWorldTime(text: string) {
  const there = new Date(text).getTime() + ZONE * 3_600_000
  return new Date(there).toISOString().replace('Z', `+0${ZONE}:00`)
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
  if (DAY.test(text)) return text + MIDNIGHT
  return TIME.test(text) ? asWorldTime(text) : text || null
}

function loosen(name: string, value: unknown) {
  // Which save was the latest on a record only the embedded service tells.
  if (name === 'saves') return undefined
  if (Array.isArray(value)) return loosenList(name, value)
  if (typeof value === 'string') return loosenText(name, value)
  if (typeof value === 'boolean' && AS_TEXT.includes(name)) return String(Number(value))
  if (typeof value !== 'number') return value
  if (name === 'total') return undefined
  if (isFigure(name)) return value.toLocaleString('en', FIGURE_FORMAT)
  return AS_TEXT.includes(name) || isReference(name) ? String(value) : value
}

const FIGURE_FORMAT = { minimumFractionDigits: 2, maximumFractionDigits: 10 }

/** Every record holds an object that no page knows of. */
const withExtra = (value: Json) => (value?.id ? { ...value, params: {} } : value)

const loosely = (reply: unknown) =>
  JSON.stringify(reply, (name, value) => withExtra(loosen(name, value)))

/** By path: takes out of a reply's `data` what only the embedded service adds. */
const OMISSIONS: [RegExp, (data: Json) => void][] = [
  [
    /\/purchaseorder\/\d+$/,
    (order) => {
      if (!order.source) order.receiveCompany = order.sysTenantBank = undefined
      for (const line of order.itemList) delete line.projectName
    },
  ],
]

/**
 * Stands in for a firm's real service at `SERVICE_URL`. It passes everything on to an embedded
 * service, and answers loosely: ids, flags, types and figures as text, times of the world, null
 * for empty texts, no empty lists and no `total`, and more on a record than anybody asked for.
 */
export class LooseService {
  url = ''
  /** Every call so far, to look at what the app has sent. */
  readonly calls: { method: string; url: string; body: Json }[] = []
  refusesLinks = false

  private readonly http = createServer(async (request, response) => {
    const { method = 'get', url = '', headers } = request
    const body = await json(request).catch(() => undefined)
    // The road has ended, and its server was stopped in the middle of a call.
    if (!request.complete) return response.destroy()
    this.calls.push({ method, url, body })
    const data = ownSpelling(body)
    const token = tokenIn(headers.authorization)
    const reply = await this.behind.call(method, url, data, token).catch(() => ({ code: 502 }))
    // No real service knows which saves a page has seen.
    delete reply.saves
    if (reply.data) OMISSIONS.find(([path]) => path.test(url))?.[1](reply.data)
    response.end(loosely(reply))
  })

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
