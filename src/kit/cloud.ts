import { UNANSWERED } from '@common/protocol'
import { stack } from './stack'

export const NETWORK_TIMEOUT = 60_000
export const NETWORK_FAILURE = '网络连接失败，请检查网络后重试'
export const SERVICE_AWAY = '服务暂时不可用，请稍后重试'

/** Calls an object or function of the cloud space. Fails with a text that can be shown. */
export async function callCloud<Result>(name: string, body: object, timeout = NETWORK_TIMEOUT) {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), timeout)
  let response: Response | undefined
  try {
    response = await fetch(`/cloud/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      signal: patience.signal,
    })
    const reply = await response.json()
    // This is the gateway's own reply: nobody knows whether the call was carried out.
    if (response.status >= 500 && typeof reply?.code !== 'number') throw response
    return reply as Result
  } catch {
    if (patience.signal.aborted) throw '请求超时，请稍后重试'
    // A proxy before our server answers with a page while that is away.
    throw response ? SERVICE_AWAY : NETWORK_FAILURE
  } finally {
    clearTimeout(timer)
  }
}

interface SentCall {
  id: string
  /** The keys of the pages that were open when it left, the one on top as the last. */
  openThen: (number | undefined)[]
}

/** The calls that got no reply, by what they sent. */
const unanswered = new Map<string, SentCall>()

/** Those that are still on their way. */
const underWay = new Set<SentCall>()

/** The latest calls without a reply. Each may have saved what the page has not heard of yet. */
export const unansweredCalls = () => [...unanswered.values(), ...underWay].slice(-50)

/** The ids of those calls without a reply that one form has sent since its last success. */
export type Tries = Set<string>

let triesNow: Tries | undefined

/**
 * Runs the `send` of a form. What it calls at once names its earlier `tries`, which it replaces on the
 * other side, and is one more of them.
 */
export function sendForm<Reply>(tries: Tries | undefined, send: () => Reply) {
  triesNow = tries
  try {
    return send()
  } finally {
    triesNow = undefined
  }
}

/** Those of the form that is calling; for a call that waits before it leaves. */
export const triesOfCaller = () => triesNow

/** From now on, what these have sent is no repeat of them any more. */
export function endTries(tries: Tries) {
  for (const [content, { id }] of unanswered) if (tries.has(id)) unanswered.delete(content)
}

// `randomUUID` is missing where the app is not served over HTTPS.
const newCallId = () => crypto.getRandomValues(new Uint32Array(4)).join('-')

/**
 * Like `callCloud`, with a `callId`. A call that got no reply, or one that says so of the service
 * behind, may have been carried out all the same; sent again, it has the same id, by which the other
 * side knows it for a repeat. What goes out `besides` the body makes no difference to that.
 */
export async function callCloudOnce<Result extends { code?: unknown }>(
  name: string,
  body: object,
  timeout?: number,
  besides?: object,
  tries = triesOfCaller(),
) {
  const content = name + JSON.stringify(body)
  const callId = unanswered.get(content)?.id ?? newCallId()
  const earlier = new Set(tries)
  // Another form that has sent the same was left with its reply lost, and this one may mean a second
  // record. So it names that call too, and hears whether it was carried out.
  const isOfLeftForm = tries && unanswered.has(content) && !tries.has(callId)
  if (isOfLeftForm) earlier.add(callId)
  else earlier.delete(callId)
  const replaces = [...earlier].slice(-50)
  const record = { ...body, ...besides, ...(replaces.length && { replaces }), callId }

  const call = { id: callId, openThen: stack.value.map((page) => page?.key) }
  function keep() {
    unanswered.set(content, call)
    tries?.add(callId)
  }

  unanswered.delete(content)
  underWay.add(call)
  try {
    const reply = await callCloud<Result>(name, record, timeout)
    if (reply?.code === UNANSWERED) keep()
    return reply
  } catch (failure) {
    keep()
    throw failure
  } finally {
    underWay.delete(call)
  }
}
