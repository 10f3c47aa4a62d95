// Calendar days, written "2024-01-31". They are counted in UTC, where every day has 24 hours.

const DAY = 86_400_000

/** The calendar day of a local time, or of a text that begins with one. */
export function filterTime(time: Date | string): string {
  if (typeof time === 'string') return time.slice(0, 10)
  const day = Date.UTC(time.getFullYear(), time.getMonth(), time.getDate())
  return filterTime(new Date(day).toISOString())
}

export const today = () => filterTime(new Date())

const midnight = (time: string) => Date.parse(filterTime(time))

/** "" for a day beyond the calendar. */
export const addDate = (time: string, days: number) =>
  /^\d{4}-\d\d-\d\d/.exec(new Date(midnight(time) + days * DAY).toJSON())?.[0] ?? ''

/** Whole days, whichever of the two is earlier. */
export const getDistanceDays = (one: string, other: string) =>
  Math.abs(midnight(one) - midnight(other)) / DAY
