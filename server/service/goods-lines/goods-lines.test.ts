/*
 * Exercises goods lines on an order kind made up for these tests, registered with `defineLines` as
 * a real owner would be. Saving calls `parseLines` and `lines.save` directly, while listing and
 * deleting go through the routes, which find the owner by `TYPE`. Between them the tests cover
 * order and totals, the fate of line ids, access and the wording of refusals.
 */
import { expect, test } from 'vitest'
import { documentTotals } from '@common/goods-line'
import { defineFlow } from '../core/flow'
import { FirmKind } from '../core/kind'
import { testService } from '../testing'
import { chargedLine, parseLines, type LineOf } from './fields'
import { defineLines } from './lines'

const { trader, supplierTrader } = await testService()

/**
 * Must differ from the type of every other owner, or `defineLines` throws.
 */
const TYPE = 99
const orders = new FirmKind<{ status: number; totalMoney?: number }>('test-order', {
  label: '订单',
})
/**
 * Only status 1 allows editing, so an order created with 2 is locked from the start.
 */
const flow = defineFlow(orders, { edit: { from: [1] } })
const lines = defineLines(orders, {
  type: TYPE,
  // Asked when a line is deleted, not by `lines.save`; that is why a locked order below can still
  // be given a line.
  checkEditable: (call, order) => flow.check(call, order, 'edit'),
  totals: (rows: LineOf<typeof chargedLine>[]) => documentTotals(rows),
})

const newOrder = (status = 1) => orders.create(trader.call, { status })
const save = (order: { id: number }, itemList: object[]) =>
  lines.save(trader.call, order, parseLines(chargedLine, { itemList }))
const listOf = ({ id }: { id: number }, actor = trader) =>
  actor.get('/steel/steel/goodsitem/list', { bissinessId: id, bissinessType: TYPE })
const remove = ({ id }: { id: number }, actor = trader) => actor.del(`/steel/steel/goodsitem/${id}`)
/**
 * At a price of 100, the expected money is easy to read off: 2 tonnes make 200.
 */
const tonnes = (preWeight: number) => ({ preWeight, unitPrice: 100 })

test('many lines keep their order, and add up to the cent as on the form', async () => {
  // Fractions of a tonne and odd prices force rounding on many lines. The sent `totalPrice` of 1
  // is wrong on purpose and must be replaced.
  const typed = Array.from({ length: 500 }, (_, at) => ({
    remark: String(at),
    preWeight: (0.005 + at * 0.137).toFixed(3),
    unitPrice: (3333.33 + at * 0.07).toFixed(2),
    freight: '33.35',
    sdjustPrice: at % 3 ? '' : '-0.1',
    totalPrice: 1,
  }))
  const order = save(newOrder(), typed)
  const stored: { remark: string; totalPrice: number }[] = await listOf(order)

  expect(stored.map((line) => line.remark)).toEqual(typed.map((line) => line.remark))
  expect(order).toMatchObject(documentTotals(typed))
  // Added up in whole cents, so that 500 additions of fractions cannot drift away from the stored
  // total.
  const cents = stored.reduce((total, line) => total + Math.round(line.totalPrice * 100), 0)
  expect(order.totalMoney).toBe(cents / 100)
})

test('a save keeps the ids of its own lines only, each once, and drops the lines left out', async () => {
  const other = save(newOrder(), [tonnes(9)])
  const order = save(newOrder(), [tonnes(1), tonnes(2)])
  const [foreign] = await listOf(other)
  const [, kept] = await listOf(order)

  // The repeated line is caught while parsing, before the save begins, so the order still has both
  // its lines afterwards.
  expect(() => save(order, [{ ...kept, preWeight: 3 }, tonnes(5), kept])).toThrow(
    '第3个产品：与前面的重复',
  )
  // The foreign line's id is not among this order's own, so it is stored as a new line. The line
  // of 1 tonne is left out and therefore dropped.
  save(order, [
    { ...kept, preWeight: 3 },
    { ...foreign, preWeight: 4 },
  ])

  const stored = await listOf(order)
  expect(stored).toMatchObject([{ id: kept.id, preWeight: 3 }, tonnes(4)])
  // The order it was copied from keeps its line unchanged.
  expect(await listOf(other)).toEqual([foreign])
})

test('deleting a line refreshes the totals of its owner, and a colleague reads that it is gone', async () => {
  const order = save(newOrder(), [tonnes(1), tonnes(2)])
  const [line] = await listOf(order)
  await remove(line)
  // Deleting it again is answered with what became of the line, from the note left at the first
  // deletion.
  await expect(remove(line)).rejects.toThrow('已被删除')
  expect(orders.get(trader.call, order.id)).toMatchObject({ totalWeight: 2, totalMoney: 200 })
})

test('lines are out of reach for other firms, and once their owner is locked', async () => {
  const order = save(newOrder(2), [tonnes(1)])
  const [line] = await listOf(order)
  await expect(listOf(order, supplierTrader)).rejects.toThrow('无权查看')
  // The order is locked as well, but ownership is checked first, so another firm does not learn
  // its status.
  await expect(remove(line, supplierTrader)).rejects.toThrow('无权查看')
  await expect(remove(line)).rejects.toThrow('状态已变动')
})

// The last case has 1e5 tonnes at 1e9 each, 1e14 in all, and is refused for its amount.
test.each([
  [tonnes(-1), '重量不能小于0'],
  [{ preWeight: '1吨' }, '重量须为数字'],
  [{ preWeight: 1e5, unitPrice: 1e9 }, '金额过大'],
])('%o is refused', (line, message) => {
  expect(() => save(newOrder(), [line])).toThrow(message)
})

test('a refusal names the field and, among several lines, the line', () => {
  // Hands `expect` a function, since `toThrow` has to make the call itself.
  const saving = (...lines: object[]) => expect(() => save(newOrder(), lines))
  // A line on its own is not numbered; among several, counting starts at 1.
  saving({ ...tonnes(1), unitPrice: 'many' }).toThrow(/^单价须为数字/)
  saving(tonnes(1), tonnes(-1)).toThrow(/^第2个产品的重量不能小于0/)
  saving(tonnes(1), tonnes(1e7)).toThrow(/^第2个产品：重量不能超过/)
})
