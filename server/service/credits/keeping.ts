import type { CreditFields } from '@common/credit'
import { sum } from '@common/decimal'
import { PURCHASE_ORDER, PURCHASE_ORDER_UNDER_CONTRACT, type Payee } from '@common/purchase-order'
import type { Context } from '../core/call'
import { partnerById } from '../partners/views'
import type { Order } from '../purchase/records'
import { CREDIT_STATUS, CREDIT_TYPE, credits } from './records'

/** The goods' credit is made last, because lists show the newest first. */
const PAYEES: Payee[] = ['sundery', 'carrier', 'seller']

/** What a payee was promised, and what it is owed now. */
function amountsOf(order: Order, payee: Payee): [ordered: number, owed: number] {
  const returned = order.status === PURCHASE_ORDER.returned
  if (payee === 'seller') return [order.totalPrice, returned ? 0 : order.goodsValue]
  // Carriage and handling that were done are owed even for goods that went back.
  const isFinal = returned || order.actualWeight > 0
  return [order[`${payee}Price`], isFinal ? order[`${payee}ActualPrice`] : order[`${payee}Price`]]
}

function creditOf(context: Context, order: Order, payee: Payee, supplierId: number): CreditFields {
  const [totalPrice, actualPrice] = amountsOf(order, payee)
  const surplus = sum([actualPrice, -totalPrice])
  return {
    type: CREDIT_TYPE[payee],
    status: actualPrice ? CREDIT_STATUS.onAccount : CREDIT_STATUS.settled,
    purchaseOrderId: order.id,
    project: order.project,
    supplierId,
    supplierName: partnerById(context, supplierId).entName,
    supplierBankId: order[`${payee}BankId`],
    totalPrice,
    returnPrice: Math.max(-surplus, 0),
    replenishPrice: Math.max(surplus, 0),
    actualPrice,
    balancePrice: actualPrice,
  }
}

/**
 * An order under contract has one credit for each of its payees. While it is being modified they
 * keep the terms last agreed; an order that is returned before any contract never gets them.
 */
export function keepCredits(context: Context, order: Order) {
  const held = credits.all(context, { purchaseOrderId: order.id })
  const isWoundUp = order.status === PURCHASE_ORDER.returned && held.length > 0
  if (!PURCHASE_ORDER_UNDER_CONTRACT.includes(order.status) && !isWoundUp) return

  const { firmId, sysUserId, sysUserName } = order
  for (const payee of PAYEES) {
    const credit = held.find(({ type }) => type === CREDIT_TYPE[payee])
    const partnerId = order[`${payee}Id`]
    // Its lines may have been deleted one by one, without a save that would drop the payee.
    if (partnerId === null || !amountsOf(order, payee).some(Boolean)) {
      if (credit) credits.remove(context, credit)
      continue
    }
    const fields = creditOf(context, order, payee, partnerId)
    if (credit) credits.update(context, credit, fields)
    else credits.insert(context, { ...fields, firmId, sysUserId, sysUserName })
  }
}
