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

/** A record's own id stays a number and references to it become text, so that the two never `===`. */
const isReference = (name: string) => /Id$/.test(name) && name !== 'userId'

const AS_TEXT = [
  ...['code', 'source', 'showType', 'showStyle', 'dictSort'],
  ...['current', 'evaluate', 'gray', 'removed', 'warehouse'],
  ...['isAuth', 'isOffer', 'isSettleIn', 'isSign', 'isUpdate'],
  ...['actualWeight', 'actualTotalPrice'],
]

function loosen(name: string, value: unknown) {
  if (value === '' || (Array.isArray(value) && !value.length)) return null
  if (name === 'access_token') return value + TOKEN_END
  return typeof value === 'number' && (AS_TEXT.includes(name) || isReference(name))
    ? String(value)
    : value
}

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
 * service, and answers loosely: ids, flags, `code` and some types and figures as text, and null
 * for empty lists and texts.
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
    const data = JSON.parse(ownToken(JSON.stringify(body)))
    const token = tokenIn(headers.authorization)
    const reply = await this.behind.call(method, url, data, token).catch(() => ({ code: 502 }))
    // No real service knows which saves a page has seen.
    delete reply.saves
    if (reply.data) OMISSIONS.find(([path]) => path.test(url))?.[1](reply.data)
    response.end(JSON.stringify(reply, loosen))
  })

  constructor(readonly behind: TestServer) {
    const links = new WebSocketServer({ server: this.http, verifyClient: () => !this.refusesLinks })
    links.on('connection', (front, { url, headers }) => {
      const back = new WebSocket(behind.url + url, tokenIn(headers.authorization))
      const opened = new Promise((resolve) => back.on('open', resolve))
      front.on('message', (frame) => opened.then(() => back.send(String(frame))))
      back.on('message', (frame) => front.send(JSON.stringify(JSON.parse(String(frame)), loosen)))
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
