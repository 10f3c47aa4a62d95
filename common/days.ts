// Times of a clock on the wall, as every record has them, and calendar days, written "2024-01-31".
// Days are counted in UTC, where each has 24 hours.

const DAY = 86_400_000
const pad = (part: number) => String(part).padStart(2, '0')

/** "2024-01-31 08:05:00" in the time zone of this machine: the form of every time on a record. */
export function timestamp(date = new Date()): string {
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(pad).join('-')
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(pad).join(':')
  return `${day} ${time}`
}

/** The calendar day of a local time, or of a text that begins with one. */
export function filterTime(time: Date | string): string {
  return (typeof time === 'string' ? time : timestamp(time)).slice(0, 10)
}

export const today = () => filterTime(new Date())

const midnight = (time: string) => Date.parse(filterTime(time))

/** "" for a day beyond the calendar. */
export const addDate = (time: string, days: number) =>
  /^\d{4}-\d\d-\d\d/.exec(new Date(midnight(time) + days * DAY).toJSON())?.[0] ?? ''

/** Whole days, whichever of the two is earlier. */
export const getDistanceDays = (one: string, other: string) =>
  Math.abs(midnight(one) - midnight(other)) / DAY
