/*
 * Gives three seeded receivables different standings: one paid in two parts, one paid in part and
 * one overpaid. At least three must exist before it runs.
 */
import { sum } from '@common/decimal'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { demoReceipt } from './demo'
import { receivables } from './records'

const FIRST_PART = 20_000
const TOO_MUCH = 1_500

export async function seedReceipts(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const [paid, partlyPaid, overpaid] = receivables.all(trader.call, { firm: trader.call.firmId })
  await demoReceipt(trader, paid, FIRST_PART, { remark: '首笔货款' })
  // Pays exactly what the first part left open.
  await demoReceipt(trader, paid, sum([paid.totalPrice, -FIRST_PART]), {
    otherAmount: 186.4,
    remark1: '逾期12天的贴息',
  })
  await demoReceipt(trader, partlyPaid, FIRST_PART)
  // Leaves a balance of -1,500 to be refunded.
  await demoReceipt(trader, overpaid, sum([overpaid.totalPrice, TOO_MUCH]), {
    remark: '客户多付，待退回',
  })
}
