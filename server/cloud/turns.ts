import type { ServerResponse } from 'node:http'
import { finished } from 'node:stream'
import { setImmediate } from 'node:timers/promises'

/** In bytes. Far more than the answers that a phone awaits at a time. */
const MOST_UNREAD = 10_000_000

interface Person {
  running: number
  /** The answers that their phones are still to take. */
  unread: Set<Buffer>
  waiting: (() => void)[]
}

/**
 * One answer holds nothing up, however large: a phone that changes networks while it reads leaves it
 * behind, and asks again.
 */
function isFull({ unread }: Person) {
  const bytes = [...unread].reduce((total, answer) => total + answer.length, 0)
  return unread.size > 1 && bytes > MOST_UNREAD
}

/**
 * Lets `atOnce` calls of one person run at a time, however many logins they have, so that between
 * them others have their turn. While they leave too much unread, their next call waits, since answers
 * stay in memory until they are taken.
 */
export function createTurns(atOnce: number) {
  const people = new Map<string, Person>()

  function goOn(id: string, person: Person) {
    while (person.waiting.length && person.running < atOnce && !isFull(person)) {
      person.running++
      person.waiting.shift()!()
    }
    if (!person.running && !person.unread.size && !person.waiting.length) people.delete(id)
  }

  /** Runs a call when it is its turn; `response` is where the answer will be sent. */
  return async (id: string, response: ServerResponse, run: () => Promise<Buffer>) => {
    if (!id) return run()
    const person = people.get(id) ?? { running: 0, unread: new Set(), waiting: [] }
    people.set(id, person)
    await new Promise<void>((start) => {
      person.waiting.push(start)
      goOn(id, person)
    })
    try {
      const answer = await run()
      person.unread.add(answer)
      finished(response, () => {
        person.unread.delete(answer)
        goOn(id, person)
      })
      return answer
    } finally {
      // What has arrived from others meanwhile is read first.
      void setImmediate().then(() => {
        person.running--
        goOn(id, person)
      })
    }
  }
}
