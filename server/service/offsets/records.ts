/*
 * Declares the offset order as a firm-owned kind and ties it to settlement and approval. The
 * settlement built on the kind decides when a purchase order is due, and its hooks are spread into
 * the approval, after the review rule, so a hook wins over a rule key of the same name.
 */
import { APPROVAL } from '@common/approval'
import { toNumber } from '@common/decimal'
import type { OffsetLine, OffsetTotals } from '@common/offset'
import { REVIEW_RULE } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
import { FirmKind, type Owned } from '../core/kind'
import {
  defineSettlement,
  settlementSearch,
  unloadedWaybills,
  type SettlementFields,
} from '../returns/settling'

export const OFFSET_PATHS = {
  record: '/steel/purchase/offsetorder',
  fromWaybills: '/steel/express/waybill/waybillaccept/autoPurchaseOffset',
}

export interface OffsetFields extends OffsetTotals {
  /** One for each line of the order's waybills. */
  lines: OffsetLine[]
}

export type OffsetRecord = Owned<OffsetFields & SettlementFields>

export const offsets = new FirmKind<OffsetFields & SettlementFields>('offset', {
  label: '冲抵订单',
  indexes: ['purchaseOrderId'],
  search: settlementSearch,
})

export const offsetting = defineSettlement<OffsetFields>(offsets, {
  flag: 'offsetStatus',
  action: '冲抵',
  page: '冲抵订单',
  // One line whose two weights differ, say 10 against 9.8, makes the order due; with no unloaded
  // waybills it is not.
  isDue: (context, order) =>
    unloadedWaybills(context, order).some(({ itemList }) =>
      itemList.some((line) => toNumber(line.actualWeight) !== toNumber(line.dischargeWeight)),
    ),
})

export const offsetApproval = defineApproval({
  type: APPROVAL.offset,
  kind: offsets,
  by: 'handler',
  ...REVIEW_RULE,
  ...offsetting.hooks,
})
