/*
 * Holds each call of the mocked `sendToCloud` open, so that the turns of five uploads can be
 * followed one by one.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { sendToCloud } from '@/kit/files'
import { useUploads } from './useUploads'

vi.mock('@/api/request')
vi.mock('@/kit/files')

test('three files travel at a time, and one that is cancelled while it waits never does', async () => {
  const arrivals: (() => void)[] = []
  vi.mocked(sendToCloud).mockImplementation(
    ({ size }) =>
      new Promise((resolve) =>
        arrivals.push(() => resolve({ code: 200, msg: '', fileID: `${size}` })),
      ),
  )
  const stored: string[] = []
  const { uploads, upload } = effectScope().run(() => useUploads((url) => stored.push(url)))!
  for (const content of ['', '1', '12', '123', '1234']) upload(new File([content], '磅单.pdf'))
  await flushPromises()
  expect(arrivals).toHaveLength(3)

  const [, , , waiting] = uploads
  waiting.cancel()
  expect(uploads.size).toBe(4)
  // Just three calls are open when the loop starts. Answering the one of size 0 lets size 4 start
  // as the fourth arrival, since size 3 was cancelled; the flush gives it time to do so.
  for (let at = 0; at < 4; at++) {
    arrivals[at]()
    await flushPromises()
  }
  expect(stored).toEqual(['0', '1', '2', '4'])
  expect(uploads.size).toBe(0)
})
