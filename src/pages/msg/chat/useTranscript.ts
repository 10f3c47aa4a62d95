import { computed, onScopeDispose, shallowReactive, watch, watchEffect } from 'vue'
import { findById, sameId } from '@common/loose'
import type { Msg } from '@common/conversation'
import type { Id } from '@common/protocol'
import { addMsg } from '@/api/msg'
import { getStoredUser } from '@/kit/auth'
import { appEvents, onAppEvent } from '@/kit/events'
import { createLanes } from '@/kit/lanes'
import { wait } from '@/utils/async'
import { connectSocketInit, socketSend, wakeSocket } from '@/utils/socket'
import { openOutbox } from './outbox'
import { useHistory } from './useHistory'

/** An own message is `waiting` for a link, `sent` on one or by a call, or given up as `unsent`. */
export type Delivery = 'waiting' | 'sent' | 'unsent'

export interface Line {
  message: Msg
  /** Absent once the service is known to have the message. */
  delivery?: Delivery
}

/** The pauses after which a sent message is looked for in the history. */
const LOOK_AFTER_MS = [400, 1500, 3000]
/** The pause before the next look where the history could not be read, and for what is marked. */
const LOOK_AGAIN_MS = 5000

/** One call after another, since messages would otherwise overtake each other. */
const inTurn = createLanes(1)

/**
 * A chat's lines. The socket acknowledges nothing and replays nothing, so the history alone tells
 * what has arrived and in which order; live and sent messages follow it until it shows them.
 */
export function useTranscript(conversationId: Id) {
  const { outbox, keepOutbox } = openOutbox(conversationId)
  const history = useHistory(conversationId, outbox.checkedUpTo)
  const recent = shallowReactive(new Map<string, Line>())
  const put = (line: Line) => recent.set(String(line.message.id), line)
  const discard = ({ id }: Msg) => recent.delete(String(id))
  const deliveryOf = ({ id }: Msg) => recent.get(String(id))?.delivery

  const lines = computed<Line[]>(() => [
    ...history.stored.value.map((message) => ({ message })),
    // The others' talk goes on above what did not arrive.
    ...[...recent.values()].sort(
      (a, b) => Number(a.delivery === 'unsent') - Number(b.delivery === 'unsent'),
    ),
  ])

  /**
   * The service takes a message for that of whoever is logged in. By now that may be somebody else, who
   * may have logged in in another window.
   */
  const isOwn = ({ fromUid }: Msg) => sameId(fromUid, getStoredUser()?.user.userId)

  /** An open link takes what waits, in its order. */
  function transmitWaiting() {
    for (const { message, delivery } of recent.values()) {
      const hasLeft = delivery === 'waiting' && isOwn(message) && socketSend(message)
      if (hasLeft) put({ message, delivery: 'sent' })
    }
  }
  appEvents.on('socketOpened', transmitWaiting)

  /**
   * Some networks let no link through, so what waits for one can leave as a call too. A link that opens
   * meanwhile takes it all the same.
   */
  const post = (message: Msg) =>
    inTurn(async () => {
      if (deliveryOf(message) !== 'waiting' || !isOwn(message)) return
      const { code } = await addMsg(message)
      if (code === 200 && deliveryOf(message)) put({ message, delivery: 'sent' })
    }).catch(() => {})

  let closed = false
  onScopeDispose(async () => {
    closed = true
    await Promise.all([...recent.values()].map(({ message }) => post(message)))
    // Until then, a link takes what this chat still holds before anything newer.
    appEvents.off('socketOpened', transmitWaiting)
  })

  /** What has left may have arrived as long as the history could not be read. */
  async function readHistory() {
    while (!closed && !(await history.catchUp())) await wait(LOOK_AGAIN_MS)
  }

  /** Whether a message is not in the history, even after these pauses. */
  async function isMissing(message: Msg, pauses: number[]) {
    for (const pause of pauses) {
      await wait(pause)
      if (closed || !deliveryOf(message)) return false
      await (deliveryOf(message) === 'sent' ? readHistory() : history.catchUp())
    }
    return !closed && !!deliveryOf(message)
  }

  /** Sending a message again is safe: the service stores an id once. */
  async function send(message: Msg) {
    discard(message)
    put({ message, delivery: 'waiting' })
    transmitWaiting()
    wakeSocket()
    const hasWaited = deliveryOf(message) === 'waiting'
    if (!(await isMissing(message, LOOK_AFTER_MS))) return
    if (hasWaited) {
      await post(message)
      // A link may have taken it just now.
      const pauses = deliveryOf(message) === 'sent' ? LOOK_AFTER_MS : LOOK_AFTER_MS.slice(0, 1)
      if (!(await isMissing(message, pauses))) return
    }
    // A link that takes frames and loses them is dead without knowing it.
    if (deliveryOf(message) === 'sent') connectSocketInit()
    put({ message, delivery: 'unsent' })
  }

  /** A slow service may yet store what is marked. Its mark goes once the history shows it. */
  const looking = setInterval(() => {
    if ([...recent.values()].some(({ delivery }) => delivery === 'unsent')) history.catchUp()
  }, LOOK_AGAIN_MS)
  onScopeDispose(() => clearInterval(looking))

  function receive(message: Msg) {
    if (!findById(history.stored.value, message.id)) put({ message })
  }

  watch(history.stored, (stored) => recent.size && stored.forEach(discard), { flush: 'sync' })

  onAppEvent('socketOpened', history.catchUp)

  /** The chat in which it was written may still be sending it, though closed. */
  async function judge(message: Msg) {
    put({ message, delivery: 'sent' })
    await inTurn(async () => {})
    if (await isMissing(message, LOOK_AFTER_MS)) put({ message, delivery: 'unsent' })
  }
  for (const message of outbox.messages) {
    if (outbox.unsent?.includes(message.id)) put({ message, delivery: 'unsent' })
    else judge(message)
  }
  readHistory()

  watchEffect(() => {
    const own = [...recent.values()].filter((line) => line.delivery)
    const newest = history.stored.value.at(-1)?.id ?? null
    keepOutbox({
      messages: own.map((line) => line.message),
      unsent: own.filter((line) => line.delivery === 'unsent').map((line) => line.message.id),
      checkedUpTo: history.loaded.value ? newest : outbox.checkedUpTo,
    })
  })

  return { history, lines, send, receive, discard }
}
