import type { Context, OpenCall } from '../core/call'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { HOUR } from '../core/time'

interface Limit {
  most: number
  hours: number
}

/** Refuses once `most` have been counted for one `subject` within `hours`; answers how to count one more. */
function limit(kind: string, refusal: string, { most, hours }: Limit) {
  const counted = new Kind<{ subject: string }>(kind, { label: '尝试', indexes: ['subject'] })

  return (context: Context, subject: string) => {
    const from = counted.expire(context, hours * HOUR)
    if (counted.count(context, { subject, from }) >= most)
      refuse(`${refusal}，请${hours}小时后再试`)
    return () => counted.insert(context, { subject })
  }
}

/**
 * Limits the wrong guesses at a secret. The returned function runs `check`, but refuses once that
 * has failed `most` times for one `subject` within `hours`. Its route needs `atomic: false`, or the
 * refusal would roll the count back.
 */
export function limitGuesses(kind: string, limits: Limit) {
  const limitMisses = limit(kind, '错误次数过多', limits)

  return <Result>(context: Context, subject: string, check: () => Result) => {
    const countMiss = limitMisses(context, subject)
    try {
      return check()
    } catch (refusal) {
      countMiss()
      throw refusal
    }
  }
}

/** One customer of a provider has a whole network of IPv6 addresses, told by its first 64 bits. */
function networkOf(address: string) {
  const mapped = /^::ffff:(\d+\.\d+\.\d+\.\d+)$/i.exec(address)?.[1]
  if (mapped || !address.includes(':')) return mapped ?? address
  const [start, end] = address.split('::').map((part) => (part ? part.split(':') : []))
  const gap = end ? Array<string>(8 - start.length - end.length).fill('0') : []
  return [...start, ...gap, ...(end ?? [])]
    .slice(0, 4)
    .map((group) => parseInt(group, 16))
    .join(':')
}

/** A whole office may share one address, and mistypes some twenty times a day. */
const guessFrom = limitGuesses('wrongGuess', { most: 100, hours: 1 })

/**
 * Runs the check of a password or an SMS code. A miss counts against where it came from, never
 * against the number, or anybody could lock its owner out.
 */
export const guess = <Result>(call: OpenCall, check: () => Result) =>
  guessFrom(call, networkOf(call.address), check)

/** Each SMS is a line on the operator's console. Sixty people may register at one place in a morning. */
const limitSms = limit('smsSent', '获取验证码次数过多', { most: 300, hours: 1 })

export const countSms = (call: OpenCall) => limitSms(call, networkOf(call.address))()
