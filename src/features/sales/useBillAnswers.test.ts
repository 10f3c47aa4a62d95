/*
 * Tests that confirming a bill first compares the bill on screen with the one the service holds
 * now. The API and the feedback module are mocked, and `confirmShown` runs one confirmation with a
 * chosen pair of bills.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Bill } from '@common/sales-bill'
import { salesBills } from '@/api/bills'
import { confirm, toast } from '@/kit/feedback'
import { useBillAnswers } from './useBillAnswers'

// Vitest lifts these calls above the imports, so `useBillAnswers` gets the mocks too.
vi.mock('@/api/bills')
vi.mock('@/kit/feedback')

const calls = vi.mocked(salesBills)
const reload = vi.fn()

const billAt = (statementBasicprice: number) =>
  ({ remark: '', itemList: [{ statementWeight: 10, statementBasicprice }] }) as Bill

function confirmShown(shown: Bill, current: Bill) {
  calls.getSalesbill.mockResolvedValue({ code: 200, msg: '', data: current })
  return useBillAnswers(calls, '7', reload).confirm(shown)
}

// The reset also removes the mocked replies, so the agreeing answer and the successful call are
// set again for each test.
beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(confirm).mockResolvedValue(true)
  calls.confirmSalesbill.mockResolvedValue({ code: 200, msg: '', data: undefined })
})

test('a bill is confirmed as it was shown', async () => {
  await confirmShown(billAt(3800), billAt(3800))
  expect(calls.confirmSalesbill).toHaveBeenCalledExactlyOnceWith('7')
})

// The base price went from 3800 to 3900. One reload shows that the success step, which would
// reload again, did not run.
test('a bill that was changed since is shown anew, and not confirmed', async () => {
  await confirmShown(billAt(3800), billAt(3900))
  expect(calls.confirmSalesbill).not.toHaveBeenCalled()
  expect(reload).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledWith(expect.stringContaining('对账单已有变动'))
})
