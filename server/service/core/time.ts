import { timestamp } from '@common/days'

export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** Answers a function that tells whether a text comes to it for the first time in a minute. */
export function onceAMinute() {
  const told = new Map<string, number>()
  return (text: string) => {
    const now = Date.now()
    for (const [old, at] of told) if (now - at >= MINUTE) told.delete(old)
    if (told.has(text)) return false
    told.set(text, now)
    return true
  }
}

export const timeAgo = (milliseconds: number) => timestamp(new Date(Date.now() - milliseconds))
