import { UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { ORDER_PUSH, PURCHASE_ORDER } from '@common/purchase-order'
import { agreements, contractFlow, contractLines, contracts } from '../contracts/records'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
import { Kind } from '../core/kind'
import { exchangedBy } from '../partners/sending'
import { purchaseOrders, type PurchaseOrderRecord } from './records'

export const WITHOUT_CONTRACT = {
  purchaseContractId: undefined,
  agreementContent: undefined,
  isSign: 0,
}

/** A new order has neither contract nor push, and a changed one needs both anew. */
export const NOT_AGREED = {
  ...WITHOUT_CONTRACT,
  pushStatus: ORDER_PUSH.notPushed,
  pushUserId: undefined,
  otherFirmId: undefined,
}

/** The orders that have the contract for their own, besides `but`. */
const ordersUnder = (context: Context, id: number, but?: number) =>
  purchaseOrders.all(context, { purchaseContractId: id }).filter((order) => order.id !== but)

export const isCalledOff = ({ status }: PurchaseOrderRecord) => status === PURCHASE_ORDER.returned

/** One for each time that an order is called off, or goes on after all: its supplier hears of each. */
export const orderNews = new Kind<{ purchaseOrderId: number }>('orderNews', {
  label: '采购单消息',
})

/** An order's contract, unless another order stands by it. */
function contractOfItsOwn(
  context: Context,
  order: PurchaseOrderRecord,
  contractId = order.purchaseContractId,
) {
  const contract = contracts.find(context, contractId)
  if (contract && ordersUnder(context, contract.id, order.id).every(isCalledOff)) return contract
}

/**
 * The contracts by which a supplier counts on an order, also those that it left behind when it was changed.
 * If it has another supplier since, the former one hears only that it is called off.
 */
export function confirmedContracts(context: Context, order: PurchaseOrderRecord) {
  const drawnUp = contracts
    .all(context, { firm: order.firmId, purchaseOrderId: order.id })
    .filter(({ sellerId }) => isCalledOff(order) || sellerId === order.sellerId)
  return [...new Set([order.purchaseContractId, ...drawnUp.map(({ id }) => id)])]
    .flatMap((contractId) => contractOfItsOwn(context, order, contractId) ?? [])
    .filter(({ status }) => status === CONTRACT.confirmed)
}

const isBoughtFor = (context: Context, id: number) =>
  purchaseOrders.count(context, { contractId: id }) > 0

/**
 * For an order that leaves its electronic contract behind, which promises other goods by now. The
 * contract is deleted, unless somebody relies on it: the supplier who has confirmed it, or another
 * order. With supplementary agreements on it, which may be the supplier's own, it is only called back.
 */
export function leaveElectronicContract(
  call: Call,
  { id, purchaseContractId }: PurchaseOrderRecord,
) {
  const contract = contracts.find(call, purchaseContractId)
  if (!contract?.purchaseOrderId || contract.status === CONTRACT.confirmed) return
  const others = ordersUnder(call, contract.id, id)
  if (!others.every(isCalledOff) || isBoughtFor(call, contract.id)) return
  // A supplier who has got it hears of that, also where it is gone then.
  contractFlow.advance(call, contract, 'recall', exchangedBy(call))
  const isOwn = contract.purchaseOrderId === id && !others.length
  if (!isOwn || agreements.count(call, { contractId: contract.id })) return
  contractLines.clear(call, contract)
  contracts.remove(call, contract)
}

/** For an order whose terms have changed: nobody has agreed to the new ones. */
export function dropAgreement(call: Call, order: PurchaseOrderRecord) {
  leaveElectronicContract(call, order)
  purchaseOrders.update(call, order, NOT_AGREED)
}

/**
 * An order that is called off keeps its electronic contract, but the supplier must not confirm it. Whoever
 * has got the news of the order gets no second message for that.
 */
export function callBackContract(call: Call, order: PurchaseOrderRecord, newsId: number) {
  const contract = contractOfItsOwn(call, order)
  if (contract?.purchaseOrderId) {
    contractFlow.advance(call, contract, 'recall', exchangedBy(call, newsId))
  }
}

/** States in which a contract is on its way to the supplier. */
const MUST_AGREE: number[] = [CONTRACT.inApproval, CONTRACT.pushed]

/** The supplier must not confirm another sum than the order will owe. */
export function keepToOrder(context: Context, { id }: { id: number }) {
  const contract = contracts.find(context, id)
  if (!contract?.purchaseOrderId || !MUST_AGREE.includes(contract.status)) return
  // Once it may be modified, it can be made to agree again.
  if (contract.examineStatus === UNDER_MODIFICATION_APPROVAL) return
  const order = purchaseOrders.get(context, contract.purchaseOrderId)
  const isLeft = order.purchaseContractId !== id
  const others = ordersUnder(context, id, order.id)
  if (isLeft && (others.length || isBoughtFor(context, id))) return

  const { sellerId, totalWeight, totalPrice } = contract
  const isSame =
    sellerId === order.sellerId &&
    totalWeight === order.totalWeight &&
    totalPrice === order.totalPrice
  const hasAnother = isLeft && (order.purchaseContractId || order.agreementContent)
  const isOff = contract.status === CONTRACT.pushed && [order, ...others].every(isCalledOff)
  insist([
    [!isOff, `采购单${order.id}已退款退货，请先修改其状态，再推送此电子合同`],
    [!hasAnother, `采购单${order.id}已有其他合同，此电子合同不能再提交或推送`],
    [isSame, `电子合同须与采购单${order.id}一致，请修改采购单后重新生成合同`],
  ])
}
