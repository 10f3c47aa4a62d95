/*
 * Checks friendlyTime against a fixed moment, 18:00 on 1 January 2025, so that the day of the run
 * does not matter.
 */
import { expect, test } from 'vitest'
import { friendlyTime } from './friendly-time'

/**
 * A date and time without an offset is read as local, like the hours that friendlyTime prints.
 */
const at = (time: string) => new Date(time).getTime()

test.each([
  ['2025-01-01T17:59:01', '刚刚'],
  ['2025-01-01T19:30:00', '刚刚'],
  ['2025-01-02T00:10:00', '刚刚'],
  ['2025-01-01T17:55:00', '5分钟前'],
  ['2025-01-01T16:55:00', '1小时 5分钟前'],
  ['2025-01-01T12:05:00', '下午 12:05'],
  ['2024-12-31T20:30:00', '昨天 下午 8:30'],
  ['2024-12-30T20:30:00', '前天 下午 8:30'],
  ['2024-12-29T00:15:00', '周日 上午 12:15'],
  ['2024-03-05T09:41:00', '2024-03-05 上午 9:41'],
])('on New Year’s evening %s reads %s', (time, text) => {
  expect(friendlyTime(at(time), at('2025-01-01T18:00:00'))).toBe(text)
})
