/*
 * Checks that line prices and amounts come out to the exact cent, that an order rounds its price
 * first, and that totals add amounts already rounded.
 */
import { expect, test } from 'vitest'
import { salesFigures, salesTotals, withSalesFigures } from './sales-line'
import { orderLineFigures } from './sales-order'

/**
 * The price parts go in the order basic, trim, freight, interest; an omitted one is undefined and
 * counts as 0.
 */
const terms = (statementWeight: string | number, ...parts: (string | number | null)[]) => ({
  statementWeight,
  statementBasicprice: parts[0],
  statementTrimprice: parts[1],
  statementFreight: parts[2],
  statementInterest: parts[3],
})

test.each([
  ['half a cent that floating point loses', terms(10.245, 3736, -20, 85), 3801, 38941.25],
  ['the same at a small price', terms('1.005', '8', '1', '0', '0'), 9, 9.05],
  ['a price with three decimals', terms(10.245, 3736, -20, 85, 12.345), 3813.345, 39067.72],
  ['parts that floating point adds badly', terms(1, 0.7, 0.1), 0.8, 0.8],
  ['figures that are still being typed', terms('12.', '.5', '-', '', null), 0.5, 6],
])('a line with %s', (_, line, statementPrice, statementTotalPrice) => {
  expect(salesFigures(line)).toEqual({ statementPrice, statementTotalPrice })
})

test('an order rounds its price before it multiplies', () => {
  // 3736.004 becomes 3736 before the multiplication; unrounded, 100 tonnes would come to
  // 373600.40.
  expect(orderLineFigures(terms(100, 3736.004, 0, 0)).statementTotalPrice).toBe(373600)
})

test('a total adds the rounded amounts', () => {
  const lines = [terms(10.245, 3801), terms(18.263, 4060.5), terms(31.815, 3801)]
  // 38941.25 + 74156.91 + 120928.82; rounding only the final sum would give 234026.97.
  expect(salesTotals(lines.map(withSalesFigures))).toEqual({
    totalWeight: 60.323,
    totalPrice: 234026.98,
  })
})
