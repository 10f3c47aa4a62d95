import { RECEIVABLE, RECEIVABLE_OPEN } from '@common/receivable'
import type { Area } from '../core/area'
import type { Dictionary } from '../core/dictionary'
import { follow } from '../core/kind'
import { listPage, resource } from '../core/resource'
import { del, get, post } from '../core/route'
import { statements } from '../statements/records'
import { keepReceivable, keepReceived } from './keeping'
import { addReceipt, removeReceipt } from './receiving'
import { GOODS_SOLD, RECEIPT_PATH, receipts, RECEIVABLE_PATH, receivables } from './records'
import { seedReceipts } from './seed'

const STATES: Dictionary = [
  [RECEIVABLE.unpaid, '待收款', 'warning'],
  [RECEIVABLE.partlyPaid, '部分收款', 'primary'],
  [RECEIVABLE.paid, '已收款', 'success'],
]

/**
 * What customers owe on their statements, and the money that has come in for it. Each statement has
 * one receivable, whose sums are always counted anew from the receipts. Money that went back stands
 * among the receipts too, below 0, and is deleted there like them.
 *
 * A statement that has lost its lines leaves a receivable over nothing. That is in no list, but stays:
 * its receipts and refunds can still be deleted, and the statement may be raised again.
 */
export const receivablesArea: Area = {
  name: 'receivables',
  routes: [
    ...resource(RECEIVABLE_PATH, receivables, {
      list: { equal: ['bissinessType'], only: { isEmpty: false } },
      getVisible: (receivable) => receivable,
    }),
    ...resource(RECEIPT_PATH, receipts, { list: {}, getVisible: (receipt) => receipt }),
    get(`${RECEIPT_PATH}/listLink`, (call) => {
      const { id } = receivables.own(call, call.input.receivableId)
      return listPage(call, receipts, { firm: call.firmId, receivableId: id })
    }),
    post(RECEIPT_PATH, addReceipt),
    del(`${RECEIPT_PATH}/dell/:id`, removeReceipt),
  ],
  follows: [follow(statements, keepReceivable), follow(receipts, keepReceived)],
  dictionaries: {
    receivable_money_status: STATES,
    capital_statement_status: STATES,
    capital_receivable_type: [[GOODS_SOLD, '销售货款', 'primary']],
  },
  counters(call) {
    const open = { firm: call.firmId, status: RECEIVABLE_OPEN }
    return {
      DSKCount: receivables.count(call, open),
      DSKAmount: receivables.sumMoney(call, 'balancePrice', open),
    }
  },
  seed: seedReceipts,
}
