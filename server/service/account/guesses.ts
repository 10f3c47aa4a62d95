import type { Context } from '../core/call'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { HOUR, timeAgo } from '../core/time'

/**
 * Keeps a secret from being found by trying. The function that it answers runs `check`, unless that
 * has refused `subject` too often of late. Its route needs `atomic: false`, or nothing is counted.
 */
export function limitGuesses(kind: string, { most, hours }: { most: number; hours: number }) {
  const misses = new Kind<{ subject: string }>(kind, { label: '尝试', indexes: ['subject'] })

  return <Result>(context: Context, subject: string, check: () => Result) => {
    misses.removeAll(context, { to: timeAgo(hours * HOUR) })
    if (misses.count(context, { subject }) >= most) refuse(`错误次数过多，请${hours}小时后再试`)
    try {
      return check()
    } catch (refusal) {
      misses.insert(context, { subject })
      throw refusal
    }
  }
}
