import { CREDIT_TYPE } from '@common/credit'
import { PURCHASE_ORDER, PURCHASE_ORDER_UNDER_CONTRACT, type Payee } from '@common/purchase-order'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { projectOf, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { purchaseOrderView } from '../purchase/views'
import { balanceFields } from './balance'
import { releaseIfPrepaid } from './prepayment'
import {
  approvedReturns,
  creditOf,
  credits,
  creditsOf,
  type CreditRecord,
  type ReturnedLine,
  type StoredCredit,
} from './records'
import { agreedLinesOf, valueFields } from './valuing'

/** The goods' credit is made last, because lists show the newest first. */
const PAYEES: Payee[] = ['sundery', 'carrier', 'seller']

export const goodsCreditOf = (context: Context, order: PurchaseOrderRecord) =>
  creditOf(context, order, 'seller')

type Basis = Pick<StoredCredit, 'type' | 'agreedLines' | 'woundUp' | 'claims'>

function withFigures<Fields extends Basis>(
  context: Context,
  order: PurchaseOrderRecord,
  credit: Fields,
) {
  const valued = { ...credit, ...valueFields(context, order, credit) }
  return { ...valued, ...balanceFields(valued) }
}

function revalue(
  context: Context,
  order: PurchaseOrderRecord,
  credit: CreditRecord,
  changes: Partial<StoredCredit>,
) {
  credits.update(context, credit, withFigures(context, order, { ...credit, ...changes }))
}

function payeeFields(context: Context, order: PurchaseOrderRecord, payee: Payee) {
  const view = purchaseOrderView(context, order)
  return {
    supplierName: view[`${payee}Name`] ?? '',
    supplierBankId: order[`${payee}BankId`],
    supplierBankName: view[`${payee}BankName`] ?? '',
    supplierBankDeposit: view[`${payee}BankDeposit`] ?? '',
    supplierBankNum: view[`${payee}BankNum`] ?? '',
  }
}

/** Takes over what the order's contract promises one payee. */
function agree(context: Context, order: PurchaseOrderRecord, payee: Payee) {
  const type = CREDIT_TYPE[payee]
  const agreedLines = agreedLinesOf(context, order, payee)
  // Its lines may have been deleted one by one, without a save that would drop the payee.
  const supplierId = agreedLines.length ? order[`${payee}Id`] : null

  for (const former of creditsOf(context, order)) {
    if (former.type !== type || former.supplierId === supplierId) continue
    // What a former payee was paid stays on its own credit, to be asked back.
    if (former.claims.length) revalue(context, order, former, { agreedLines: [] })
    else credits.remove(context, former)
  }
  if (supplierId === null) return

  const { firmId, sysUserId, sysUserName } = order
  const terms = {
    ...payeeFields(context, order, payee),
    project: projectOf(order),
    agreedLines,
    woundUp: false,
  }
  const credit = creditOf(context, order, payee)
  if (credit) return revalue(context, order, credit, terms)
  const fields = { ...terms, type, supplierId, purchaseOrderId: order.id, claims: [] }
  credits.insert(context, {
    ...withFigures(context, order, fields),
    firmId,
    sysUserId,
    sysUserName,
  })
}

/** Money must not go out for an order that has been called off. */
function checkNoPaymentDue({ claims }: CreditRecord) {
  for (const { id, way, standing, amount, paid = 0 } of claims) {
    if (way !== 'payment') continue
    if (standing === 'pending') refuse(`付款申请${id}正在审批中，请先撤回`)
    if (standing === 'approved' && paid < amount) {
      refuse(
        `付款申请${id}已审批通过，还不能退款退货。请先打开该付款申请提交修改审核，通过后再操作`,
      )
    }
  }
}

/**
 * An order under contract has one credit for each of its payees. Out of contract again, to be
 * modified or returned, its credits keep the terms last agreed and follow only its weights.
 */
export function keepCredits(context: Context, { id }: { id: number }) {
  const order = purchaseOrders.get(context, id)
  if (PURCHASE_ORDER_UNDER_CONTRACT.includes(order.status)) {
    for (const payee of PAYEES) agree(context, order, payee)
    return releaseIfPrepaid(context, order)
  }

  const isReturned = order.status === PURCHASE_ORDER.returned
  for (const credit of creditsOf(context, order)) {
    if (isReturned && !credit.woundUp) checkNoPaymentDue(credit)
    revalue(context, order, credit, { woundUp: credit.woundUp || isReturned })
  }
}

/** Enters the lines of an order's return while that is approved; without `lines`, it no longer is. */
export function postReturn(context: Context, order: { id: number }, lines?: ReturnedLine[]) {
  approvedReturns.removeAll(context, { purchaseOrderId: order.id })
  if (lines) approvedReturns.insert(context, { purchaseOrderId: order.id, lines })
  keepCredits(context, order)
}

/** A returned order takes no weights from its waybills any more, but its carrier is owed for them. */
export function keepWoundUp(context: Context, { purchaseOrderId }: { purchaseOrderId: number }) {
  const order = { id: purchaseOrderId }
  if (creditsOf(context, order).some((credit) => credit.woundUp)) keepCredits(context, order)
}
