import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Msg } from '@common/conversation'
import type { AppUser } from '@common/user'
import { addMsg, getConversationHistory } from '@/api/msg'
import { setStoredUser } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { wait } from '@/utils/async'
import { connectSocketInit, socketSend } from '@/utils/socket'
import { useTranscript } from './useTranscript'

vi.mock('@/api/msg')
vi.mock('@/utils/socket')
vi.useFakeTimers()

const PAGE = 3

/** The ids that the service has stored, oldest first. */
let stored: string[]
let link: 'open' | 'closed' | 'swallowing'

const message = (id: string) => ({ id, fromUid: 7 }) as Msg
const logIn = (userId: number) => setStoredUser({ user: { userId } as AppUser, tenantList: [] })
const settle = (ms = 10_000) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  logIn(7)
  vi.clearAllMocks()
  stored = []
  link = 'open'
  vi.mocked(getConversationHistory).mockImplementation(async ({ id }) => {
    const before = id ? stored.slice(0, stored.indexOf(String(id))) : stored
    return before.slice(-PAGE).reverse().map(message)
  })
  vi.mocked(socketSend).mockImplementation((frame) => {
    if (link === 'open') stored.push((frame as { id: string }).id)
    return link !== 'closed'
  })
})

async function openChat(ms?: number) {
  const scope = effectScope()
  const transcript = scope.run(() => useTranscript(1))!
  onTestFinished(() => scope.stop())
  await settle(ms)
  const shown = () =>
    transcript.lines.value.map(({ message, delivery }) => message.id + (delivery ?? '')).join(' ')
  return { ...transcript, shown, close: () => scope.stop() }
}

test.each(['', 'a'])('after "%s", a gap of several pages is filled in order', async (held) => {
  stored = [...held]
  const chat = await openChat()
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

test('what is written while the link is being opened leaves with it, in order', async () => {
  const chat = await openChat()
  link = 'closed'
  for (const id of 'ab') chat.send(message(id))
  await settle(1000)
  link = 'open'
  appEvents.emit('socketOpened')
  await settle()
  expect(chat.shown()).toBe('a b')
})

test('where no link opens, messages leave as calls, in order, also as the chat closes', async () => {
  vi.mocked(addMsg).mockImplementation(async (body) => {
    const { id } = body as Msg
    if (id === 'a') await wait(4000)
    stored.push(String(id))
    if (id === 'a') throw '请求超时，请稍后重试'
    return { code: 200, msg: '', data: null }
  })
  const chat = await openChat()
  link = 'closed'
  for (const id of 'ab') chat.send(message(id))
  await settle()
  expect(chat.shown()).toBe('a b')
  chat.send(message('c'))
  chat.close()
  await settle()
  expect(stored.join('')).toBe('abc')
})

test('a message that a dead link took is marked, also at the next opening, and the link replaced', async () => {
  const chat = await openChat()
  link = 'swallowing'
  chat.send(message('a'))
  await settle()
  expect(chat.shown()).toBe('aunsent')
  expect(connectSocketInit).toHaveBeenCalledOnce()
  chat.close()
  expect((await openChat(0)).shown()).toBe('aunsent')
})

test('what a slow link has just taken is not marked', async () => {
  const chat = await openChat()
  link = 'closed'
  chat.send(message('a'))
  await settle(4500)
  vi.mocked(socketSend).mockImplementation(() => !!setTimeout(() => stored.push('a'), 1500))
  appEvents.emit('socketOpened')
  await settle(1000)
  expect(chat.shown()).toBe('asent')
  await settle()
  expect(chat.shown()).toBe('a')
  expect(connectSocketInit).not.toHaveBeenCalled()
})

test('a message is marked only once the history was read, and the mark goes when it arrives', async () => {
  const chat = await openChat()
  link = 'swallowing'
  const readable = vi.mocked(getConversationHistory).getMockImplementation()!
  vi.mocked(getConversationHistory).mockRejectedValue('请求超时')
  chat.send(message('a'))
  await settle()
  expect(chat.shown()).toBe('asent')

  vi.mocked(getConversationHistory).mockImplementation(readable)
  await settle(15_000)
  expect(chat.shown()).toBe('aunsent')
  stored.push('a')
  await settle()
  expect(chat.shown()).toBe('a')
})

test('what was unconfirmed when the chat closed is judged at its next opening', async () => {
  stored = ['a']
  const chat = await openChat()
  chat.send(message('b'))
  link = 'swallowing'
  chat.send(message('x'))
  await settle(0)
  chat.close()
  stored.push(...'cdef')
  expect((await openChat()).shown()).toBe('a b c d e f xunsent')
})

test('what a closed chat still sends is neither marked nor overtaken, nor sent as somebody else', async () => {
  vi.mocked(addMsg).mockImplementation(() => wait(60_000).then(() => Promise.reject('请求超时')))
  const former = await openChat()
  link = 'closed'
  for (const id of 'ab') former.send(message(id))
  await settle(0)
  former.close()
  const chat = await openChat()
  expect(chat.shown()).toBe('asent bsent')

  chat.send(message('c'))
  link = 'open'
  logIn(8)
  appEvents.emit('socketOpened')
  expect(stored).toEqual([])
  logIn(7)
  appEvents.emit('socketOpened')
  await settle()
  expect(chat.shown()).toBe('a b c')
})
