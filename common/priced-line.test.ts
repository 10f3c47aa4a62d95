/*
 * Runs the entry handlers and totals of `priced-line.ts` on a small sample line and compares the
 * amounts, days and refusals they leave behind. `priced` builds a fresh line per call and computes
 * it once, so each case starts from consistent figures and then edits a period the way a form
 * would. The handlers change the line in place, so later expectations read the same objects.
 * `faultOf` adds the form's checks where a test asks whether the result would be accepted.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { firstFailure } from './check'
import { pricedLineChecks } from './price-check'
import {
  blockTotals,
  changeCollectionMoney,
  changeCollectionTime,
  changeContractDays,
  changeContractProportion,
  changePurchasePrice,
  changePurchaseTime,
  deleteRow,
  draftTotals,
  periodAdd,
  pricedContent,
  recompute,
  type PricingLine,
} from './priced-line'

// Months count from 0, so today is 20 February 2024. At 23:30 local time, a day taken in UTC would
// already be the 21st west of Greenwich.
beforeEach(() => void vi.setSystemTime(new Date(2024, 1, 20, 23, 30)))
afterEach(() => void vi.useRealTimers())

/** Two tonnes bought for 620 and settled for 690, half of it after 30 days and half after 60. */
function priced(changes: Partial<PricingLine> = {}) {
  const line = {
    weight: '2',
    selfLiftPrice: '300',
    freightPrice: 10,
    netPrice: 350,
    floatPrice: '-5',
    rate: 6,
    purchaseTime: '2024-02-10',
    goodsSteelmill: '北辰钢铁',
    sysUserName: '陈立',
    steelContractPricing: [
      { contractDays: 30, contractProportion: 50, collectionTime: '2024-03-11' },
      { contractDays: 60, contractProportion: 50, collectionTime: '2024-04-10' },
    ],
    ...changes,
  } as PricingLine
  const refusal = changePurchasePrice(line)
  // These are the line's own period objects, not copies: `deleteRow` and the map of chosen dates
  // both go by identity.
  const [first, second] = line.steelContractPricing
  return { line, first, second, refusal }
}

const faultOf = (line: PricingLine) => firstFailure(pricedLineChecks(line))

// The first period costs 345 × 6 × 30 / 36000 = 1.725, rounded to 1.73. The total adds the rounded
// costs, 1.73 + 3.45 = 5.18, which leaves 70 − 5.18 = 64.82, or 32.41 a tonne.
test('profit, the cost of each period and the net profit follow from the prices', () => {
  expect(priced().line).toMatchObject({
    purchasePrice: 620,
    statementPrice: 690,
    profitPrice: 70,
    steelContractPricing: [
      { collectionMoney: '345.00', collectionCost: '1.73' },
      { collectionMoney: '345.00', collectionCost: '3.45' },
    ],
    costPrice: 5.18,
    netProfitPrice: '64.82',
    averageNetProfit: '32.41',
  })
  // Without a weight there is nothing to divide by, and the missing quotient is formatted as zero.
  expect(priced({ weight: '' }).line.averageNetProfit).toBe('0.00')
})

test('a rate above 50 is reset before the cost is computed', () => {
  expect(priced({ rate: '50' })).toMatchObject({ refusal: undefined, line: { rate: '50' } })
  expect(priced({ rate: '50.5' })).toMatchObject({
    refusal: '年利率过大',
    line: { rate: 0, costPrice: 0 },
  })
})

// 200 of 690 is 28.9855 percent, kept as 28.99. That share alone would give back 200.03, so the
// typed 200 survives only because it still yields 28.99.
test('a typed amount sets its share, and outlasts a share typed elsewhere and a recomputation', () => {
  const { line, first, second } = priced()
  first.collectionMoney = '200'
  changeCollectionMoney(line, first)
  second.contractProportion = '71.01'
  changeContractProportion(line, second)
  recompute(line)
  expect(first).toMatchObject({ contractProportion: '28.99', collectionMoney: '200.00' })
  expect(second.collectionMoney).toBe('489.97')
  expect(line.costPrice).toBe(5.9)

  // 1 of 690 gives a share of 0.14, not 28.99, so here the share wins and the amount is derived
  // from it.
  first.collectionMoney = 1
  recompute(line)
  expect(first.collectionMoney).toBe('200.03')
})

test.each([
  ['a share of 120', {}, { contractProportion: '120' }, changeContractProportion],
  ['more than the settlement', {}, { collectionMoney: '700' }, changeCollectionMoney],
])('%s is refused and reset', (_, terms, typed, change) => {
  const { line, first } = priced(terms)
  expect(change(line, Object.assign(first, typed))).toBe('回款比例不能大于100')
  expect(first).toMatchObject({ contractProportion: 0, collectionMoney: 0, collectionCost: '0.00' })
  // The reset leaves the number 0, which fails the check for a filled share, where a typed "0"
  // would pass.
  expect(faultOf({ ...line, weight: 2 })).toBe('回款比例不能为空')
})

