/*
 * Pins the wording of amounts: inner zeros, empty groups, fractions cut after four places,
 * negatives, unreadable text and the upper limit.
 */
import { expect, test } from 'vitest'
import { convertCurrency } from './chinese'

test.each([
  [1001, '壹仟零壹元整'],
  [10005, '壹万零伍元整'],
  [100000, '壹拾万元整'],
  [100000000, '壹亿元整'],
  ['1.05', '壹元伍分'],
  [0.5, '伍角'],
  [1.23456, '壹元贰角叁分肆厘伍毫'],
  [-5.5, '负伍元伍角'],
  [1e-7, '零元整'],
  ['abc', '零元整'],
  ['', ''],
  [1e16, ''],
])('%j in capitals is %j', (amount, text) => {
  expect(convertCurrency(amount)).toBe(text)
})
