/*
 * Checks that rare characters are named once each, and common ones never.
 */
import { expect, test } from 'vitest'
import { writeByHand } from './papers'

test.each([
  ['孙晓 Sun 😀', ''],
  ['孙𬭎，𬭎和𠮷', '文件中如缺少“𬭎𠮷”，请手写补上'],
])('whoever opens a paper with %s is told: %s', (text, hint) => {
  expect(writeByHand(text)).toBe(hint)
})
