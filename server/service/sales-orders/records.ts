import { APPROVAL } from '@common/approval'
import type { GoodsNames } from '@common/goods-line'
import { isBilled, salesLineName, salesTotals } from '@common/sales-line'
import {
  BILLED,
  SALES_ORDER,
  SALES_ORDER_EDITABLE,
  SALES_ORDER_MODIFIABLE,
  salesOrderSubmitChecks,
  type Buyer,
  type ReceivingUnit,
} from '@common/sales-order'
import { defineApproval } from '../approvals/rule'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'
import { defineLines, lineKind } from '../goods-lines/lines'

export const SALES_ORDER_PATH = '/steel/sales/salesorder'

interface SalesOrderFields extends Buyer {
  status: number
  examineStatus?: number | null
  statementStatus: number
  orderFrom: number
  purchaseOrderIds: number[]
  /** The sales contracts that those were bought for, and their projects in one text. */
  contracts: { id: number; contractCode: string }[]
  project: string
  receiveAddressList: ReceivingUnit[]
  totalWeight: number
  totalPrice: number
  isEmpty?: boolean
}

export type SalesOrderRecord = Owned<SalesOrderFields>

/** What a bill and a statement copy of a sold line. */
export interface DeliveredGoods extends GoodsNames {
  goodsSteelmill: string
  truckNum: string
  receiveTime: string | null
}

export interface SoldLine extends DeliveredGoods {
  id: number | null
  goodsSkuId: number | null
  /** Where the goods come from. */
  purchaseOrderId: number
  purchaseLineId: number
  waybillId: number
  waybillLineId: number
  /** What was unloaded, and what is sold of it. */
  actualWeight: number
  statementWeight: number
  statementBasicprice: number
  statementTrimprice: number
  statementFreight: number
  statementPrice: number
  unitPrice: number
  statementTotalPrice: number
  statementStatus: number
  /** The bill that took it up. */
  billId?: number
  remark: string
}

/**
 * Nobody can take a sales order, bill or statement further once its last line is deleted, so lists
 * and counters leave those out.
 */
export const WITH_LINES = { isEmpty: false }

export const salesOrders = new FirmKind<SalesOrderFields>('salesOrder', {
  label: '销售单',
  indexes: ['statementStatus', 'isEmpty'],
  computed: ({ isEmpty = false }) => ({ isEmpty }),
  search: (order) => [
    order.id,
    ...order.purchaseOrderIds,
    ...order.contracts.flatMap(({ id, contractCode }) => [id, contractCode]),
    order.project,
    order.buyerFullName,
    order.sysUserName,
  ],
})

export const salesOrderFlow = defineFlow(salesOrders, {
  edit: {
    from: SALES_ORDER_EDITABLE,
    refusal: '销售单当前状态不能修改，请先撤回审批或提交修改审核',
  },
  bill: { from: [SALES_ORDER.approved] },
})

/** Names a billed line with what holds it. */
export const billedName = (line: SoldLine, name = salesLineName(line)) =>
  `${name}已${line.billId ? `在对账单${line.billId}中` : ''}结算`

export const UNBILL_FIRST = '请先从对账单或其结算单中删除该产品（开票完成后不能删除）'

function billingState(lines: SoldLine[]) {
  if (!lines.some(isBilled)) return BILLED.none
  return lines.every(isBilled) ? BILLED.all : BILLED.some
}

export const salesOrderLines = defineLines(salesOrders, {
  type: APPROVAL.salesOrder,
  totals: (lines: SoldLine[]) => ({
    ...salesTotals(lines),
    isEmpty: !lines.length,
    statementStatus: billingState(lines),
  }),
  checkEditable(call, order, line) {
    salesOrderFlow.check(call, order, 'edit')
    if (isBilled(line)) refuse(`${billedName(line)}，不能删除。${UNBILL_FIRST}`)
  },
})

/** For an id that comes from a stored record. */
export const soldLineById = (context: Context, id: number) => lineKind<SoldLine>().get(context, id)

/** What is sold of a purchase order, on whichever sales orders and in whichever state. */
export const soldLinesOf = (context: Context, purchaseOrderId: number) =>
  lineKind<SoldLine>().all(context, { purchaseOrderId, bissinessType: APPROVAL.salesOrder })

export const salesOrderApproval = defineApproval({
  type: APPROVAL.salesOrder,
  kind: salesOrders,
  by: 'handler',
  submittedFrom: SALES_ORDER_EDITABLE,
  running: SALES_ORDER.inApproval,
  approved: SALES_ORDER.approved,
  rejected: SALES_ORDER.rejected,
  withdrawn: SALES_ORDER.draft,
  modification: {
    from: SALES_ORDER_MODIFIABLE,
    running: SALES_ORDER.inModificationApproval,
    adopted: SALES_ORDER.reopened,
  },
  summary: (order) => ({
    customer: order.buyerFullName ?? '',
    weight: order.totalWeight,
    price: order.totalPrice,
  }),
  onSubmitted: (call, { id, buyerId }) =>
    insist(salesOrderSubmitChecks({ buyerId, itemList: salesOrderLines.of(call, { id }) })),
})
