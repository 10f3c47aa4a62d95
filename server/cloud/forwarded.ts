import { once } from 'node:events'
import http, { type IncomingMessage } from 'node:http'
import https from 'node:https'
import { setTimeout } from 'node:timers/promises'
import { WebSocket } from 'ws'
import { ALREADY_DONE, OUTDATED, UNANSWERED, UNREADABLE, type CallRecord } from '@common/protocol'
import { bearerOf } from '../service/core/dispatch'
import { alreadyDone } from '../service/core/reply'
import type { Settings } from '../settings'
import type { Backend, Listener } from './backend'
import { createJournal, type Journal } from './journal'
import { createSentSaves, isSave } from './sent-saves'
import { isAppCall } from './service-paths'
import { SOCKET_PATH } from './socket'

const USUAL_TIMEOUT = 10_000
const LONGEST_TIMEOUT = 60_000
/** Reading a longer reply would hold everybody up. */
const MOST_BYTES = 10 * 1024 * 1024
const SILENT = 'it does not answer in time'
const LOGIN_CHECK_MS = 10_000

const OUT_OF_REACH = { code: 502, msg: '无法连接服务，请稍后重试' }
const TOO_LATE = { code: UNANSWERED, msg: '服务响应超时，请稍后重试' }
const CUT_OFF = { ...OUT_OF_REACH, code: UNANSWERED }
const MAYBE_DONE = { code: UNANSWERED, msg: '服务没有应答，操作可能已经完成，请先查看' }

/** What the app tells apart by the code. Signing answers 0 for a success. */
const KNOWN_CODES = [0, 200, 401, 403, 404, OUTDATED, 502, 503, UNANSWERED, UNREADABLE]

/** Frameworks say so of a call that isn't there, where another one has its address. */
const METHOD_NOT_ALLOWED = 405

/** Calls that have a paper read. Where that is forbidden, the user types it in. */
const READS_PAPER = /Ocr$/

/** After these errors, the call may have arrived all the same. */
const LATE_ERRORS = ['ABORT_ERR', 'ECONNRESET', 'EPIPE']

/** The app's own headers. Any other, such as Host, could steer the call elsewhere. */
const isPassedOn = ([name]: [string, string]) => /^(authorization|basesource)$/i.test(name)

interface Answer {
  status: number
  text: string
}

/** Node's own client, because `fetch` refuses a GET with a body. It follows no redirect. */
async function exchange(base: string, record: CallRecord): Promise<Answer> {
  const { method = 'get', url, data, header = {} } = record
  const body = JSON.stringify(data ?? {})
  const headers = {
    ...Object.fromEntries(Object.entries(header).filter(isPassedOn)),
    'content-type': 'application/json',
    'content-length': Buffer.byteLength(body),
  }
  const client = base.startsWith('https:') ? https : http
  const signal = AbortSignal.timeout(LONGEST_TIMEOUT)
  const response = await new Promise<IncomingMessage>((resolve, reject) =>
    client
      .request(base + url, { method, headers, signal }, resolve)
      .on('error', reject)
      .end(body),
  )
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of response) {
    if ((size += chunk.length) > MOST_BYTES) throw new Error('it answers with more than 10 MB')
    chunks.push(chunk)
  }
  return { status: response.statusCode!, text: Buffer.concat(chunks).toString() }
}

/** The record or list that a reply holds, if any. */
function contentOf(text: string) {
  try {
    // Some calls answer a bare list, and so null where it is empty.
    const content = JSON.parse(text) ?? []
    return typeof content === 'object' ? content : undefined
  } catch {
    return undefined
  }
}

/** The reply as the app knows it. A gateway may tell of a failure by the status alone. */
function replyOf({ status, text }: Answer, { complain, allIsWell }: Journal) {
  const content = contentOf(text)
  // The cloud space reads `code` too, for uploads and the one-tap login.
  if (/^\d+$/.test(content?.code)) content.code = Number(content.code)
  const isFailure = status >= 400 && (content?.code ?? 200) === 200
  if (!content) complain(`it answers ${status} with something other than JSON`)
  else if (isFailure && status >= 500) complain(`it answers ${status}`)
  else allIsWell()
  if (content && !isFailure) return content
  if (!isFailure) return { code: UNREADABLE, msg: '服务的应答无法识别' }
  // A gateway says 502 also where the service has died over the call.
  const code = status === 502 ? UNANSWERED : status
  // A service need not have every call, so the user is not told of a missing one.
  const isMissing = [404, METHOD_NOT_ALLOWED].includes(status)
  return { code, msg: content?.msg ?? (isMissing ? '' : '服务暂时不可用，请稍后重试') }
}

