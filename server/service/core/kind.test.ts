/*
 * Runs record kinds against an in-memory store, to check what their queries read, when an update
 * counts as a change, and how expiry works in batches. The cases share one store and one context,
 * so records stay from test to test. The kinds are declared once, as the module loads, and the
 * last test relies on that.
 */
import { expect, test, vi } from 'vitest'
import { readSettings } from '../../settings'
import { checkDictionaries } from './area'
import type { Context } from './call'
import { Kind, type Stored } from './kind'
import type { Order, Query } from './query'
import { Store } from './store'
import { HOUR } from './time'

type Entry = {
  firmId: number
  bookId: number
  page: number
  isEven?: boolean
  note?: string | null
  marks?: { colour?: string | null; size?: number }[]
}

/**
 * `bookId` alone is ordered by time; the pairs serve queries that order by `page` or `id`.
 */
const entries = new Kind<Entry>('entry', {
  label: '条目',
  indexes: ['bookId', ['bookId', 'page'], ['isEven', 'id']],
  computed: ({ page }) => ({ isEven: page % 2 === 0 }),
})

const tickets = new Kind<{ holder: string }>('ticket', { label: '票', indexes: ['holder'] })

const store = new Store(':memory:')
/**
 * With no areas, no follower runs when a record is stored.
 */
const context: Context = { store, settings: readSettings({}), areas: [], notify() {} }
const ids = [10, 9, 2, 11].map((page) => entries.insert(context, { firmId: 1, bookId: 7, page }).id)
entries.insert(context, { firmId: 1, bookId: 8, page: 3 })

// `'7'` finds the number 7 because fields are compared as text. The last case starts after the id
// of page 9, so of the odd pages it finds 11, and 3 from the other book.
test.each<[Query<Stored<Entry>>, Order<'page' | 'id'>, number[]]>([
  [{ bookId: '7' }, {}, [10, 9, 2, 11]],
  [{ bookId: 7, eitherFirm: 1 }, { descending: true, limit: 2 }, [11, 2]],
  [{ bookId: 7, page: { below: 11 } }, { by: 'page', descending: true, limit: 2 }, [10, 9]],
  [{ isEven: false, firm: 1, id: { above: ids[1] } }, { by: 'id' }, [11, 3]],
])('%j in the order %j is read along an index, with no sorting', (query, order, pages) => {
  const prepared = vi.spyOn(store, 'sql')
  expect(entries.all(context, query, order).map(({ page }) => page)).toEqual(pages)

  // Taken before the next `store.sql`, which goes through the same spy and would become the last
  // call.
  const [text] = prepared.mock.lastCall!
  const blanks = text.match(/\?/g)!.map(() => 1)
  const plan = JSON.stringify(store.sql(`EXPLAIN QUERY PLAN ${text}`).all(...blanks))
  expect(plan).toMatch(/SEARCH records USING INDEX entry by/)
  // SQLite reports SCAN when it walks through all rows, and a temporary B-TREE when it has to
  // sort.
  expect(plan).not.toMatch(/SCAN|B-TREE/)
})

// Only null or an empty text equals a field that was never stored, at any depth. A stored null
// that is dropped differs, since the new JSON lacks the field.
test.each<[string, Partial<Entry>, Partial<Entry>, boolean]>([
  ['a new field that is empty', { marks: [{}] }, { note: '', marks: [{ colour: null }] }, false],
  ['a new field that is 0', { marks: [{}] }, { marks: [{ size: 0 }] }, true],
  ['a field that is emptied', { note: '旧' }, { note: '' }, true],
  ['a field that is dropped', { note: null }, { note: undefined }, true],
  ['an entry that is empty', { marks: [] }, { marks: [{}] }, true],
])('%s: from %j to %j counts as a change: %s', (_, before, changes, isChange) => {
  const entry = entries.insert(context, { firmId: 2, bookId: 9, page: 1, ...before })
  expect(store.isChangedBy(() => entries.update(context, entry, changes))).toBe(isChange)
})

test('of many expired records some go with each call, and none counts', () => {
  for (let at = 0; at < 600; at++) tickets.insert(context, { holder: '甲' })
  // A negative age puts the limit an hour ahead, so tickets made just now are already too old.
  const inAnHour = -HOUR
  const from = tickets.expire(context, inAnHour)
  // One call deletes at most 500, so 600 leave 100. Those are still stored, but a query `from` the
  // answered time passes over them.
  expect(tickets.count(context)).toBe(100)
  expect(tickets.first(context, { holder: '甲', from })).toBeUndefined()
  tickets.expire(context, inAnHour)
  expect(tickets.count(context)).toBe(0)
})

test('the name of a kind or a dictionary cannot be given twice', () => {
  expect(() => new Kind('entry', { label: '条目' })).toThrow('entry')
  const area = { name: 'books', routes: [], dictionaries: { book_status: [] } }
  expect(() => checkDictionaries([area, area])).toThrow('book_status')
})
