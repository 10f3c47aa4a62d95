/*
 * Checks how a page follows what is stored, by driving `useRecord` and `useSave` together in a
 * mounted page. `openPage` gives a page whose reads stay open until the test answers or fails
 * them, so each test decides what arrives and when. Each count of `calls` includes the first read,
 * which `openPage` has already answered with 1000. The button hands on the amount on screen, so
 * `correct` tells both whether a tap got through and which record it met.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { noteSaves, savesFor, seenSaves, startCall } from '@/api/saves'
import { usePage } from '@/kit/page'
import { stack, type Page } from '@/kit/stack'
import { mountInPage } from '../../tests/support/mount'
import { useRecord, type RecordSource } from './useRecord'
import { useSave } from './useSave'

vi.mock('@/kit/feedback')

type Amount = { amount: number }

/** A page with the button "修改", whose calls wait until the test answers them. */
async function openPage() {
  const calls: { answer(amount: number): void; fail(): void }[] = []
  const correct = vi.fn()
  let source!: RecordSource<Amount>
  let save!: () => Promise<void>
  const { tap, covered } = await mountInPage(() => {
    stack.value = [usePage().page]
    source = useRecord(
      () =>
        new Promise((resolve, reject) =>
          calls.push({
            answer: (amount) => resolve({ code: 200, msg: '', data: { amount } }),
            fail: () => reject('网络连接失败'),
          }),
        ),
    )
    // Stands in for a saving call: the note marked `isSave` is what puts the page behind its own
    // saves. The number of reads so far goes into the mark, so that saves with a read between them
    // differ.
    const send = async () => {
      noteSaves(startCall(), { saves: { 1: `own ${calls.length}` }, isSave: true })
      return { code: 200 }
    }
    save = useSave({ send, after: source.reload }).save
    return () => h('button', { onClick: () => correct(source.record?.amount) }, '修改')
  })
  // Settles the newest read alone; an older one that was left hanging stays open.
  const end = (how: 'answer' | 'fail', amount = 0) => {
    calls.at(-1)![how](amount)
    return flushPromises()
  }
  noteSaves(startCall(), { saves: { 1: 'first' } })
  await end('answer', 1000)
  return {
    calls,
    correct,
    covered,
    reload: () => source.reload(),
    end,
    // Not awaited, since the read that follows the save ends only when the test answers it.
    async save() {
      save()
      await flushPromises()
    },
    tap: () => tap('修改'),
    async setHidden(hidden: boolean) {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
      document.dispatchEvent(new Event('visibilitychange'))
      await flushPromises()
    },
  }
}

// The first, since the other tests leave readings that never end.
test('a reading that another has overtaken still tells nothing of what the page below shows', async () => {
  const below = { query: {} } as Page
  stack.value = [below]
  noteSaves(startCall(), { saves: { 1: 'shown' } })
  const answers: (() => void)[] = []
  let source!: RecordSource<object>
  await mountInPage(() => {
    stack.value = [below, usePage().page]
    source = useRecord(async () => {
      await new Promise<void>((resolve) => answers.push(resolve))
      noteSaves(startCall(), { saves: { 1: 'theirs' } })
      return { code: 200, msg: '', data: {} }
    })
    return () => h('p')
  })
  // The second read overtakes the one begun on opening. It is answered first, and the older one
  // only after its page has left the stack.
  source.reload()
  answers[1]()
  await flushPromises()
  stack.value = [below]
  answers[0]()
  await flushPromises()
  // Both replies noted "theirs", yet the page below was never read again, so it must go on
  // counting "shown" as what it has seen.
  expect(savesFor('/x', undefined, seenSaves())).toEqual({ 1: 'shown' })
})

test('after a save the page takes no taps until it shows that, and a tap reads it again after a failure', async () => {
  const page = await openPage()
  await page.save()
  await page.tap()
  await page.end('fail')
  expect(page.calls).toHaveLength(2)

  await page.tap()
  // The failed read leaves the hold in place, so this tap starts read 3 and does not reach the
  // button.
  expect(page.calls).toHaveLength(3)
  expect(page.correct).not.toHaveBeenCalled()
  await page.end('answer', 1200)
  await page.tap()
  expect(page.correct).toHaveBeenCalledExactlyOnceWith(1200)
})

test('what is to be read while the app is put away is read, and waited for, once it is back', async () => {
  const page = await openPage()
  await page.setHidden(true)
  await page.save()
  // With a record on screen and the app in the background, `readNow` only marks the read as due.
  expect(page.calls).toHaveLength(1)

  await page.setHidden(false)
  await page.tap()
  await page.end('answer', 1200)
  await page.tap()
  expect(page.correct).toHaveBeenCalledExactlyOnceWith(1200)
})

test('what has changed is read while another page covers this one', async () => {
  const page = await openPage()
  page.covered.value = true
  await flushPromises()
  page.reload()
  expect(page.calls).toHaveLength(2)
})

test('a reading that hangs after a save is begun anew by a tap, and the next is waited for longer', async () => {
  // Only the clock is faked, since `tryAgain` measures with `Date.now()`; real timers keep
  // `flushPromises` working.
  vi.useFakeTimers({ toFake: ['Date'] })
  const page = await openPage()
  await page.save()
  const callsAfter = async (seconds: number) => {
    vi.setSystemTime(Date.now() + seconds * 1000)
    await page.tap()
    return page.calls.length
  }
  // The first read took no time, so the limit is the least, 5 seconds. At 3 the tap does nothing,
  // at 6 it begins read 3. Those 6 seconds raise the limit to 12, so 6 seconds into read 3 nothing
  // new begins.
  expect([await callsAfter(3), await callsAfter(3), await callsAfter(6)]).toEqual([2, 3, 3])
  await page.end('answer', 1200)
  await page.tap()
  expect(page.correct).toHaveBeenCalledExactlyOnceWith(1200)

  // That one took 6 seconds, so the next may take twice as long.
  await page.save()
  expect([await callsAfter(11), await callsAfter(2)]).toEqual([4, 5])
  vi.useRealTimers()
})
