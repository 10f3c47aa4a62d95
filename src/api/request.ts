import {
  UNANSWERED,
  type ApiResult,
  type Id,
  type ListQuery,
  type ListReply,
  type Rows,
} from '@common/protocol'
import { getToken, removeToken } from '@/kit/auth'
import { callCloudOnce, sendForm, SERVICE_AWAY, triesOfCaller } from '@/kit/cloud'
import { deployment } from '@/kit/deployment'
import { appEvents } from '@/kit/events'
import { toastUnlessSaid } from '@/kit/feedback'
import { waitedSince } from '@/kit/foreground'
import { holderIsUnsure, insistOnHolder, pageHolder, readHolder, type UserInfo } from './holder'
import { callsWithoutReply, noteSaves, savesFor, startCall, type SavesReply } from './saves'
import { tidyReply, withTimesAsTheyCame } from './tidy-reply'

export interface RequestOptions {
  url: string
  method?: string
  data?: object
  /** Fields of the query string. */
  params?: object
  /** `isToken` false: the stored token is not sent. */
  headers?: { isToken?: boolean }
  header?: Record<string, string>
  timeout?: number
  /** A posted call that only reads, as each GET does: it may go out twice. */
  isReading?: boolean
  /** Sent whoever holds the stored login now, even if the open pages are another's. */
  anyHolder?: boolean
  /** The figures with which the form began, and which the user has left as they were. */
  shown?: Record<string, number>
}

const USUAL_TIMEOUT = 30_000

/** Of that time. The server ends a call that takes too long, and what it says of it must arrive. */
const PATIENCE = 7 / 6

const GATEWAY_FAILURES = [502, 503, UNANSWERED]

const SECOND_TRY_MS = 1_000

export const SESSION_EXPIRED = '无效的会话，或者会话已过期，请重新登录。'

let outOfReach = false
/** Whether the last call was not answered. */
export const isOutOfReach = () => outOfReach

/** Hears of each call whether the service, or a gateway before it, was there to answer. */
function noteReach(answered: boolean) {
  if (answered && outOfReach) appEvents.emit('answeredAgain')
  outOfReach = !answered
}

/** `turnedAway`: a save was refused with 403, and has the code 500 so that the reason is told. */
type Answer = ApiResult & SavesReply & { turnedAway?: boolean }
const isOfGateway = ({ code }: Answer) => GATEWAY_FAILURES.includes(code)

async function noteAnswer(answer: Promise<Answer>) {
  const reply = await answer.catch((reason) => {
    noteReach(false)
    throw reason
  })
  noteReach(!isOfGateway(reply))
  return reply
}

/**
 * Phones cut calls off all the time, and what a page lacks then may be stored as "there is none". So what
 * only reads goes out once more by itself. `checkHolder` runs before: another window may have switched the
 * company meanwhile.
 */
async function read(
  send: () => Promise<Answer>,
  timeout: number,
  checkHolder?: () => Promise<unknown>,
) {
  const begun = Date.now()
  let answer = send()
  const isCutOff = await answer.then(isOfGateway, () => true)
  // Without a network, each tap would wait in vain. And after a time-out, nobody waits for as long again,
  // unless the app was in the background: phones cut off what is on its way then.
  if (isCutOff && !outOfReach && waitedSince(begun) < timeout) {
    await new Promise((goOn) => setTimeout(goOn, SECOND_TRY_MS))
    await checkHolder?.()
    answer = send()
  }
  const reply = await noteAnswer(answer)
  if (isOfGateway(reply)) throw reply.msg || SERVICE_AWAY
  return reply
}

/** What follows a 401: the app forgets the login that the call was sent with, and the call fails. */
export function expireSession(token: string): never {
  if (token && token === getToken()) {
    removeToken()
    appEvents.emit('sessionExpired')
  }
  throw SESSION_EXPIRED
}

/** Query text without the empty fields; a nested record becomes `params[beginTime]=…`. */
export function tansParams(params: object, parent = ''): string {
  const pairs = Object.entries(params).map(([field, value]) => {
    const name = parent ? `${parent}[${field}]` : field
    if (value == null || value === '') return ''
    if (typeof value === 'object' && !Array.isArray(value)) return tansParams(value, name)
    return `${encodeURIComponent(name)}=${encodeURIComponent(value)}`
  })
  return pairs.filter(Boolean).join('&')
}

/** The token of a call that goes out without the stored login. */
function ownToken({ url, data, headers }: RequestOptions) {
  // Entering a company completes a login whose token is not stored yet.
  if (url.includes('/loginToCompany')) return (data as { token?: string })?.token ?? ''
  if (headers?.isToken === false) return ''
}

/** Who is logged in, and for which company. */
export const readUser = () =>
  readHolder(() => request<UserInfo>({ url: '/system/user/getUserInfo', anyHolder: true }))

