/*
 * Checks `readFigure` on whole texts and `accepted` on single edits, where the text before the
 * edit decides whether a decimal too many is refused or rounded.
 */
import { expect, test } from 'vitest'
import { accepted, readFigure } from './typed-figure'

// Groups of three after a first digit that is not 0 are read as thousands before a comma may be a
// decimal mark: '1,500' is 1500, but '0,125' is 0.125.
test.each([
  ['16,3', '16.3'],
  ['16。3', '16.3'],
  ['16．3', '16.3'],
  ['16、3', '16.3'],
  ['１６，３', '16.3'],
  ['1,500', '1500'],
  ['1，500', '1500'],
  ['4,812,300.00', '4812300.00'],
  ['4,812,30', '4812.30'],
  ['0,125', '0.125'],
  ['1234,567', '1234.567'],
  ['￥ 1,200.50元', '1200.50'],
  ['3 500.5', '3500.5'],
  ['1.2万', '12000'],
  ['1,200.5万元', '12005000'],
  ['2千万', '20000000'],
  ['3680元/吨。', '3680'],
  ['−20', '-20'],
  ['.5', '0.5'],
  ['007', '7'],
  ['12.', '12'],
  ['-', ''],
  ['', ''],
  ['1.2.3', undefined],
  ['5-3', undefined],
  ['3680/3700', undefined],
  ['12 5', undefined],
  ['1万2', undefined],
  ['1.2w', undefined],
  ['500kg', undefined],
  ['3.7e3', undefined],
  ['三百', undefined],
  ['元', undefined],
])('"%s" is read as %j', (text, figure) => {
  expect(readFigure(text)).toBe(figure)
})

test.each([
  ['a third decimal of an amount', '16.35', '16.355', '16.35'],
  ['one in the middle', '16.35', '16.535', '16.35'],
  ['a second mark', '16.3', '16.3.', '16.3'],
  ['a letter', '16', '16a', '16'],
])('%s cannot be typed', (_, before, text, after) => {
  expect(accepted(text, before, 2, true)).toBe(after)
})

test('a pasted figure is rounded, and thousands can be typed through', () => {
  expect(accepted('100000.005', '100000.00', 2)).toBe('100000.01')
  // Every stage must pass: '4,81' reads as 4.81, and the next digit makes it 4812.
  for (const text of [
    '4,',
    '4,8',
    '4,81',
    '4,812',
    '4,812,',
    '4,812,3',
    '4,812,300',
    '4,812,300.5',
  ])
    expect(accepted(text, text.slice(0, -1), 2, true)).toBe(text)
})

// Both texts have four decimals, so the key added none and the figure is rounded.
test('a figure with more decimals than can be typed can still be changed before them', () => {
  expect(accepted('12.3456', '2.3456', 3, true)).toBe('12.346')
})
