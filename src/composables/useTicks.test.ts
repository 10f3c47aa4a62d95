/*
 * Ticks rows of a paged list and checks what becomes of the ticks on paging, reloading and ending
 * the choosing. The helper also hands out the refused ids and the first page's array, which a test
 * changes to decide what its next reload brings.
 */
import { expect, test, vi } from 'vitest'
import { usePagedList } from './usePagedList'
import { useTicks } from './useTicks'

async function tickedList() {
  const refused = new Set([8])
  const firstPage = [9, 8, 7]
  const list = usePagedList(
    async ({ pageNum }) => ({
      code: 200,
      total: 4,
      rows: (pageNum === 1 ? firstPage : [6]).map((id) => ({ id })),
    }),
    { manual: true },
  )
  const say = vi.fn()
  const ticks = useTicks(list, { checks: (row) => [[!refused.has(row.id), '不可选']], say })
  await list.reload()
  ticks.toggleChoosing()
  // Tapped from 7 up, so `[9, 7]` can only come from the list's order; 8 is refused.
  for (const id of [7, 8, 9]) ticks.toggle({ id })
  return { list, ticks, say, refused, firstPage }
}

test("ticks follow the list's order, spare refused rows and outlast the next page", async () => {
  const { list, ticks, say } = await tickedList()
  await list.more()
  expect(ticks.ids).toEqual([9, 7])
  expect(say).toHaveBeenCalledExactlyOnceWith('不可选')
  ticks.toggle({ id: 9 })
  expect(ticks.ids).toEqual([7])
})

test('a tick outlasts a reload, but not its row, nor a check that no longer holds', async () => {
  const { list, ticks, refused, firstPage } = await tickedList()
  await list.reload()
  expect(ticks).toMatchObject({ ids: [9, 7], choosing: true })
  // 9 is still among the rows, and loses its tick because the reload runs the check again.
  refused.add(9)
  await list.reload()
  expect(ticks.ids).toEqual([7])
  refused.clear()
  // This takes out 7. It is back with the second reload, but its tick went with the first.
  firstPage.pop()
  await list.reload()
  firstPage.push(7)
  await list.reload()
  expect(ticks.ids).toEqual([])
})

test('ending the choosing clears the ticks', async () => {
  const { ticks } = await tickedList()
  ticks.toggleChoosing()
  expect(ticks).toMatchObject({ ids: [], choosing: false })
})
