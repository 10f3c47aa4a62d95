/*
 * Checks the order in which calls begin when each person may run one at a time. Each call notes
 * its name as it starts, and its response counts as unread until the test destroys it.
 */
import { PassThrough } from 'node:stream'
import { setImmediate } from 'node:timers/promises'
import type { ServerResponse } from 'node:http'
import { expect, test } from 'vitest'
import { createTurns } from './turns'

const aResponse = () => new PassThrough().resume() as unknown as ServerResponse

/** Runs calls that are answered with so many bytes; answers the names of those that have begun. */
function watchCalls(atOnce = 1) {
  const inTurn = createTurns(atOnce)
  const begun: string[] = []
  function send(person: string, name: string, bytes = 1) {
    const response = aResponse()
    const run = async () => (begun.push(name), Buffer.alloc(bytes))
    return { response, answer: inTurn(person, response, run) }
  }
  return { begun, send }
}

test('others are answered between the calls of one person, although each comes by itself', async () => {
  const { begun, send } = watchCalls()
  const arrivals = ['first', 'second', 'third'].map((name) =>
    setImmediate().then(() => send('one', name).answer),
  )
  // The turn of 'first' ends only in a later setImmediate, after this call has arrived, so
  // 'others' comes before 'second'.
  await Promise.all([...arrivals, setImmediate().then(() => send('other', 'others').answer)])
  expect(begun).toEqual(['first', 'others', 'second', 'third'])
})

test('who leaves two large answers unread waits until one is taken, and holds up nobody else', async () => {
  const { begun, send } = watchCalls()
  const left = send('one', 'left on a lost network', 9_000_000)
  // One unread answer blocks nothing, so this call runs. Together the two leave 18,000,000 bytes,
  // over the limit of 10,000,000, and the next call waits.
  await send('one', 'asked again', 9_000_000).answer
  const next = send('one', 'next')
  await send('other', 'others').answer
  await setImmediate()
  expect(begun).toEqual(['left on a lost network', 'asked again', 'others'])

  left.response.destroy()
  await next.answer
  expect(begun.at(-1)).toBe('next')
})
