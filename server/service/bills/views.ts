import { pick } from '@common/loose'
import type { Bill, BillRow } from '@common/sales-bill'
import { PRICE_PARTS } from '@common/sales-line'
import type { Context } from '../core/call'
import type { DeliveredGoods } from '../sales-orders/records'
import { billLines, type BillRecord } from './records'

export const deliveredGoods = (line: DeliveredGoods): DeliveredGoods =>
  pick(line, [
    'goodsCate',
    'goodsMaterial',
    'goodsSpec',
    'goodsSteelmill',
    'truckNum',
    'receiveTime',
  ])

/** Both firms read this row, so it names its fields one by one. */
export const billRow = (bill: BillRecord): BillRow =>
  pick(bill, [
    'id',
    'status',
    'supplierName',
    'customerName',
    'totalWeight',
    'totalPrice',
    'sysUserId',
    'sysUserName',
    'createTime',
  ])

/** The bill as the customer may read it: nothing that leads to our orders or approvals. */
export const sharedView = (context: Context, bill: BillRecord): Bill => ({
  ...billRow(bill),
  ...pick(bill, ['remark', 'confirmFirmName', 'confirmUserName']),
  itemList: billLines.of(context, bill).map((line) => ({
    ...deliveredGoods(line),
    ...pick(line, [
      'id',
      'statementWeight',
      ...PRICE_PARTS,
      'statementPrice',
      'statementTotalPrice',
    ]),
  })),
})

export const billView = (context: Context, bill: BillRecord): Bill => ({
  ...sharedView(context, bill),
  examineStatus: bill.examineStatus,
})
