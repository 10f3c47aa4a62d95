/*
 * Checks the money figures of several kinds of record against a second calculation in whole
 * numbers. Each round draws a weight, a price and a fee in thousandths as bigints, so their
 * products are exact millionths of a yuan. The modules get the same amounts as decimal text, and
 * `cents` rounds the expected results.
 */
import { expect, test } from 'vitest'
import { lineValue } from './credit'
import { lineFigures } from './goods-line'
import { changePurchasePrice, type PricingLine } from './priced-line'
import { salesFigures } from './sales-line'
import { orderLineFigures } from './sales-order'
import { rowTotal } from './warehouse'

const LINES = 3000

let seed = 1
/** A whole number below `limit`, the same ones in every run. */
function below(limit: number) {
  // The product stays below about 1.04e14, which a double holds exactly, so the sequence repeats
  // without rounding errors.
  seed = (seed * 48_271) % 2_147_483_647
  return seed % limit
}

/** `units` of a thousandth, as a form sends them. */
const thousandths = (units: bigint) => String(Number(units) / 1000)

/** Millionths of a yuan, rounded to the cent in whole numbers: halves go up. */
const cents = (millionths: bigint) => {
  const raised = millionths + 5000n
  // Bigint division cuts towards zero, so a negative number with a remainder needs one less:
  // -12,345 is raised to -7,345, which gives -1 and thus -0.01.
  const low = raised / 10_000n - (raised < 0n && raised % 10_000n ? 1n : 0n)
  return Number(low) / 100
}

test(`${LINES} random lines are right to the cent, on every kind of record`, () => {
  for (let count = 0; count < LINES; count++) {
    const weight = BigInt(1 + below(200_000))
    // Prices with three, two, one and no decimals.
    const unit = 10n ** BigInt(below(4))
    const price = BigInt(1 + below(9_000_000 / Number(unit))) * unit
    const fee = BigInt(below(1000)) * 10n
    const value = weight * price

    const terms = { preWeight: thousandths(weight), unitPrice: thousandths(price) }
    const figures = lineFigures({ ...terms, freight: thousandths(fee), sdjustPrice: -0.05 })
    // The fee is added to the base price and taken off again by the trim, so the bill must equal
    // the plain value.
    const billed = salesFigures({
      statementWeight: terms.preWeight,
      statementBasicprice: thousandths(price + fee),
      statementTrimprice: thousandths(-fee),
    })
    // The price is cut to whole cents here, 1,239 thousandths to 1,230, and likewise in the
    // expectation.
    const sold = orderLineFigures({
      statementWeight: terms.preWeight,
      statementBasicprice: thousandths(price - (price % 10n)),
    })
    const stored = { changeWeight: terms.preWeight, unitPrice: terms.unitPrice }
    const priced = {
      weight: terms.preWeight,
      selfLiftPrice: terms.unitPrice,
      netPrice: 0,
      rate: 0,
      steelContractPricing: [],
    } as unknown as PricingLine
    changePurchasePrice(priced)

    // The 50,000 millionths are the adjustment of -0.05; with selling prices of 0, the profit is
    // the whole cost, negated.
    expect({
      ordered: figures.totalPrice,
      freight: figures.freightTotal,
      owed: lineValue(terms),
      billed: billed.statementTotalPrice,
      sold: sold.statementTotalPrice,
      stored: Number(rowTotal(stored)),
      loss: Number(priced.netProfitPrice),
    }).toEqual({
      ordered: cents(value - 50_000n),
      freight: cents(weight * fee),
      owed: cents(value),
      billed: cents(value),
      sold: cents(weight * (price - (price % 10n))),
      stored: cents(value),
      loss: cents(-value),
    })
  }
})