// A date before the purchase becomes today or the purchase day, whichever is later: 20 February in
// the third row, 1 March in the fourth. An emptied date also empties the days.
test.each([
  ['2024-02-10', '2024-03-26', '2024-03-26', 45, undefined],
  ['2024-02-10', '', '', '', undefined],
  ['2024-02-10', '2024-01-31', '2024-02-20', 10, '回款时间不能小于采购时间'],
  ['2024-03-01', '2024-02-25', '2024-03-01', 0, '回款时间不能小于采购时间'],
])('bought on %s, picking "%s" collects on "%s"', (purchaseTime, picked, day, days, refusal) => {
  const { line, first } = priced({ purchaseTime })
  first.collectionTime = picked
  expect(changeCollectionTime(line, first)).toBe(refusal)
  expect(first).toMatchObject({ collectionTime: day, contractDays: days })
})

test('without a settlement, an amount has no share', () => {
  const { line, first } = priced({ weight: 0 })
  expect(changeCollectionMoney(line, Object.assign(first, { collectionMoney: '-1' }))).toBe(
    undefined,
  )
  expect(first.contractProportion).toBe('')
})

test('collection dates follow the purchase date by their days, unless they were chosen', () => {
  const { line, first, second } = priced()
  second.collectionTime = '2024-07-01'
  changeCollectionTime(line, second)
  line.purchaseTime = '2024-06-01'
  changePurchaseTime(line)
  expect(first).toMatchObject({ collectionTime: '2024-07-01', contractDays: 30 })
  expect(second).toMatchObject({ collectionTime: '2024-07-01', contractDays: 30 })
  // The chosen 1 July 2024 now lies before the purchase, so the 30 days apply instead. The choice
  // is still remembered and returns once the purchase moves back before it.
  line.purchaseTime = '2025-02-01'
  changePurchaseTime(line)
  expect(second).toMatchObject({ collectionTime: '2025-03-03', contractDays: 30 })
  line.purchaseTime = '2024-02-01'
  changePurchaseTime(line)
  expect(first).toMatchObject({ collectionTime: '2024-03-02', contractDays: 30 })
  expect(second).toMatchObject({ collectionTime: '2024-07-01', contractDays: 151 })
})

test('days typed into a new period give its date; a deleted period takes its cost along', () => {
  const { line, first } = priced()
  periodAdd(line)
  expect(faultOf(line)).toBe('账期天数不能为空')
  const added = Object.assign(line.steelContractPricing[2], { contractDays: '45' })
  changeContractDays(line, added)
  expect(added).toMatchObject({ contractDays: '45', collectionTime: '2024-03-26' })

  deleteRow(line, first)
  expect(line).toMatchObject({ costPrice: 3.45, netProfitPrice: '66.55' })
})

// The shares of −10, 60 and 50 do add up to 100, so only the sign check can catch them.
test.each([
  [['20.1', '44.2', '35.7'], undefined],
  [['0', '100'], undefined],
  [['30', '30', '30'], '回款比例总和必须等于100%'],
  [['-10', '60', '50'], '回款比例不能小于0'],
  [[], '账期不能为空'],
])('the shares %j', (shares, fault) => {
  const { line, first } = priced()
  line.steelContractPricing = shares.map((share) => ({ ...first, contractProportion: share }))
  expect(faultOf(line)).toBe(fault)
})

test('a block totals all its lines, but the purchase amount of those in use only', () => {
  const lines = [priced({ status: 1 }).line, priced({ weight: 0.1, rate: 0 }).line]
  expect(blockTotals(lines)).toEqual({
    totalWeight: 2.1,
    totalProfit: 68.32,
    totalbid: 620,
    totalaverageNetProfit: 68.32 / 2.1,
  })
  // A missing net profit counts 0 in a block, while the draft withholds its profit because this
  // line has neither an id nor a computed figure.
  const unpriced = [...lines, { weight: 1, netProfitPrice: null } as PricingLine]
  expect(blockTotals(unpriced).totalProfit).toBe(68.32)
  expect(draftTotals(unpriced).totalProfit).toBeNull()
})

test('the purchase amount is rounded as a sum, not line by line', () => {
  const line = { status: 1, purchasePrice: 10.004 } as PricingLine
  expect(blockTotals([line, line]).totalbid).toBe(20.008)
})

test("a copy of a line holds none of the stored line's ids and marks", () => {
  const { line } = priced()
  const marks = { id: 5, pricingSupplierId: 6, status: 1 }
  const steelContractPricing = line.steelContractPricing.map((period) => ({ ...period, ...marks }))
  // Searching the serialized text covers the nested periods as well as the line.
  const copy = JSON.stringify(pricedContent({ ...line, ...marks, steelContractPricing }))
  expect(copy).not.toMatch(/"(id|pricingSupplierId|status)"/)
  expect(JSON.parse(copy)).toMatchObject({ netProfitPrice: '64.82' })
})
