/*
 * Runs useTranscript against a fake service and a fake link. Frames and calls both end in
 * `stored`, the history is paged out of it, and `shown` turns the lines into one string to
 * compare. As `stored` keeps repeats, a message that left twice shows up as a doubled id.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Msg } from '@common/conversation'
import type { AppUser } from '@common/user'
import { addMsg, getConversationHistory } from '@/api/msg'
import { setStoredUser } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { toastUnlessSaid } from '@/kit/feedback'
import { wait } from '@/utils/async'
import { connectSocketInit, socketSend, socketTakes } from '@/utils/socket'
import { useTranscript } from './useTranscript'

vi.mock('@/api/msg')
vi.mock('@/utils/socket')
// Date is faked too, so settle moves the clock that createTime is taken from along with the
// timers.
vi.useFakeTimers()

const PAGE = 3
const MINUTE = 60_000
const FAILURE = '网络连接失败，请检查网络后重试'

/** Outboxes last until the app ends, so each test has a conversation of its own. */
let conversation = 0
/** The ids that the service has stored, oldest first. It does not know a repeat. */
let stored: string[]
/**
 * An open link stores a frame, a swallowing one accepts it and loses it, and a closed one takes
 * none.
 */
let link: 'open' | 'closed' | 'swallowing'
let callsFail: boolean

const message = (id: string) => ({ id, fromUid: 7, createTime: Date.now() }) as Msg
const logIn = (userId: number) => setStoredUser({ user: { userId } as AppUser, tenantList: [] })
/**
 * The default covers two of the 5000 ms rounds in which useTranscript looks again.
 */
const settle = (ms = 10_000) => vi.advanceTimersByTimeAsync(ms)

function openLink() {
  link = 'open'
  appEvents.emit('socketOpened')
}

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  logIn(7)
  vi.clearAllMocks()
  conversation++
  stored = []
  callsFail = false
  vi.mocked(getConversationHistory).mockImplementation(async ({ id }) => {
    if (callsFail) {
      // The failure is also put on screen, which lets a test check that reading in the background
      // raises no toast.
      toastUnlessSaid(FAILURE)
      throw FAILURE
    }
    // Newest first, and strictly before `id`: with abcdef stored, no id gives f e d, and the id d
    // gives c b a.
    const before = id ? stored.slice(0, stored.indexOf(String(id))) : stored
    return before.slice(-PAGE).reverse().map(message)
  })
  // Set anew for each test, because clearAllMocks forgets calls but not the refusal that one test
  // installs.
  vi.mocked(addMsg).mockImplementation(async (body) => {
    if (callsFail) throw FAILURE
    stored.push(String((body as Msg).id))
    return { code: 200, msg: '', data: null }
  })
  vi.mocked(socketTakes).mockImplementation(() => link !== 'closed')
  vi.mocked(socketSend).mockImplementation((frame) => {
    if (link === 'open') stored.push((frame as { id: string }).id)
    return link !== 'closed'
  })
  openLink()
})

async function openChat(ms?: number) {
  const scope = effectScope()
  const transcript = scope.run(() => useTranscript(conversation))!
  // A scope left running would keep its interval going in the tests that follow.
  onTestFinished(() => scope.stop())
  await settle(ms)
  // An "a" on its way reads "asending", a marked one "aunsent", and one without a mark just "a".
  const shown = () =>
    transcript.lines.value.map(({ message, delivery }) => message.id + (delivery ?? '')).join(' ')
  return { ...transcript, shown, close: () => scope.stop() }
}

test.each(['', 'a'])('after "%s", a gap of several pages is filled in order', async (held) => {
  stored = [...held]
  const chat = await openChat()
  // At three to a page, b to i spread over three pages, while only i comes in live, and comes
  // twice.
  stored.push(...'bcdefghi')
  appEvents.emit('socketOpened')
  chat.receive(message('i'))
  await settle()
  chat.receive(message('i'))
  expect(chat.shown()).toBe(stored.join(' '))
})

test('messages that crossed take the order of the history', async () => {
  const chat = await openChat()
  stored.push('a')
  chat.send(message('b'))
  chat.receive(message('a'))
  await settle()
  expect(chat.shown()).toBe('a b')
})

test('what is written without a link leaves with the next one, though the chat is closed', async () => {
  const chat = await openChat()
  link = 'closed'
  for (const id of 'ab') chat.send(message(id))
  chat.close()
  await settle(1000)
  expect(stored).toEqual([])
  openLink()
  // No time has passed since openLink, so both must have left within the event itself.
  expect(stored.join('')).toBe('ab')
  await settle()
  expect(localStorage).toHaveLength(1)
})

test('where no link opens, messages leave as calls, one after another', async () => {
  // The first call stores its message after four seconds and still reports a failure. The next
  // message has to wait for that, and the first must not leave again: "aab" or "ba" would fail.
  vi.mocked(addMsg).mockImplementationOnce(async (body) => {
    await wait(4000)
    stored.push(String((body as Msg).id))
    throw '请求超时，请稍后重试'
  })
  const chat = await openChat()
  link = 'closed'
  for (const id of 'ab') chat.send(message(id))
  chat.close()
  await settle(20_000)
  expect(stored.join('')).toBe('ab')
})

