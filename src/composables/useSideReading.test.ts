/*
 * Fails a side reading twice and checks that each reconnection reads it again only while it is
 * still missed.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { appEvents } from '@/kit/events'
import { useSideReading } from './useSideReading'

test('what could not be read is read again until it is there, and only the first failure is told', async () => {
  const read = vi.fn().mockRejectedValueOnce('cut off').mockRejectedValueOnce('cut off')
  const readNow = effectScope().run(() => useSideReading(read))!
  await expect(readNow(7)).rejects.toBe('cut off')
  // The first event reads and fails, the second succeeds, and the third finds nothing missed:
  // three calls with the first.
  for (let times = 0; times < 3; times++) {
    appEvents.emit('reconnected')
    await new Promise((goOn) => setTimeout(goOn))
  }
  expect(read.mock.calls).toEqual([[7], [7], [7]])
})
