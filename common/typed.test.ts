/*
 * Runs numbers as typed or pasted through their readers and compares the resulting text exactly.
 */
import { expect, test } from 'vitest'
import { plainTaxNumber } from './company'
import { idNumber, onlyDigits, telephone } from './typed'

// Text that is no mobile number once stripped, such as one with 转8 or only ten digits, keeps its
// gaps and hyphens.
test.each([
  [telephone, '137-0000-5500', '13700005500'],
  [telephone, '+86 137 0000 5500', '13700005500'],
  [telephone, '\u202d1370000５５００\u202c', '13700005500'],
  [telephone, '021-5888 0000转8', '021-5888 0000转8'],
  [telephone, '13700005500/13800001111', '13700005500/13800001111'],
  [telephone, '1370000abc5500', '13700005500'],
  [telephone, '137 0000 550', '137 0000 550'],
  [idNumber, '320102 19850505 123x', '32010219850505123X'],
  [onlyDigits, '６２２２ 0210-0110', '622202100110'],
  [plainTaxNumber, '９１31 0113 ma1k', '91310113MA1K'],
])('%o reads "%s" as "%s"', (read, typed, number) => {
  expect(read(typed)).toBe(number)
})