/**
 * The reply with the code 500 in place of one that the app doesn't know, or takes for a word of this server:
 * the user is sure to be told the reason of such a refusal. What only reads keeps its code, or each page would
 * tell of all that was refused beside its record.
 */
function withKnownCode<Reply extends { code?: unknown }>(record: CallRecord, reply: Reply) {
  const code = reply.code as number | null | undefined
  if (code === METHOD_NOT_ALLOWED) return { ...reply, code: 404 }
  // The reason of a forbidden save is told, too. `turnedAway`: the user may do less than the app thinks.
  if (code === 403 && isSave(record) && !READS_PAPER.test(record.url))
    return { ...reply, code: 500, turnedAway: true }
  const isUnknown = code != null && !KNOWN_CODES.includes(code) && isSave(record)
  return isUnknown || code === ALREADY_DONE ? { ...reply, code: 500 } : reply
}

function forwardLink(
  address: string,
  { token, deliver, hangUp }: Listener,
  { complain, allIsWell }: Journal,
) {
  const socket = new WebSocket(address, {
    headers: { Authorization: `Bearer ${token}` },
    handshakeTimeout: USUAL_TIMEOUT,
  })
  let isLeft = false
  const opened = once(socket, 'open').then(allIsWell, ({ message }: Error) => {
    if (!isLeft) complain(`it takes no message link (${message})`)
    hangUp()
  })
  socket.on('message', (frame) => deliver(String(frame)))
  socket.on('error', hangUp).on('close', hangUp)
  return {
    send: (frame: string) => void opened.then(() => socket.send(frame)),
    close() {
      isLeft = true
      socket.terminate()
    },
  }
}

/** A firm's real service at `serviceUrl`. */
export function forwardedBackend({ serviceUrl, appCode }: Settings): Backend {
  const base = new URL(serviceUrl).href.replace(/\/$/, '')
  const { origin } = new URL(base)
  const socketBase = `${base.replace('http', 'ws')}${SOCKET_PATH}/${appCode}`
  const subject = `The business service at ${origin}`
  const calls = createJournal(subject, 'it answers again')
  const links = createJournal(subject, 'it takes message links again')

  /** Answers undefined where nobody knows whether the call has arrived. */
  const ask = (record: CallRecord) =>
    exchange(base, record).then(
      (answer) => withKnownCode(record, replyOf(answer, calls)),
      (error: NodeJS.ErrnoException) => {
        const { code, message } = error
        if (code === 'ABORT_ERR') calls.complain(SILENT)
        else calls.complain(code ? `it cannot be reached (${code})` : message)
        if (code && !LATE_ERRORS.includes(code)) throw error
      },
    )
  const askOnce = createSentSaves({
    send: ask,
    refuse(earlier) {
      if (earlier?.code === ALREADY_DONE) return earlier
      return earlier?.code === 200 ? alreadyDone(earlier) : undefined
    },
  })

  async function dispatch(record: CallRecord) {
    if (!isAppCall(record.url)) return { code: 404, msg: '接口不存在' }
    const late = new AbortController()
    const limit = Math.ceil(Math.min(record.timeout ?? USUAL_TIMEOUT, LONGEST_TIMEOUT))
    const login = bearerOf(record.header)
    const answer = askOnce(record, login).then(
      (reply) => reply ?? CUT_OFF,
      () => OUT_OF_REACH,
    )
    const giveUp = setTimeout(limit, TOO_LATE, { signal: late.signal }).catch(() => TOO_LATE)
    const reply = await Promise.race([answer, giveUp]).finally(() => late.abort())
    if (reply === TOO_LATE) calls.complain(SILENT)
    if (reply.code !== UNANSWERED) return reply
    // What only reads, or logs in, may be sent again without a thought.
    return login && isSave(record) ? MAYBE_DONE : { ...reply, code: 503 }
  }

  async function describe() {
    const opening = `The business service is the one at ${origin}`
    const { code } = await dispatch({
      url: '/system/user/getUserInfo',
      data: { ksnAppCode: appCode },
    })
    // Without a login it refuses, which shows that it understands.
    return code < 500 ? `${opening}.` : `${opening}, which gives no usable answer yet.`
  }

  return {
    dispatch,
    // Each answer may have 10 MB.
    atOnce: 10,
    // Only a call could tell whose login it is.
    personOf: (token) => token,
    link: (listener) => forwardLink(`${socketBase}/${listener.userId}`, listener, links),
    loginCheckMs: LOGIN_CHECK_MS,
    describe,
    close() {},
  }
}
