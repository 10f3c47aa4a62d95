/*
 * Pins down how `tidyReply` evens out figures and times, and which values it has to leave alone.
 * Tables of cases run through it one field at a time, because the name of a field decides how its
 * value is treated. Further tests cover the way back through `withTimesAsTheyCame`, and records
 * sent as JSON text. The expected local times are worked out with `timestamp`, so the tests hold
 * in any time zone.
 */
import { expect, test } from 'vitest'
import { timestamp } from '@common/days'
import { recordIn, tidyReply, withTimesAsTheyCame } from './tidy-reply'

// Each row has a field's name, what is sent and what it becomes. The subtractions make real binary
// traces: 212564.33 - 100000.01 gives 112564.31999999999. For 4812299999.97, six decimals would
// still leave 16 digits, so it also needs the rounding to 15. "1,2,3" stays text because its
// groups do not have three digits, and a bank number of 19 digits would lose some as a number.
test.each([
  ['totalPrice', '234,026.98', 234026.98],
  ['totalPrice', '￥1,200.00元', 1200],
  ['totalPrice', '-￥5.50', -5.5],
  ['statementTrimprice', '0.00', 0],
  ['sdjustPrice', '0E-8', 0],
  ['changeWeightShow', '1.256', 1.256],
  ['creditPrice', 212564.33 - 100000.01, 112564.32],
  ['balancePrice', 0.3 - 0.1 - 0.2, 0],
  ['restWeight', '0.33000000000174623', 0.33],
  ['totalMoney', 4812300000.07 - 0.1, 4812299999.97],
  ['id', 1234567890123456, 1234567890123456],
  ['invoiceResidue', '4,000.00', 4000],
  ['unitPrice', '面议', '面议'],
  ['unitPrice', '1.2万', '1.2万'],
  ['unitPrice', '1,2,3', '1,2,3'],
  ['unitPrice', '', ''],
  ['unitPrice', null, null],
  ['sellerBankNum', '6222021202012345678', '6222021202012345678'],
  ['purchaseOrderIds', '1323,1326', '1323,1326'],
  ['dictValue', '1', '1'],
  ['dictValue', 1, '1'],
  ['bankAccount', '0012', '0012'],
])('a %s of %j becomes %j', (name, sent, made) => {
  expect(tidyReply({ data: [{ [name]: sent }] })).toEqual({ data: [{ [name]: made }] })
})

test.each([
  'T00:05Z',
  'T00:05:00.000Z',
  'T00:05:00+0000',
  ' 00:05:00.123+00:00',
  ' 00:05:00 +0000',
])("a time that ends with %s is told by the phone's clock", (end) => {
  const { time } = tidyReply({ time: `2024-01-31${end}` })
  // Months count from 0 here, so this is five past midnight UTC on 31 January.
  expect(time).toBe(timestamp(new Date(Date.UTC(2024, 0, 31, 0, 5))))
})

test('a time goes back as it came, unless it was changed', () => {
  const sent = { payTime: '2024-01-31T00:05:00+08:00', lines: [{ day: '2024-01-31T00:00:00Z' }] }
  // `tidyReply` changes the record in place, so it gets a copy and `sent` stays fit for the
  // comparison.
  const record = tidyReply(structuredClone(sent))
  expect(withTimesAsTheyCame(record)).toEqual(sent)
  expect(withTimesAsTheyCame({ ...record, payTime: '2024-02-01' }).payTime).toBe('2024-02-01')
})

test('a time of no zone, and what is no time, stay as they are', () => {
  // None of these may change: the fourth has the right form but a month 13, and the third is a
  // span of hours, which could pass for a time with an offset.
  const times = [
    '2024-01-31 08:05:00',
    '2024-01-31',
    '2024-01-31 08:00-10:00',
    '2024-13-31T00:05:00Z',
    'AT2024-01-31T00:05Z',
  ]
  const ofDatabase = '2024-01-31 08:05:00.123456'
  // The two in front have no zone, so their hours stay. They lose just the "T" and the fraction,
  // and both end up like the first of `times`.
  expect(tidyReply({ times: ['2024-01-31T08:05:00', ofDatabase, ...times] })).toEqual({
    times: [times[0], times[0], ...times],
  })
})

// "null" and "7" are valid JSON but hold no object. A null text is parsed as an empty one, which
// fails like the broken text above.
test.each([
  ['{"price":"4,812,300.00"}', { price: 4812300 }],
  ['{"price":', undefined],
  ['null', undefined],
  ['7', undefined],
  [null, undefined],
])('the text %j holds the record %j', (text, record) => {
  expect(recordIn(text)).toEqual(record)
})
