export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

const pad = (part: number) => String(part).padStart(2, '0')

/** "2024-01-31 08:05:00" in the server's time zone: the form of every time on a record. */
export function timestamp(date = new Date()): string {
  const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(pad).join('-')
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map(pad).join(':')
  return `${day} ${time}`
}

export const timeAgo = (milliseconds: number) => timestamp(new Date(Date.now() - milliseconds))
