import { effectScope, shallowReactive, shallowRef, watch, watchEffect } from 'vue'
import { findById } from '@common/loose'
import type { Msg } from '@common/conversation'
import type { Id } from '@common/protocol'
import { addMsg } from '@/api/msg'
import { isLoggedIn } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { useUserStore } from '@/store/modules/user'
import { wait } from '@/utils/async'
import { connectSocketInit, socketSend, socketTakes, wakeSocketToSend } from '@/utils/socket'
import { openKeptMessages } from './kept-messages'
import { useHistory, type History } from './useHistory'

// How a message travels. The outbox belongs to the app and not to a page, so it goes on when the chat is
// closed.
//
// 1. An open link takes the message as a frame. Nobody acknowledges that, so the outbox looks for the
//    message in the history.
// 2. Where no link opens in time, or an open one has lost the message, it goes as a call. So does the
//    first one that two links have lost: some services take no links, or end each at once.
// 3. When its link is gone, or its call got no answer, the message is in doubt: nobody knows whether it has
//    arrived. The outbox reads the history before anything leaves again.
// 4. What has not arrived after a minute is marked, and leaves again only when the user says so.
//
// Messages arrive in the order in which they were written: those behind one in doubt wait for it.

const PATIENCE_MS = 60_000
/** The time that a link has to open, and an open one to bring a message into the history. */
const LINK_MS = 5_000
/** The pauses before a message is looked for in the history, once it has left. */
const LOOK_AFTER_MS = [400, 1600, 3500]
/** The pause after a look that told nothing. */
const RETRY_MS = 3000

/** An own message is on its way, or was given up. */
export type Delivery = 'sending' | 'unsent'

export interface Line {
  message: Msg
  /** Absent once the service is known to have the message. */
  delivery?: Delivery
}

/** The times are those of `performance.now()`, since a phone's clock may jump. */
interface Journey extends Line {
  /** Until then, the message leaves by itself. */
  until?: number
  /**
   * When it has left, on which link (a call has none), and when the history was first read without it.
   * Absent while the service is known to lack it.
   */
  left?: { at: number; link?: number; missedAt?: number }
  /** How many links in a row have lost it. */
  losses?: number
  /** No link is sure to bring it. */
  needsCall?: boolean
}

/** Counts the links that have opened, so that each has a number. */
let latestLink = 0

