/*
 * Checks how a warehouse row's form total depends on its direction and on missing terms, and how a
 * negative figure is reported.
 */
import { expect, test } from 'vitest'
import { firstFailure } from './check'
import { figuresChecks, formTotal, MOVEMENT, type WarehouseOrderItem } from './warehouse'

const { inbound, outbound } = MOVEMENT

// The fee of 15 counts only outbound: 2 × 100 + 15 = 215. An empty price counts as 0, while a null
// one keeps the stored 88.00.
test.each<[number, Partial<WarehouseOrderItem>, string]>([
  [inbound, { changeWeight: '1.005', unitPrice: '1' }, '1.01'],
  [inbound, { changeWeight: '0.125', unitPrice: 1 }, '0.13'],
  [inbound, { changeWeight: 2, unitPrice: '' }, '0.00'],
  [inbound, { changeWeight: 2, unitPrice: 100, endStockWeight: 15 }, '200.00'],
  [outbound, { changeWeight: 2, unitPrice: 100, endStockWeight: 15 }, '215.00'],
  [outbound, { changeWeight: 2, unitPrice: null, endStockWeight: 15 }, '88.00'],
])('a row of type %i with %o, stored at 88.00, comes to %s', (type, terms, total) => {
  expect(formTotal({ ...terms, totalPrice: '88.00' } as WarehouseOrderItem, type)).toBe(total)
})

test('a negative figure is named with its row', () => {
  const row = { changeWeight: '1', unitPrice: '100', endStockWeight: 0 }
  const check = (...rows: (typeof row)[]) => firstFailure(figuresChecks(rows, outbound))
  // The row number appears only when there are several rows, so the single row below gets the bare
  // message.
  expect(check(row, { ...row, unitPrice: '-1' })).toBe('第2个产品的单价不能小于0')
  expect(check({ ...row, changeWeight: '-1' })).toBe('重量不能小于0')
  expect(check(row)).toBeUndefined()
})
