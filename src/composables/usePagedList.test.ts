/*
 * Drives a paged list against two kinds of source. `listOnHold` keeps calls open until the test
 * answers them, which fixes the order of replies and lets one come late. The other tests serve
 * pages from an array that changes between reads, so that rows move, vanish or count twice. The
 * list asks for page 1 by itself when it is created, so a test can answer before it calls `more`.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { ListQuery } from '@common/protocol'
import { usePagedList, type ListSource } from './usePagedList'

vi.mock('@/kit/page')

type Row = { id: number }
type Reply = Awaited<ReturnType<ListSource<Row>>>

const page = (total: number, ...ids: number[]) => ({
  code: 200,
  total,
  rows: ids.map((id) => ({ id })),
})

/** A list whose calls wait until the test answers them. */
function listOnHold() {
  const calls: { query: ListQuery; answer(reply: Reply): void }[] = []
  const list = usePagedList<Row>((query) => new Promise((answer) => calls.push({ query, answer })))
  return {
    list,
    calls,
    ids: () => list.rows.map((row) => row.id),
    pagesAsked: () => calls.map((call) => call.query.pageNum),
    // Answers the newest call unless given another, and resolves once the list has had time to
    // take the reply.
    answer: (reply: Reply, call = calls.at(-1)!) => (call.answer(reply), flushPromises()),
  }
}

test('asks for one page at a time, again for one that failed, and for none past the end', async () => {
  const { list, ids, pagesAsked, answer } = listOnHold()
  for (const reply of [page(3, 1, 2), { code: 500, msg: '繁忙' }, page(3, 3)]) {
    // This call comes while a page is still under way and must be ignored. The one after the
    // answer asks for the next page, or for page 2 again after the 500.
    list.more()
    await answer(reply)
    list.more()
  }
  expect(pagesAsked()).toEqual([1, 2, 2])
  expect([ids(), list.state]).toEqual([[1, 2, 3], 'noMore'])
})

test('a search starts at page 1, and the late page of the old rows is dropped', async () => {
  const { list, calls, ids, answer } = listOnHold()
  await answer(page(4, 1, 2))
  list.more()
  list.search({ status: 5 })
  await answer(page(1, 9))
  await answer(page(4, 3, 4), calls[1])
  expect(calls[2].query).toMatchObject({ status: 5, pageNum: 1 })
  expect(ids()).toEqual([9])
})

test('a row that a new record pushes onto the next page shows once, as it is now, and the list ends', async () => {
  const { list, ids, answer } = listOnHold()
  // The new record raises the total to 4 and moves row 2 from page 1 to page 2. The list then
  // knows 3 rows of 4, so it asks for a third page, and that one being empty ends it.
  const next = page(4, 2, 3)
  for (const reply of [page(3, 1, 2), next, page(4)]) {
    await answer(reply)
    list.more()
  }
  expect([ids(), list.state]).toEqual([[1, 2, 3], 'noMore'])
  expect(list.rows[1]).toBe(next.rows[0])
})

test('without a total it reads on until a page brings nothing new', async () => {
  const row = (name: string) => ({ name }) as unknown as Row
  const { list, pagesAsked, answer } = listOnHold()
  // These rows have no id, so B and C must be recognised by their content. The third page holds
  // just C, which is nothing new.
  for (const names of ['AB', 'BC', 'C']) {
    await answer({ code: 200, rows: [...names].map(row) })
    list.more()
  }
  expect(list.rows).toEqual([...'ABC'].map(row))
  expect([pagesAsked(), list.state]).toEqual([[1, 2, 3], 'noMore'])
})

