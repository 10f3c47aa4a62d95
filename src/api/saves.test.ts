import { expect, test } from 'vitest'
import { noteSaves, savesFor } from './saves'

test('a call takes along what its page has seen of the records read, and of the row that it names', () => {
  const seen = { records: {}, rows: {} }
  noteSaves(seen, { saves: { 1: 'a' } })
  const list = { rows: [], saves: { 2: 'b', 3: 'c' } }
  noteSaves(seen, list)
  expect(savesFor('/x', undefined, seen)).toEqual({ 1: 'a' })
  expect(savesFor('/x', { id: 2 }, seen)).toEqual({ 1: 'a', 2: 'b' })
  expect(savesFor('/x', { planId: 2 }, seen)).toEqual({ 1: 'a', 2: 'b' })
  expect(savesFor('/x/2,3', undefined, seen)).toEqual({ 1: 'a', 2: 'b', 3: 'c' })

  // Saved from its row, and then listed again after a colleague's save.
  noteSaves(seen, { saves: { 2: 'own' } })
  noteSaves(seen, { ...list, saves: { 2: 'theirs' } })
  expect(savesFor('/x', [{ id: '2' }], seen)).toEqual({ 1: 'a', 2: 'theirs' })
})
