import { CONTRACT } from '@common/contract'
import { ORDER_PUSH } from '@common/purchase-order'
import { clearAgreements } from '../contracts/agreements'
import { contractLines, contracts } from '../contracts/records'
import type { Context } from '../core/call'
import { refuse } from '../core/reply'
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

/**
 * Deletes the electronic contract that an order leaves behind, since it promises other goods by now.
 * It stays where somebody relies on it: the supplier who has confirmed it, or another order.
 */
export function dropElectronicContract(
  context: Context,
  { id, purchaseContractId }: PurchaseOrderRecord,
) {
  const contract = contracts.find(context, purchaseContractId)
  if (!contract || contract.purchaseOrderId !== id || contract.status === CONTRACT.confirmed) return
  const isUsed =
    purchaseOrders.count(context, { purchaseContractId }) > 1 ||
    purchaseOrders.count(context, { contractId: purchaseContractId }) > 0
  if (isUsed) return
  contractLines.clear(context, contract)
  clearAgreements(context, contract)
  contracts.remove(context, contract)
}

/** States in which a contract is on its way to the supplier. */
const MUST_AGREE: number[] = [CONTRACT.inApproval, CONTRACT.pushed]

/** The supplier must not confirm another sum than the order will owe. */
export function keepToOrder(context: Context, { id }: { id: number }) {
  const contract = contracts.find(context, id)
  if (!contract?.purchaseOrderId || !MUST_AGREE.includes(contract.status)) return
  const order = purchaseOrders.get(context, contract.purchaseOrderId)
  if (order.purchaseContractId !== id) return

  const { sellerId, totalWeight, totalPrice } = contract
  const isSame =
    sellerId === order.sellerId &&
    totalWeight === order.totalWeight &&
    totalPrice === order.totalPrice
  if (!isSame) refuse(`电子合同须与采购单${order.id}一致，请修改采购单后重新生成合同`)
}
