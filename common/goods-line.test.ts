/*
 * Pins down how a goods line gets its amounts and how a document adds them up. The table covers
 * text and number input, empty charges, an adjustment and rounding to the cent.
 */
import { expect, test } from 'vitest'
import { documentTotals, lineFigures, withFigures } from './goods-line'

test.each([
  [{ preWeight: '10', unitPrice: '50', sdjustPrice: '-100' }, { totalPrice: 400 }],
  [{ preWeight: 10, unitPrice: 50, sdjustPrice: '', freight: null }, { totalPrice: 500 }],
  [{ preWeight: 1.5, unitPrice: 133.333 }, { totalPrice: 200 }],
  [{ preWeight: 2.5, unitPrice: 99.99 }, { totalPrice: 249.98 }],
  // In doubles, the product lies just below 70332.025.
  [{ preWeight: 18.631, unitPrice: 3775 }, { totalPrice: 70332.03 }],
  [
    { preWeight: '2', unitPrice: '400', freight: '30', sundryCharges: '5' },
    { totalPrice: 800, fsuunitPrice: 435, freightTotal: 60, sundryTotalCharges: 10 },
  ],
])('the figures of %o', (line, figures) => {
  expect(lineFigures(line)).toMatchObject(figures)
})

test('a document adds the rounded line figures', () => {
  const line = { preWeight: 1.005, unitPrice: 1, freight: 0.1, sundryCharges: 0.2 }
  // Each line rounds 1.005 to 1.01 before adding, hence 2.02; the raw sum would be 2.01. The
  // weight is added unrounded.
  expect(documentTotals([line, line])).toEqual({
    totalWeight: 2.01,
    totalMoney: 2.02,
    carrierPrice: 0.2,
    sunderyPrice: 0.4,
    totalTotalPrice: 2.62,
  })
})

test.each([0, '0', '', null])(
  'a line priced at %j loses its total and counts nowhere',
  (unitPrice) => {
    const line = { preWeight: 5, unitPrice, freight: 30, totalPrice: 900 }
    // The stored total of 900 must not survive, and the freight becomes null although 5 times 30
    // could be worked out.
    expect(withFigures(line)).toMatchObject({ totalPrice: 0, freightTotal: null })
    expect(documentTotals([line])).toEqual(documentTotals([]))
  },
)
