/*
 * Keeps what an order's delivery leaves to return or replenish as one record, and ties that record
 * to the shared settlement rules, whose hooks its approval then runs.
 */
import { APPROVAL } from '@common/approval'
import type { ReturnLine, ReturnTotals } from '@common/purchase-return'
import { REVIEW_RULE } from '../approvals/review'
import { defineApproval } from '../approvals/rule'
import { FirmKind, type Owned } from '../core/kind'
import { defineSettlement, settlementSearch, type SettlementFields } from './settling'

export const RETURN_PATHS = {
  record: '/steel/purchase/purchaseretrieve',
  returned: '/steel/purchase/purchasereturn',
  replenished: '/steel/purchase/purchasereplenish',
  fromWaybills: '/steel/express/waybill/waybillaccept/autoPurchaseTuiBu',
}

export interface StoredReturnLine extends ReturnLine {
  sdjustPrice: number
  /** The goods of the whole line as ordered: no more than this can be taken off. */
  orderedValue: number
}

export interface ReturnFields extends ReturnTotals {
  /** One for each line of the order. */
  lines: StoredReturnLine[]
}

export type ReturnRecord = Owned<ReturnFields & SettlementFields>

export const returns = new FirmKind<ReturnFields & SettlementFields>('purchaseReturn', {
  label: '退补货单',
  indexes: ['purchaseOrderId'],
  search: settlementSearch,
})

/**
 * Without an `isDue`, a delivered order that has no current return counts as ready for one, even
 * where its weights match.
 */
export const returning = defineSettlement<ReturnFields>(returns, {
  flag: 'retrieveStatus',
  action: '退货&补货',
  page: '采购退补货',
})

/**
 * The hooks check the order on submission and again on approval, because it may have been sent
 * back in between.
 */
export const returnApproval = defineApproval({
  type: APPROVAL.purchaseReturn,
  kind: returns,
  by: 'firm',
  ...REVIEW_RULE,
  ...returning.hooks,
})