test('what a link has taken along when it was cut leaves again only if it has not arrived', async () => {
  const chat = await openChat()
  chat.send(message('a'))
  link = 'swallowing'
  chat.send(message('b'))
  link = 'closed'
  chat.send(message('c'))
  chat.close()
  // While calls fail, the history cannot tell that a has arrived and b has not. Only with the next
  // link can b and c follow, without a second a.
  callsFail = true
  await settle()
  callsFail = false
  openLink()
  await settle()
  expect(stored.join('')).toBe('abc')
})

test('what an open link has lost goes as a call, and the link is replaced', async () => {
  const chat = await openChat()
  link = 'swallowing'
  for (const id of 'ab') chat.send(message(id))
  await settle()
  expect(chat.shown()).toBe('a b')
  expect(connectSocketInit).toHaveBeenCalledOnce()
})

test('where each link ends at once, messages leave as calls', async () => {
  const chat = await openChat()
  link = 'closed'
  for (const id of 'ab') chat.send(message(id))
  // Each link takes what it is given, loses it and is gone. Three of them, 3 seconds apart, must
  // not keep putting off the change to calls.
  for (let links = 0; links < 3; links++) {
    link = 'swallowing'
    appEvents.emit('socketOpened')
    link = 'closed'
    await settle(3000)
  }
  expect(chat.shown()).toBe('a b')
})

test('a refused message is marked at once', async () => {
  // A reply with another code than 200 is an answer, not a failure to reach the service, so the
  // mark is due within settle's ten seconds instead of after a minute.
  vi.mocked(addMsg).mockResolvedValue({ code: 500, msg: '对方已离开企业', data: null })
  const chat = await openChat()
  link = 'swallowing'
  chat.send(message('a'))
  await settle()
  expect(chat.shown()).toBe('aunsent')
})

test('after a minute a message is marked, also at the next opening, until it has arrived', async () => {
  const chat = await openChat()
  link = 'closed'
  callsFail = true
  chat.send(message('a'))
  // This stops at 55 seconds; the next settle goes on to 65, past the minute.
  await settle(MINUTE - 5000)
  expect(chat.shown()).toBe('asending')
  await settle()
  expect(chat.shown()).toBe('aunsent')
  expect(document.querySelector('.van-toast')).toBeNull()

  chat.close()
  callsFail = false
  openLink()
  const again = await openChat(0)
  expect(again.shown()).toBe('aunsent')
  await settle()
  // A marked message does not leave by itself, even over an open link; it takes another send.
  expect(stored).toEqual([])
  again.send(message('a'))
  await settle()
  expect(again.shown()).toBe('a')
})

test('nothing leaves while somebody else is logged in, and only who writes is asked about that', async () => {
  const chat = await openChat()
  link = 'closed'
  chat.send(message('a'))
  logIn(8)
  vi.mocked(getConversationHistory).mockClear()
  openLink()
  await settle()
  expect(stored).toEqual([])
  expect(getConversationHistory).not.toHaveBeenCalled()
  chat.send(message('b'))
  await settle()
  expect(getConversationHistory).toHaveBeenCalledOnce()
  logIn(7)
  await settle()
  expect(chat.shown()).toBe('a b')
})

test('what the end of the app has cut off goes on leaving for the rest of its minute', async () => {
  stored = [...'abcdef']
  const key = `chat_outbox_7_${conversation}`
  const old = { ...message('x'), createTime: Date.now() - 2 * MINUTE }
  // b is in the history already and must not show twice. x is two minutes old, so it comes back
  // marked and below y, which still has its minute and leaves.
  const messages = [message('b'), old, message('y')]
  localStorage.setItem(key, JSON.stringify({ messages, checkedUpTo: 'a' }))
  const chat = await openChat()
  expect(chat.shown()).toBe('a b c d e f y xunsent')
})

test('a window keeps what another one has written in the same chat', async () => {
  const key = `chat_outbox_7_${conversation}`
  const kept = () => JSON.parse(localStorage.getItem(key)!).messages.map(({ id }: Msg) => id)
  const chat = await openChat()
  // Writing the key directly plays the other window. Its x must outlast both the saving of a and
  // the removal of a once that has arrived.
  localStorage.setItem(key, JSON.stringify({ messages: [message('x')], unsent: ['x'] }))
  link = 'closed'
  chat.send(message('a'))
  await settle(1000)
  expect(kept()).toEqual(['x', 'a'])
  openLink()
  await settle()
  expect(kept()).toEqual(['x'])

  // That one also holds what has left here, and nobody has told it yet.
  localStorage.setItem(key, JSON.stringify({ messages: [message('a')], unsent: ['a'] }))
  link = 'closed'
  chat.send(message('b'))
  await settle(1000)
  expect(kept()).toEqual(['a', 'b'])
})
