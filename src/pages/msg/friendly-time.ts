import { getDay } from '@/utils/format'
import { parseTime, toDate, type TimeValue } from '@/utils/ksnutil'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

function clock(time: Date) {
  const hours = time.getHours()
  return `${hours < 12 ? '上午' : '下午'} ${hours % 12 || 12}:${parseTime(time, '{i}')}`
}

/** A message's time as people say it: "刚刚", "5分钟前", "昨天 下午 3:07". */
export function friendlyTime(value: TimeValue, now = Date.now()) {
  if (!value) return ''
  const time = toDate(value)
  const age = now - time.getTime()
  const today = new Date(now)

  // What has just come may lie ahead of the phone's clock, and so on another day.
  if (age < MINUTE) return '刚刚'
  if (getDay(time) === getDay(today)) {
    const minutes = Math.floor((age % HOUR) / MINUTE)
    if (age < HOUR) return `${minutes}分钟前`
    return age < 2 * HOUR ? `1小时 ${minutes}分钟前` : clock(time)
  }
  if (age < 2 * DAY) {
    const yesterday = new Date(today.setDate(today.getDate() - 1))
    return `${getDay(time) === getDay(yesterday) ? '昨天' : '前天'} ${clock(time)}`
  }
  return `${age < 7 * DAY ? parseTime(time, '周{a}') : getDay(time)} ${clock(time)}`
}
