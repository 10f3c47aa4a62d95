import { once } from 'node:events'
import https from 'node:https'
import { text } from 'node:stream/consumers'
import { WebSocket } from 'ws'
import type { CallRecord } from '@common/protocol'
import type { Settings } from '../settings'
import type { Backend, Listener } from './backend'
import { SOCKET_PATH } from './socket'
import http, { type IncomingMessage } from 'node:http'

const USUAL_TIMEOUT = 10_000
const LONGEST_TIMEOUT = 60_000

/** The app's own headers. Any other, such as Host, could steer the call elsewhere. */
const isPassedOn = ([name]: [string, string]) => /^(authorization|basesource)$/i.test(name)

/** Node's own client, because `fetch` refuses a GET with a body. It follows no redirect. */
async function exchange(base: string, record: CallRecord, signal: AbortSignal) {
  const { method = 'get', url, data, header = {} } = record
  const body = JSON.stringify(data ?? {})
  const headers = {
    ...Object.fromEntries(Object.entries(header).filter(isPassedOn)),
    'content-type': 'application/json',
    'content-length': Buffer.byteLength(body),
  }
  const client = base.startsWith('https:') ? https : http
  const response = await new Promise<IncomingMessage>((resolve, reject) =>
    client
      .request(base + url, { method, headers, signal }, resolve)
      .on('error', reject)
      .end(body),
  )
  return text(response)
}

async function forwardCall(base: string, record: CallRecord) {
  const timeout = Math.min(record.timeout ?? USUAL_TIMEOUT, LONGEST_TIMEOUT)
  const signal = AbortSignal.timeout(Math.ceil(timeout))
  try {
    // Some calls answer a bare list, and so null where it is empty.
    const reply = JSON.parse(await exchange(base, record, signal)) ?? []
    // The cloud space reads `code` too, for uploads and the one-tap login.
    if (/^\d+$/.test(reply.code)) reply.code = Number(reply.code)
    if (typeof reply === 'object') return reply
  } catch (error) {
    if (signal.aborted) return { code: 504, msg: '业务服务响应超时，请稍后重试' }
    if (!(error instanceof SyntaxError)) return { code: 502, msg: '无法连接业务服务，请稍后重试' }
  }
  return { code: 502, msg: '业务服务的应答无法识别' }
}

function forwardLink(address: string, { token, deliver, hangUp }: Listener) {
  const socket = new WebSocket(address, {
    headers: { Authorization: `Bearer ${token}` },
    handshakeTimeout: USUAL_TIMEOUT,
  })
  const opened = once(socket, 'open').catch(hangUp)
  socket.on('message', (frame) => deliver(String(frame)))
  socket.on('error', hangUp).on('close', hangUp)
  return {
    send: (frame: string) => void opened.then(() => socket.send(frame)),
    close: () => socket.terminate(),
  }
}

/** A firm's real service at `serviceUrl`. */
export function forwardedBackend({ serviceUrl, appCode }: Settings): Backend {
  const base = new URL(serviceUrl).href.replace(/\/$/, '')
  const socketBase = `${base.replace('http', 'ws')}${SOCKET_PATH}/${appCode}`
  return {
    dispatch: (record) => forwardCall(base, record),
    link: (listener) => forwardLink(`${socketBase}/${listener.userId}`, listener),
    describe: async () => `The business service is the one at ${new URL(base).origin}.`,
    close() {},
  }
}
