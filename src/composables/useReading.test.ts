import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { noteSaves, startCall } from '@/api/saves'
import { usePage } from '@/kit/page'
import { stack } from '@/kit/stack'
import { mountInPage } from '../../tests/support/mount'
import { useRecord, type RecordSource } from './useRecord'

vi.mock('@/kit/feedback')

type Amount = { amount: number }

/** A page with the button "修改", whose calls wait until the test answers them. */
async function openPage() {
  const calls: { answer(amount: number): void; fail(): void }[] = []
  const correct = vi.fn()
  let source!: RecordSource<Amount>
  const { tap } = await mountInPage(() => {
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
    return () => h('button', { onClick: () => correct(source.record?.amount) }, '修改')
  })
  const end = (how: 'answer' | 'fail', amount = 0) => {
    calls.at(-1)![how](amount)
    return flushPromises()
  }
  noteSaves(startCall(), { saves: { 1: 'first' } })
  await end('answer', 1000)
  return {
    calls,
    correct,
    end,
    /** What follows the reply to a save of the user's own. */
    async afterSave() {
      noteSaves(startCall(), { saves: { 1: 'own' }, isSave: true })
      await Promise.race([source.reload(), flushPromises()])
    },
    tap: () => tap('修改'),
    async setHidden(hidden: boolean) {
      vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
      document.dispatchEvent(new Event('visibilitychange'))
      await flushPromises()
    },
  }
}

test('after a save the page takes no taps until it shows that, and a tap reads it again after a failure', async () => {
  const page = await openPage()
  await page.afterSave()
  await page.tap()
  await page.end('fail')
  expect(page.calls).toHaveLength(2)

  await page.tap()
  expect(page.calls).toHaveLength(3)
  expect(page.correct).not.toHaveBeenCalled()
  await page.end('answer', 1200)
  await page.tap()
  expect(page.correct).toHaveBeenCalledExactlyOnceWith(1200)
})

test('what is to be read while the app is put away is read, and waited for, once it is back', async () => {
  const page = await openPage()
  await page.setHidden(true)
  await page.afterSave()
  expect(page.calls).toHaveLength(1)

  await page.setHidden(false)
  await page.tap()
  await page.end('answer', 1200)
  await page.tap()
  expect(page.correct).toHaveBeenCalledExactlyOnceWith(1200)
})
