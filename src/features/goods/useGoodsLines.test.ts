/*
 * Tests the goods lines of a form on a plain reactive array, with the delete call and the question
 * to the user mocked. The first test follows a picked item through typing to its figures and
 * totals. The table then removes one line under varying options and replies, and compares the
 * calls made, the lines left and the notices given.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import type { GoodsItem } from '@common/goods-line'
import { delGoodsitem } from '@/api/goodsitem'
import { confirm } from '@/kit/feedback'
import { useGoodsLines } from './useGoodsLines'

vi.mock('@/api/goodsitem')
vi.mock('@/kit/feedback')

test('a picked item becomes a line that counts once weight and price are typed', () => {
  const lines = reactive<GoodsItem[]>([])
  const { add, priced, totals } = useGoodsLines(() => lines, { question: {}, moreOf: () => ({}) })
  add({
    id: 7,
    goodsCate: '盘螺',
    goodsMaterial: 'HRB400',
    goodsSpec: 'Φ8',
    projectId: 3,
    createTime: '',
  })
  lines[0].preWeight = '1.5'
  // A weight without a price doesn't count yet, so the total stays 0 and not 1.5.
  expect(totals.value.totalWeight).toBe(0)
  lines[0].unitPrice = '133.333'
  // 1.5 × 133.333 is 199.9995, which rounds to 200. The item's own id 7 becomes `goodsSkuId`,
  // while `id` stays null because the line is not stored.
  expect(priced.value).toMatchObject([{ id: null, goodsSkuId: 7, totalPrice: 200 }])
  expect(totals.value).toMatchObject({ totalWeight: 1.5, totalMoney: 200 })
})

// The service is called just where the line has an id, `deleteAtOnce` is set and the user agrees.
// A reply of 500 keeps the line.
test.each([
  { id: 5, deleteAtOnce: true, agrees: true, code: 200, calls: 1, left: 0 },
  { id: 5, deleteAtOnce: true, agrees: true, code: 500, calls: 1, left: 1 },
  { id: 5, deleteAtOnce: true, agrees: false, code: 200, calls: 0, left: 1 },
  { id: 5, deleteAtOnce: false, agrees: true, code: 200, calls: 0, left: 0 },
  { id: null, deleteAtOnce: true, agrees: true, code: 200, calls: 0, left: 0 },
])('removing a line: %o', async ({ id, deleteAtOnce, agrees, code, calls, left }) => {
  vi.mocked(confirm).mockResolvedValue(agrees)
  // The mock is shared by all rows of the table, so its count of calls has to start anew in each.
  vi.mocked(delGoodsitem).mockReset().mockResolvedValue({ code, msg: '', data: null })
  const lines = reactive([{ id } as GoodsItem])
  const onRemoved = vi.fn()

  await useGoodsLines(() => lines, {
    question: {},
    deleteAtOnce,
    onRemoved,
    moreOf: () => ({}),
  }).remove(lines[0])

  expect(delGoodsitem).toHaveBeenCalledTimes(calls)
  expect(lines).toHaveLength(left)
  // `left` is 0 or 1, so this expects one notice for a line that went and none for one that
  // stayed.
  expect(onRemoved).toHaveBeenCalledTimes(1 - left)
})