let reading: Promise<UserInfo> | undefined

/** Waits until the stored login is sure to be the open pages' own. Fails where it is another's. */
export async function ensureHolder() {
  while (holderIsUnsure()) {
    reading ??= readUser().finally(() => (reading = undefined))
    const { user, msg } = await reading
    if (!user) throw msg
  }
}

/**
 * The one way to the business service. Resolves with its reply, whatever the `code`; fails with
 * a text for the user when no reply came or the login has expired.
 */
export async function request<Reply = ApiResult>(options: RequestOptions): Promise<Reply> {
  const { url, method = 'get', data, params = {}, shown, timeout = USUAL_TIMEOUT } = options
  const call = startCall()
  const tries = triesOfCaller()
  const own = ownToken(options)
  const isForHolder = own === undefined && !options.anyHolder
  if (isForHolder && holderIsUnsure()) await ensureHolder()
  const token = own ?? getToken()
  const holder = pageHolder()
  const query = tansParams(params)
  const isReading = method === 'get' || options.isReading
  const record = {
    method,
    timeout,
    url: query ? `${url}?${query}` : url,
    data: withTimesAsTheyCame(
      Array.isArray(data) ? data : { ...data, ksnAppCode: deployment.appCode },
    ),
    header: {
      ...options.header,
      ...(token && { Authorization: `Bearer ${token}` }),
      BaseSource: '3',
    },
    dataType: 'json',
  }
  // Without a login, nobody's save can be undone.
  const besides =
    isReading || !token
      ? undefined
      : { seen: savesFor(url, data, call.seen), ...callsWithoutReply(), shown }

  const send = () =>
    callCloudOnce<Answer>('ksn-request', record, timeout * PATIENCE, besides, tries)
  async function checkHolder() {
    await ensureHolder()
    insistOnHolder(holder)
  }
  const reply = await (isReading
    ? read(send, timeout, isForHolder ? checkHolder : undefined)
    : noteAnswer(send()))
  noteSaves(call, reply)
  tidyReply(reply)
  // Without a login, none has ended: a service may refuse a wrong password so.
  const isVisitors = own === '' && !record.header.Authorization
  if (reply.code === 401 && !isVisitors) {
    const isReplaced = own === undefined && getToken() && getToken() !== token
    if (!isReplaced) expireSession(token)
    // The service has done nothing yet, but somebody else may have logged in since. Only the call that
    // asks who that is goes out again for anybody.
    if (!isReading || !options.anyHolder) await checkHolder()
    return sendForm(tries, () => request<Reply>(options))
  }
  if (reply.code === 403 || reply.turnedAway) appEvents.emit('turnedAway')
  if (reply.code === 500 && reply.msg) toastUnlessSaid(reply.msg)
  return reply as Reply
}

/** The data of a good reply; fails with the text of any other. */
export function dataOf<Data>({ code, msg, data }: ApiResult<Data>): Data {
  if (code !== 200 || !data) throw (code !== 200 && msg) || '暂无数据'
  return data
}

/** The rows of a list reply, where null is none; fails with the text of a refusal. */
export function rowsOf<Row>(reply: ListReply<Row>): Row[] {
  if (Array.isArray(reply)) return reply
  const rows = reply.rows ?? reply.data
  // Some lists answer with another `code` than 200, or with none: rows that came are good.
  const good = reply.code === 200 || rows?.length || (rows && !reply.code)
  if (!good) throw reply.msg || '加载失败'
  return rows ?? []
}

/** The reply to a call that answers one number, which a service may send as text. */
export async function numberOf(call: Promise<ApiResult<number | null>>) {
  const reply = await call
  return { ...reply, data: Number(reply.data) }
}

/** The query for a list's first page, with the newest rows on top. */
export const newestFirst = (pageSize: number) =>
  ({ pageNum: 1, pageSize, orderByColumn: 'createTime', isAsc: 'desc' }) as const

/** A service path whose values are encoded; the "," of joined ids stays. */
export const path = (texts: TemplateStringsArray, ...values: (Id | Id[])[]) =>
  String.raw(
    texts,
    ...values.map((value) => encodeURIComponent(String(value)).replaceAll('%2C', ',')),
  )

const withBody =
  (method: string) =>
  <Data = unknown>(url: string, data?: object) =>
    request<ApiResult<Data>>({ url, method, data })

export const get = <Data = unknown>(url: string, params?: object) =>
  request<ApiResult<Data>>({ url, params })
export const list = <Row>(url: string, params?: ListQuery) => request<Rows<Row>>({ url, params })
export const post = withBody('post')
/** For a call that is posted, but only reads: it may go out twice. */
export const readByPost = <Data = unknown>(url: string, data?: object) =>
  request<ApiResult<Data>>({ url, method: 'post', data, isReading: true })
export const put = withBody('put')
export const del = withBody('delete')
