import { CONTRACT, CONTRACT_TYPE } from '@common/contract'
import { contracts, sellingFirm } from '../contracts/records'
import type { Call } from '../core/call'
import { insist } from '../core/fields'
import type { Order } from './records'

/** The sales contract that goods are bought for, as an order names it. */
export function salesContractFields(call: Call, id?: number | null) {
  if (!id) return { contractId: null, contractCode: '' }
  const contract = contracts.visible(call, id)
  insist([[sellingFirm(contract) === call.firmId, '请选择本企业的销售合同']])
  return { contractId: contract.id, contractCode: contract.contractCode }
}

/** A purchase contract stands for an order's own once it has gone out to that order's supplier. */
export function purchaseContractFields(call: Call, order: Order, id: unknown) {
  const contract = contracts.own(call, id)
  insist([
    [contract.contractType === CONTRACT_TYPE.purchase, '请选择采购合同'],
    [contract.status >= CONTRACT.pushed, '该合同尚未推送给供应商，不能关联'],
    [contract.sellerId === order.sellerId, '该合同的供方不是本单的供应商'],
  ])
  return { purchaseContractId: contract.id }
}
