import { sum, toNumber, type Figure } from '@common/decimal'
import type { Id } from '@common/protocol'
import { listPayrecordLink } from '@/api/payrecord'
import { getReceivable } from '@/api/receivable'
import { listReceiverecordLink } from '@/api/receiverecord'
import { dataOf, newestFirst, rowsOf } from '@/api/request'
import { getDay, money } from '@/utils/format'

// After a lost reply, a form that was opened and filled in anew is not known for a repeat. So the
// forms that record money look at what is recorded already, and ask where that may be the same.

const ALL = newestFirst(1000)

const question = (found: string) => ({
  title: '可能重复登记',
  text: `${found}，是否仍要提交？`,
  confirmText: '仍要提交',
})

type Entry = [day: string, amount: Figure]

function askIfAmong(recorded: Entry[] = [], name: string, [day, amount]: Entry) {
  const isSame = ([time, figure]: Entry) => getDay(time) === day && money(figure) === money(amount)
  if (recorded.some(isSame)) return question(`已有一笔${day}${name}${money(amount)}元的记录`)
}

export async function askIfPaid(payableId: Id, ...typed: Entry) {
  const { rows } = await listPayrecordLink({ ...ALL, payableId })
  const payments = rows?.map((row): Entry => [row.payTime, row.payPrice])
  return askIfAmong(payments, '付款', typed)
}

export async function askIfReceived(receivableId: Id, ...typed: Entry) {
  const { rows } = await listReceiverecordLink({ ...ALL, receivableId })
  const receipts = rows?.map((row): Entry => [row.receiveTime, row.receivePrice])
  return askIfAmong(receipts, '收款', typed)
}

/** A service may leave refunds out of its receipts; they are what those exceed the received sum by. */
export async function askIfRefunded(receivableId: Id, amount: Figure) {
  const [receivable, receipts] = await Promise.all([
    getReceivable(receivableId).then(dataOf),
    listReceiverecordLink({ ...ALL, receivableId }).then(rowsOf),
  ])
  const amounts = receipts.map((row) => toNumber(row.receivePrice))
  const received = sum(amounts.filter((amount) => amount > 0))
  const refunded = sum([received, -toNumber(receivable.receivedPrice)])
  if (refunded >= toNumber(amount)) return question(`该应收账款已退款${money(refunded)}元`)
}
