/*
 * Checks when a form that records money asks about a possible repeat. One mocked list of receipts
 * serves both tables: receipts are compared with it by day and amount, refunds by what its sum
 * exceeds the received sum by.
 */
import { expect, test, vi } from 'vitest'
import { getReceivable } from '@/api/receivable'
import { listReceiverecordLink } from '@/api/receiverecord'
import { askIfReceived, askIfRefunded } from './repeats'

vi.mock('@/api/receivable')
vi.mock('@/api/receiverecord')

/**
 * Times with and without a clock, and amounts as text and as numbers, must compare alike. The
 * negative row is a refund.
 */
const rows = [
  { receiveTime: '2024-03-05 00:00:00', receivePrice: '0.70' },
  { receiveTime: '2024-03-04', receivePrice: 500.1 },
  { receiveTime: '2024-03-06', receivePrice: -10 },
]
vi.mocked(listReceiverecordLink).mockResolvedValue({ code: 200, rows } as never)

test.each([
  ['2024-03-04', '500.10', '已有一笔2024-03-04收款500.10元的记录，是否仍要提交？'],
  ['2024-03-05', '.7', '已有一笔2024-03-05收款0.70元的记录，是否仍要提交？'],
  ['2024-03-05', '500.10', undefined],
  ['2024-03-04', '500.11', undefined],
])('a receipt on %s of %s is asked about with %s', async (day, amount, text) => {
  expect((await askIfReceived(1, day, amount))?.text).toBe(text)
})

// The receipts above zero make 0.70 + 500.10 = 500.80. With 490.80 left, 10.00 is refunded: enough
// to ask about 10, but not about 10.01.
test.each([
  [500.8, '10', undefined],
  ['490.80', '10', '该应收账款已退款10.00元，是否仍要提交？'],
  [490.8, '10.01', undefined],
])(
  'with %s left of the receipts, a refund of %s is asked about with %s',
  async (left, amount, text) => {
    vi.mocked(getReceivable).mockResolvedValue({
      code: 200,
      data: { receivedPrice: left },
    } as never)
    expect((await askIfRefunded(1, amount))?.text).toBe(text)
  },
)
