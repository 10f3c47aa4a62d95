import { setImmediate } from 'node:timers/promises'
import type { Dispatch } from '../service/core/call'
import { bearerOf } from '../service/core/dispatch'

/**
 * While the embedded service runs a call, everybody else waits. So the calls of one login run one by
 * one, and between them others have their turn.
 */
export function takeTurns(dispatch: Dispatch): Dispatch {
  const latest = new Map<string, Promise<unknown>>()
  return (record, address) => {
    const run = () => dispatch(record, address)
    const token = bearerOf(record.header)
    if (!token) return run()
    const before = latest.get(token)
    const answer = before ? before.then(() => setImmediate()).then(run) : run()
    latest.set(token, answer)
    return answer.finally(() => latest.get(token) === answer && latest.delete(token))
  }
}
