import { HOUR } from './time'

const DAYS_OF_BUSINESS = 42
const OPENING_HOUR = 8
const WORKING_TIME = 10 * HOUR
const SUNDAY = 0

/** The working hours of the last weeks, up to now: when each stretch began, and its length. */
function workingHours(now: number) {
  const openings = Array.from({ length: DAYS_OF_BUSINESS + 1 }, (_, at) => {
    const day = new Date(now)
    day.setDate(day.getDate() - DAYS_OF_BUSINESS + at)
    return day.setHours(OPENING_HOUR, 0, 0, 0)
  })
  return openings
    .filter((start) => start < now && new Date(start).getDay() !== SUNDAY)
    .map((start) => ({ start, length: Math.min(WORKING_TIME, now - start) }))
}

/** The time at which this share, from 0 to 1, of the hours has passed. */
function timeAt(hours: ReturnType<typeof workingHours>, share: number) {
  let left = share * hours.reduce((total, { length }) => total + length, 0)
  let time = 0
  for (const { start, length } of hours) {
    if (left < 0) break
    time = start + Math.min(left, length)
    left -= length
  }
  return Math.floor(time)
}

/** A share from 0 to 1 that differs for each step, so that the demo's times are not evenly spaced. */
const unevenness = (step: number) => (step * Math.SQRT2) % 1

/**
 * Runs `work` in the past: its `steps` calls of `tick` lead through the working hours of the last
 * weeks up to now. Whatever asks for the date meanwhile is told that time, so this is only for a
 * process that serves no calls yet.
 */
export async function overPastWeeks(steps: number, work: (tick: () => void) => Promise<void>) {
  const RealDate = Date
  const hours = workingHours(Date.now())
  let step = 0
  const now = () => timeAt(hours, (step + unevenness(step)) / (steps + 1))

  globalThis.Date = new Proxy(RealDate, {
    construct: (_, given) => Reflect.construct(RealDate, given.length ? given : [now()]),
    get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
  })
  try {
    await work(() => step++)
  } finally {
    globalThis.Date = RealDate
  }
}
