import { expect, test, vi } from 'vitest'
import { usePagedList } from './usePagedList'
import { useTicks } from './useTicks'

async function tickedList() {
  const list = usePagedList(
    async ({ pageNum }) => ({
      code: 200,
      total: 4,
      rows: (pageNum === 1 ? [9, 8, 7] : [6]).map((id) => ({ id })),
    }),
    { manual: true },
  )
  const say = vi.fn()
  const ticks = useTicks(list, { checks: (row) => [[row.id !== 8, '不可选']], say })
  await list.reload()
  ticks.toggleChoosing()
  for (const id of [7, 8, 9]) ticks.toggle({ id })
  return { list, ticks, say }
}

test("ticks follow the list's order, spare refused rows and outlast the next page", async () => {
  const { list, ticks, say } = await tickedList()
  await list.more()
  expect(ticks.ids).toEqual([9, 7])
  expect(say).toHaveBeenCalledExactlyOnceWith('不可选')
  ticks.toggle({ id: 9 })
  expect(ticks.ids).toEqual([7])
})

test('a reload clears the ticks, and the choosing goes on', async () => {
  const { list, ticks } = await tickedList()
  await list.reload()
  expect(ticks).toMatchObject({ ids: [], choosing: true })
})

test('ending the choosing clears the ticks', async () => {
  const { ticks } = await tickedList()
  ticks.toggleChoosing()
  expect(ticks).toMatchObject({ ids: [], choosing: false })
})
