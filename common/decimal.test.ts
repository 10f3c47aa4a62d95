/*
 * Checks rounding to fixed decimals and adding without binary drift.
 */
import { expect, test } from 'vitest'
import { myFixed, sum } from './decimal'

// Halves go up, also below zero: -2.5 plus 0.5 gives -2.
test.each([
  [1.005, 2, '1.01'],
  [2.675, 2, '2.68'],
  [-2.5, 0, '-2'],
  [-1.005, 2, '-1.00'],
  [-0.001, 2, '0.00'],
  [' 3吨', 3, '3.000'],
  ['', 2, undefined],
  [null, 2, undefined],
])('myFixed(%j, %j) is %j', (value, digits, text) => {
  expect(myFixed(value, digits)).toBe(text)
})

test('sum adds as decimals, and counts an empty figure as 0', () => {
  expect(sum([0.7, '0.1', '', null])).toBe(0.8)
})
