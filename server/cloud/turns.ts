import type { ServerResponse } from 'node:http'
import { finished } from 'node:stream'
import { setImmediate } from 'node:timers/promises'

/** In bytes. Far more than the answers that a phone awaits at a time. */
const MOST_UNREAD = 10_000_000

interface Login {
  running: number
  /** The answers that its phone is still to take. */
  unread: Set<Buffer>
  waiting: (() => void)[]
}

/**
 * One answer holds nothing up, however large: a phone that changes networks while it reads leaves it
 * behind, and asks again.
 */
function isFull({ unread }: Login) {
  const bytes = [...unread].reduce((total, answer) => total + answer.length, 0)
  return unread.size > 1 && bytes > MOST_UNREAD
}

/**
 * Lets `atOnce` calls of one login run at a time, so that between them others have their turn. While
 * it leaves too much unread, its next call waits, since answers stay in memory until they are taken.
 */
export function createTurns(atOnce: number) {
  const logins = new Map<string, Login>()

  function goOn(token: string, login: Login) {
    while (login.waiting.length && login.running < atOnce && !isFull(login)) {
      login.running++
      login.waiting.shift()!()
    }
    if (!login.running && !login.unread.size && !login.waiting.length) logins.delete(token)
  }

  /** Runs a call when it is its turn; `response` is where the answer will be sent. */
  return async (token: string, response: ServerResponse, run: () => Promise<Buffer>) => {
    if (!token) return run()
    const login = logins.get(token) ?? { running: 0, unread: new Set(), waiting: [] }
    logins.set(token, login)
    await new Promise<void>((start) => {
      login.waiting.push(start)
      goOn(token, login)
    })
    try {
      const answer = await run()
      login.unread.add(answer)
      finished(response, () => {
        login.unread.delete(answer)
        goOn(token, login)
      })
      return answer
    } finally {
      // What has arrived from others meanwhile is read first.
      void setImmediate().then(() => {
        login.running--
        goOn(token, login)
      })
    }
  }
}
