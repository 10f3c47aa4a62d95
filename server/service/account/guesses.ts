import type { Context } from '../core/call'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { HOUR, timeAgo } from '../core/time'

/**
 * Limits the wrong guesses at a secret. The returned function runs `check`, but refuses once that
 * has failed `most` times for one `subject` within `hours`. Its route needs `atomic: false`, or the
 * refusal would roll the count back.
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
