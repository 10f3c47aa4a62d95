import { UNDER_MODIFICATION_APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { ORDER_PUSH } from '@common/purchase-order'
import { agreements, contractFlow, contractLines, contracts } from '../contracts/records'
import type { Call, Context } from '../core/call'
import { insist } from '../core/fields'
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

/** Whether an order, besides `but`, has the contract for its own or buys its goods for it. */
const isUsed = (context: Context, id: number, but?: number) =>
  purchaseOrders.all(context, { purchaseContractId: id }).some((order) => order.id !== but) ||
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
  if (isUsed(call, contract.id, id)) return
  const isOwn = contract.purchaseOrderId === id
  if (!isOwn || agreements.count(call, { contractId: contract.id })) {
    return contractFlow.advance(call, contract, 'recall', exchangedBy(call))
  }
  contractLines.clear(call, contract)
  contracts.remove(call, contract)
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
  if (isLeft && isUsed(context, id)) return

  const { sellerId, totalWeight, totalPrice } = contract
  const isSame =
    sellerId === order.sellerId &&
    totalWeight === order.totalWeight &&
    totalPrice === order.totalPrice
  const hasAnother = isLeft && (order.purchaseContractId || order.agreementContent)
  insist([
    [!hasAnother, `采购单${order.id}已有其他合同，此电子合同不能再提交或推送`],
    [isSame, `电子合同须与采购单${order.id}一致，请修改采购单后重新生成合同`],
  ])
}
