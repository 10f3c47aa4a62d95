/*
 * Checks what a page counts as seen: replies carry `saves`, a mark for each record id, and a later
 * call takes along the marks its page has been shown. Each test sets `stack`, whose last entry is
 * the page on top, then pairs `startCall` with `noteSaves` to play calls and replies in a chosen
 * order. The order in which calls start matters as much as that in which replies arrive. Tests use
 * new page objects, so that marks do not carry over.
 */
import { expect, test } from 'vitest'
import { ALREADY_DONE } from '@common/protocol'
import { actAs, stack, type Page } from '@/kit/stack'
import {
  noteSaves,
  ownSavesOf,
  readAs,
  savesFor,
  seenSaves,
  startCall,
  startReading,
} from './saves'

test('a call takes along what its page has seen of the records read, and of the row that it names', () => {
  stack.value = [{ query: {} } as Page]
  // Taken before any reply: the marks noted afterwards still show up in it.
  const seen = seenSaves()
  noteSaves(startCall(), { saves: { 1: 'a' } })
  // Marks that come with `rows` count just for a row that the call names, by `id`, by a field such
  // as `planId`, or in the path.
  const list = { rows: [], saves: { 2: 'b', 3: 'c' } }
  noteSaves(startCall(), list)
  expect(savesFor('/x', undefined, seen)).toEqual({ 1: 'a' })
  expect(savesFor('/x', { id: 2 }, seen)).toEqual({ 1: 'a', 2: 'b' })
  expect(savesFor('/x', { planId: 2 }, seen)).toEqual({ 1: 'a', 2: 'b' })
  expect(savesFor('/x/2,3', undefined, seen)).toEqual({ 1: 'a', 2: 'b', 3: 'c' })

  // Saved from its row, and then listed again after a colleague's save.
  const late = startCall()
  noteSaves(startCall(), { saves: { 2: 'own' } })
  noteSaves(startCall(), { ...list, saves: { 2: 'theirs' } })
  // This call started before the other two, so its 'b' is older news and must not replace
  // 'theirs'.
  noteSaves(late, { saves: { 2: 'b' } })
  expect(savesFor('/x', [{ id: '2' }], seen)).toEqual({ 1: 'a', 2: 'theirs' })
})

test('a page that takes the place of another knows what that one has shown of the record in its address', () => {
  const pageAt = (query = {}) => ({ query }) as Page
  const list = pageAt()
  stack.value = [list, pageAt()]
  noteSaves(startCall(), { saves: { 1: 'a', 2: 'b', 3: 'c' } })
  // Same place in the stack, new address: 1 and 2 are taken over because `id` names them, while 3
  // is left behind.
  stack.value = [list, pageAt({ type: '16', id: '1,2' })]
  expect(savesFor('/x', undefined, seenSaves())).toEqual({ 1: 'a', 2: 'b' })
})

test('what others have saved counts as seen once it is shown, and what the user has saved at once', () => {
  const [below, page] = [{ query: {} } as Page, { query: {} } as Page]
  stack.value = [below]
  noteSaves(startCall(), { saves: { 1: 'a' } })
  stack.value = [below, page]
  const seen = () => savesFor('/x', undefined, seenSaves())

  // While a page is being read again, a new mark for a known record waits, but one for an unknown
  // record counts at once. Ending with false drops 'theirs', so the second round starts from 'a'
  // again; ending with true adopts it.
  for (const isShown of [false, true]) {
    const end = startReading(page)
    noteSaves(startCall(), { saves: { 1: 'theirs', 2: 'first' } })
    expect(seen()).toEqual({ 1: 'a', 2: 'first' })
    end(isShown)
  }
  expect(seen()).toEqual({ 1: 'theirs', 2: 'first' })

  stack.value = [below, { query: {} } as Page]
  noteSaves(startCall(), { saves: { 1: 'own' }, isSave: true })
  expect(seen()).toEqual({ 1: 'own' })
  stack.value = [below]
  // The save was made from the page above, yet the one below knows it too and counts one own save.
  expect([seen(), ownSavesOf(below)]).toEqual([{ 1: 'own' }, 1])

  // A form that was opened while the call was on its way may show what was there before.
  const saving = startCall()
  stack.value = [below, { query: {} } as Page]
  // The form on top asks for its marks before the reply comes, so 'late' must not pass for
  // something it has shown.
  seen()
  noteSaves(saving, { saves: { 1: 'late' }, isSave: true })
  expect(seen()).toEqual({ 1: 'own' })
})

test('the page on top has not seen what one that was left is told while it is read', async () => {
  const [page, left] = [{ query: {} } as Page, { query: {} } as Page]
  stack.value = [page]
  noteSaves(startCall(), { saves: { 1: 'a' } })
  stack.value = [page, left]
  let answer = () => {}
  const reading = readAs(left, async () => {
    await new Promise<void>((resolve) => (answer = resolve))
    noteSaves(startCall(), { saves: { 1: 'theirs' } })
  })
  // The page is left while its reading still waits; the reply after that belongs to `left`, not to
  // the page now on top.
  stack.value = [page]
  answer()
  await reading
  expect(savesFor('/x', undefined, seenSaves())).toEqual({ 1: 'a' })
})

test('of two calls of one reading, the one that left last tells what the page has seen', () => {
  const page = { query: {} } as Page
  stack.value = [page]
  noteSaves(startCall(), { saves: { 1: 'a' } })
  const end = startReading(page)
  // `last` starts second but is answered first. The reply to `first` then brings 'c', which is
  // older, so 'b' stays.
  const [first, last] = [startCall(), startCall()]
  noteSaves(last, { saves: { 1: 'b' } })
  noteSaves(first, { saves: { 1: 'c' } })
  end(true)
  expect(savesFor('/x', undefined, seenSaves())).toEqual({ 1: 'b' })
})

test('nor where it hears of a record for the first time, while its own reading is older', async () => {
  const [page, left] = [{ query: {} } as Page, { query: {} } as Page]
  stack.value = [page]
  // Starts the page's own call first; its reply comes last, after the other page has heard
  // 'theirs', and still decides.
  const own = actAs(page, startCall)
  await readAs(left, async () => {
    await Promise.resolve()
    noteSaves(startCall(), { saves: { 1: 'theirs' } })
  })
  noteSaves(own, { saves: { 1: 'a' } })
  expect(savesFor('/x', undefined, seenSaves())).toEqual({ 1: 'a' })
})

test('what an earlier call has saved is the user’s own save, once a repeat hears of it', () => {
  const page = { query: {} } as Page
  stack.value = [page]
  noteSaves(startCall(), { saves: { 1: 'a' } })
  // The reply to the earlier call comes wrapped in that to the repeat; its marks and `isSave`
  // count as if it had arrived itself.
  const first = { saves: { 1: 'own' }, isSave: true }
  noteSaves(startCall(), { code: ALREADY_DONE, first })
  expect([savesFor('/x', undefined, seenSaves()), ownSavesOf(page)]).toEqual([{ 1: 'own' }, 1])
})
