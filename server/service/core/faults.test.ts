/*
 * Checks that `reportFault` tells faults apart by code and place, repeats none within a minute and
 * masks long keys, with `console.error` silenced and spied on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { reportFault } from './faults'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a fault is told once a minute, with its call and without the keys of files', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const key = 'a1'.repeat(16)
  // The random file names leave code and place alike, so the second fault is dropped and the one
  // at minute 1 is told again.
  for (const minute of [0, 0, 1]) {
    vi.setSystemTime(new Date(2026, 0, 1, 8, minute))
    const fault = new Error(`ENOSPC, open '/data/files/${key}-${Math.random()}.png'`)
    reportFault({ url: `/files/${key}-a.png` }, Object.assign(fault, { code: 'ENOSPC' }))
  }
  expect(log).toHaveBeenCalledTimes(2)
  expect(log.mock.calls[0][0]).toMatch(/^2026-01-01T\S+ GET \/files\/….png: Error: ENOSPC/)
  expect(log.mock.calls.join()).not.toContain(key)
})

test('two faults are both told, though each arose in decodeURIComponent', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  // Two columns of one line make two places, as the built-in's own frame is skipped.
  const [one, other] = [() => decodeURIComponent('%'), () => decodeURIComponent('%1')]
  for (const read of [one, other, other]) {
    try {
      read()
    } catch (fault) {
      reportFault({ url: '/record' }, fault)
    }
  }
  expect(log).toHaveBeenCalledTimes(2)
})
