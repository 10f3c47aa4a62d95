import { expect, test } from 'vitest'
import { formTotal, MOVEMENT, type WarehouseOrderItem } from './warehouse'

const { inbound, outbound } = MOVEMENT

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