test('a reload brings as many rows as there were, and reading goes on behind them', async () => {
  const stored = Array.from({ length: 400 }, (_, at) => ({ id: at + 1 }))
  const asked: string[] = []
  const list = usePagedList<Row>(async ({ pageNum, pageSize }) => {
    const [size, end] = [Number(pageSize), Number(pageNum) * Number(pageSize)]
    asked.push(`${pageNum} of ${size}`)
    return {
      code: 200,
      total: stored.length,
      rows: stored.slice(end - size, end).map((row) => ({ ...row })),
    }
  })
  await flushPromises()
  while (list.rows.length < 130) await list.more()
  const shown = list.rows
  asked.length = 0

  stored[3] = { id: 999 }
  await list.reload()
  await list.more()
  // The 130 rows on screen take two pages of 100, which bring 200 rows. In pages of 10, the next
  // one is 200 / 10 + 1 = 21.
  expect(asked).toEqual(['1 of 100', '2 of 100', '21 of 10'])
  expect(list.rows).toEqual(stored.slice(0, 210))
  // The source copies its rows at each read, so an unchanged row has to keep the object that it
  // had before.
  expect(list.rows[4]).toBe(shown[4])
})

test('ends with all rows where one counts twice and pages past the end repeat the last', async () => {
  const stored = [...Array.from({ length: 250 }, (_, at) => at), 20]
  let calls = 0
  const list = usePagedList<Row>(async ({ pageNum, pageSize }) => {
    // Pages past the end are never empty here, so a list that waited for an empty one would keep
    // `readAll` going.
    if (++calls > 50) throw 'asked for ever'
    const size = Number(pageSize)
    const end = Math.min(Number(pageNum), Math.ceil(stored.length / size)) * size
    return page(stored.length, ...stored.slice(end - size, end))
  })
  const readAll = async () => {
    while (list.state === 'more') await list.more()
    return [list.rows.length, list.state]
  }
  await flushPromises()
  const added = Array.from({ length: 10 }, (_, at) => 1000 + at)
  // Ten rows in front push 0 to 9 onto page 2, which brings nothing new and yet must not end the
  // list. Of the 261 entries it shows 0 to 249, since 20 stands there twice and the added ones lie
  // before the place it had reached.
  stored.unshift(...added)
  expect(await readAll()).toEqual([250, 'noMore'])

  // Removes the ten added rows and row 0. Of the 250 entries left, 20 still counts twice, so 249
  // differ.
  stored.splice(0, 11)
  await list.reload()
  expect(await readAll()).toEqual([249, 'noMore'])
})

// In the first case the total falls from 50 to 47. In the second, page 2 tells 50 - 10 = 40 and
// page 3 tells 30 although no row has gone; if page 3 started another round, the list would never
// get further.
test.each([
  ['rows have gone', 3, () => 0],
  ['the service counts from there', 0, (before: number) => before],
])('a later page that tells fewer, as %s, has the list read again once', async (_, gone, left) => {
  const stored = Array.from({ length: 50 }, (_, at) => ({ id: at + 1 }))
  const pages: unknown[] = []
  const list = usePagedList<Row>(async ({ pageNum, pageSize }) => {
    const size = Number(pageSize)
    const start = (Number(pageNum) - 1) * size
    pages.push(pageNum)
    return {
      code: 200,
      total: stored.length - left(start),
      rows: stored.slice(start, start + size),
    }
  })
  await flushPromises()
  stored.splice(0, gone)
  for (let times = 0; times < 2; times++) {
    await list.more()
    await flushPromises()
  }
  expect(pages).toEqual([1, 2, 1, 3])
  expect(list.rows).toEqual(stored.slice(0, 30))
})

test('a failed reload keeps the rows and says why', async () => {
  const { list, ids, answer } = listOnHold()
  // A bare array, without code or total, is a good reply too.
  await answer([{ id: 1 }])
  list.reload()
  await answer({ code: 403, msg: '请先选择企业' })
  expect([ids(), list.state, list.failure]).toEqual([[1], 'failed', '请先选择企业'])
})

// Codes 0 and 201 count as success like 200, and null rows as an empty list. A 500 with no rows
// must not pass for a list that has ended.
test.each<[Reply, string, number[]]>([
  [{ code: 200, rows: null, total: 0 }, 'noMore', []],
  [{ code: 0, rows: [], total: 0 }, 'noMore', []],
  [{ code: 201, rows: [{ id: 1 }], total: 1 }, 'noMore', [1]],
  [{ code: 500, rows: [], total: 0 }, 'failed', []],
])('the reply %j leaves it at %s', async (reply, state, rows) => {
  const { list, ids, answer } = listOnHold()
  await answer(reply)
  expect([list.state, ids()]).toEqual([state, rows])
})
