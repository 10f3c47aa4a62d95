import { expect, test } from 'vitest'
import type { Context } from '../service/core/call'
import { inParts } from './parts'

test('long work leaves the database to others in between, and does each piece once', () => {
  const events: string[] = []
  const transaction = (work: () => void) => {
    work()
    events.push('free')
  }
  const pieces = ['a', 'b', 'c'].map((name) => () => {
    // Each piece takes 60 ms, more than the 50 of a part, so every transaction has room for just
    // one.
    const end = performance.now() + 60
    while (performance.now() < end);
    events.push(name)
  })
  inParts({ store: { transaction } } as unknown as Context, pieces)
  expect(events).toEqual(['a', 'free', 'b', 'free', 'c', 'free'])
})
