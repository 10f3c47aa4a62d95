/*
 * Pins the accepted forms of a time, the pattern letters and the spellings of nothing.
 */
import { expect, test } from 'vitest'
import { isBlank, parseTime } from './ksnutil'

/**
 * Months count from 0, so 10 is November. The time is local, as `parseTime` writes it.
 */
const moment = new Date(2023, 10, 5, 6, 13, 20)
const WRITTEN = '2023-11-05 06:13:20'

test.each([
  [moment, undefined, WRITTEN],
  [moment.getTime(), undefined, WRITTEN],
  [String(moment.getTime() / 1000), undefined, WRITTEN],
  ['2023-11-05T06:13:20.123', undefined, WRITTEN],
  ['2023-11-05', undefined, '2023-11-05 00:00:00'],
  [WRITTEN, '{yy}年{mm}月 周{a} {x}', '2023年11月 周日 {x}'],
  ['soon', '{y}-{m}', '0-0'],
  [0, undefined, null],
])('parseTime(%j, %j) is %j', (value, pattern, text) => {
  expect(parseTime(value, pattern)).toBe(text)
})

test('isBlank knows the spellings of nothing', () => {
  const blank = [null, undefined, '', 'null', '(NULL)', 'undefined', [], 0, false]
  // The four values added behind `blank` must be filtered out again.
  expect([...blank, ' ', '0', [0], {}].filter(isBlank)).toEqual(blank)
})
