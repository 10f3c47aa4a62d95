/*
 * Ties a purchase order to its contracts: the sales contract that its goods are bought for, an
 * existing purchase contract, or an electronic one drawn up from the order itself. Nothing here
 * updates the order, so callers store the fields or the contract that they get back.
 */
import {
  companyParty,
  CONTRACT,
  CONTRACT_TYPE,
  CONTRACT_WITH_SUPPLIER,
  partyFields,
} from '@common/contract'
import { today } from '@common/days'
import { NO } from '@common/flag'
import { pick } from '@common/loose'
import { ownParty } from '../contracts/forms'
import { contractLine, contractLines, contracts } from '../contracts/records'
import { purchaseContractOf, salesContractOf } from '../contracts/lookups'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { insist } from '../core/fields'
import { parseLines } from '../goods-lines/fields'
import type { PurchaseOrderRecord } from './records'
import { purchaseOrderView } from './views'

/** The sales contract that goods are bought for, as an order keeps it. */
export function salesContractFields(call: Call, id?: number | null, stored?: PurchaseOrderRecord) {
  // This comes before the test of `id`, so a kept copy needs no lookup of the contract. It holds
  // only the id and the code; `contractProject` is not among its fields.
  const kept = keptCopy(stored && pick(stored, ['contractId', 'contractCode']), call.input)
  if (kept) return kept
  // Blank values instead of missing ones, so that an edit which takes the contract away also
  // clears the code and project stored before.
  if (!id) return { contractId: null, contractCode: '', contractProject: '' }
  const { contractCode, project } = salesContractOf(call, id)
  return { contractId: id, contractCode, contractProject: project }
}

export function linkedContract(call: Call, order: PurchaseOrderRecord, id: unknown) {
  const contract = purchaseContractOf(call, id)
  insist([
    [CONTRACT_WITH_SUPPLIER.includes(contract.status), '只能关联待确认或已确认的合同'],
    [contract.sellerId === order.sellerId, '该合同的供方不是本单的供应商'],
  ])
  return contract
}

const NO_PROJECT = {
  project: '',
  projectNames: [],
  configProjectIds: '',
  configProject: '',
  configAddressId: 0,
  configAddress: '',
  configTimeId: 0,
  configTime: '',
}

/**
 * A purchase contract of the order's parties, goods and wording. Freight and sundry charges are owed
 * to others, so it leaves them out. The order's approval is its own.
 */
export function generateContract(call: Call, order: PurchaseOrderRecord) {
  // Seller, bank, contact and goods lines are taken from the view, the weight and the sums from
  // the record.
  const view = purchaseOrderView(call, order)
  const buyer = ownParty(call, 'buyer')
  // `keepToOrder` later compares seller, weight and price with the order by strict equality, so
  // the totals are copied and not computed anew. `purchaseOrderId` is what marks the contract as
  // electronic for the functions in `agreement.ts`.
  const contract = contracts.create(call, {
    ...NO_PROJECT,
    ...buyer,
    ...partyFields('seller', {
      ...companyParty(view.supplier!, view.sysTenantBank),
      ContactName: view.sellerContactName,
      ContactTel: view.sellerContactTel,
    }),
    status: CONTRACT.approved,
    purchaseOrderId: order.id,
    contractType: CONTRACT_TYPE.purchase,
    contractCode: `DZ-${call.store.nextId()}`,
    contractName: `采购单${order.id}电子合同`,
    // A new firm's own address may not be registered yet.
    contractLocation: buyer.buyerCity || (view.supplier?.city ?? ''),
    contractTime: today(),
    contractContent: order.contentContent,
    totalWeight: order.totalWeight,
    totalPrice: order.totalPrice,
    filesListContent: '',
    letsignFile: null,
    presellStatus: NO,
    periodSettlementFlag: NO,
    steelContractPricing: [],
  })
  return contractLines.save(call, contract, parseLines(contractLine, view))
}