function createOutbox(writer: Id | null, conversationId: Id) {
  const kept = openKeptMessages(writer, conversationId)
  /** What the history does not show yet: own messages, and others' that came live. */
  const recent = shallowReactive(new Map<string, Journey>())
  const put = (line: Journey) => recent.set(String(line.message.id), shallowReactive(line))
  const discard = ({ id }: Msg) => recent.delete(String(id))
  const sending = () => [...recent.values()].filter(({ delivery }) => delivery === 'sending')

  /** That of the page that was opened last, which may be closed by now. */
  const history = shallowRef<History>()
  /** Up to where an earlier one has none of the own messages; see `KeptMessages`. */
  let checkedBefore: Id | null | undefined
  let looks = 0

  /** The service takes a message for that of whoever is logged in, and another window may change that. */
  const isWriterLoggedIn = () => isLoggedIn(writer)

  const isOnOpenLink = ({ left }: Journey) => left?.link === latestLink && socketTakes()

  /** An open link takes what has to leave, in its order. */
  function transmit() {
    if (!isWriterLoggedIn()) return
    for (const line of sending()) {
      // The next one may follow at once, unless this one seems to be lost.
      if (isOnOpenLink(line) && !line.left!.missedAt) continue
      if (line.left || line.needsCall || !socketSend(line.message)) return
      line.left = { at: performance.now(), link: latestLink }
      looks = 0
    }
  }

  /** True also where it has taken the messages, and was gone a moment later. */
  async function linkOpens() {
    wakeSocketToSend()
    const end = performance.now() + LINK_MS
    const hasOpened = () => socketTakes() || sending().some(({ left }) => left)
    do await wait(100)
    while (!hasOpened() && performance.now() < end)
    return hasOpened()
  }

  /** One call after another, up to the first without an answer. */
  async function post() {
    for (let [line] = sending(); line; [line] = sending()) {
      const hasLink = socketTakes() && !line.needsCall
      if (hasLink || line.left || !isWriterLoggedIn()) return
      line.left = { at: performance.now() }
      looks = 0
      const { code } = await addMsg(line.message)
      // This is a gateway's answer, or one that nobody can read.
      if (code > 500) return
      line.left = undefined
      line.delivery = code === 200 ? undefined : 'unsent'
    }
  }

  /** Finds out which of the messages that have left are there. False where the history can't be read. */
  async function look() {
    await wait(LOOK_AFTER_MS[looks++] ?? RETRY_MS)
    const read = history.value!
    const since = performance.now()
    const hasRead = await read.catchUp()
    // Another page has begun to read the history anew, and shows nothing yet.
    if (read !== history.value) return true
    if (!hasRead) return false

    let linkIsDead = false
    for (const line of sending()) {
      const { left } = line
      if (!left || left.at >= since) continue
      left.missedAt ??= performance.now()
      const isOnLink = isOnOpenLink(line)
      // A slow link may still bring it.
      if (isOnLink && since - left.missedAt < LINK_MS) continue
      line.left = undefined
      // On a bad line, calls get lost as well. Then it is the link's turn again.
      line.losses = left.link ? (line.losses ?? 0) + 1 : 0
      // Calls go one by one, and a link may yet take all that wait behind the first one.
      line.needsCall = isOnLink || (line.losses > 1 && line === sending()[0])
      linkIsDead ||= isOnLink
    }
    // It takes messages and loses them.
    if (linkIsDead) connectSocketInit()
    return true
  }

  /** Takes the messages a step further. False where nobody can tell now what has become of them. */
  async function advance() {
    if (!isWriterLoggedIn()) return false
    transmit()
    const lines = sending()
    if (lines.some(({ left }) => left)) return look()
    if (lines[0].needsCall || !(await linkOpens())) {
      await post().catch(() => {})
      history.value!.keepUp()
    }
    return true
  }

  let isDelivering = false
  async function deliver() {
    if (isDelivering) return
    isDelivering = true
    while (sending().length) {
      const canTell = await advance()
      for (const line of sending()) {
        // What has left is marked only once it is known to be missing, or where nobody can tell.
        const isInDoubt = canTell && line.left
        if (performance.now() > line.until! && !isInDoubt) line.delivery = 'unsent'
      }
      if (!canTell) await wait(RETRY_MS)
    }
    isDelivering = false
  }

  /** For a new message, and for one that the user sends again. */
  function send(message: Msg) {
    const left = recent.get(String(message.id))?.left
    discard(message)
    put({ message, delivery: 'sending', until: performance.now() + PATIENCE_MS, left })
    transmit()
    deliver()
    // Where another window has logged somebody else in, this call asks the user about that.
    if (!isWriterLoggedIn()) history.value!.catchUp()
  }

  function receive(message: Msg) {
    if (!findById(history.value!.stored.value, message.id)) put({ message })
  }

  /** Called as a page opens the chat. Answers the history, which the page and the outbox read from then on. */
  function open() {
    const { messages, unsent, checkedUpTo } = kept.readOthers()
    // The history that is read now has what had arrived until then.
    for (const { message, delivery } of recent.values()) if (!delivery) discard(message)
    for (const message of messages) {
      const age = Date.now() - Number(message.createTime)
      const patience = Math.min(Math.max(PATIENCE_MS - age, 0), PATIENCE_MS)
      put({
        message,
        delivery: unsent?.includes(message.id) ? 'unsent' : 'sending',
        until: performance.now() + patience,
        left: { at: performance.now() },
      })
    }
    checkedBefore = checkedUpTo
    history.value = useHistory(conversationId, recent.size ? checkedUpTo : undefined)
    deliver()
    return history.value
  }

  effectScope(true).run(() => {
    watch(
      () => history.value?.stored.value,
      (stored) => recent.size && stored?.forEach(discard),
      { flush: 'sync' },
    )
    watchEffect(() => {
      const own = [...recent.values()].filter(({ delivery }) => delivery)
      const { loaded, stored } = history.value ?? {}
      kept.keep({
        messages: own.map(({ message }) => message),
        unsent: own
          .filter(({ delivery }) => delivery === 'unsent')
          .map(({ message }) => message.id),
        checkedUpTo: loaded?.value ? (stored!.value.at(-1)?.id ?? null) : checkedBefore,
      })
    })
  })

  return { recent, open, send, receive, discard, transmit }
}

const outboxes = new Map<string, ReturnType<typeof createOutbox>>()

appEvents.on('socketOpened', () => {
  latestLink++
  for (const { transmit } of outboxes.values()) transmit()
})

/** The logged-in user's outbox for a conversation. */
export function useOutbox(conversationId: Id) {
  const { userid } = useUserStore()
  const key = `${userid}_${conversationId}`
  if (!outboxes.has(key)) outboxes.set(key, createOutbox(userid, conversationId))
  return outboxes.get(key)!
}
