import { shownAddresses } from '@common/address'
import type { Check } from '@common/check'
import type { ContractRow } from '@common/contract'
import { toNumber } from '@common/decimal'
import { NO, YES } from '@common/flag'
import { documentTotals } from '@common/goods-line'
import {
  addressChecks,
  isServed,
  orderLineChecks,
  ORDER_PAYMENT,
  projectNameOf,
  sameProject,
  WITHOUT_PROJECTS,
  type PurchaseOrderForm,
  type ReceiveAddress,
} from '@common/purchase-order'

const emptyAddress = (projectId: number | null): ReceiveAddress => ({
  projectId,
  receiveCompany: '',
  receiveName: '',
  receiveTel: '',
  receiveProvince: '',
  receiveCity: '',
  receiveDistrict: '',
  receiveAddress: '',
})

export const needsProjects = (form: PurchaseOrderForm) =>
  form.orderFrom !== WITHOUT_PROJECTS && form.steelPurchasePlanProject.length > 0

/**
 * An address that no line serves is hidden, and comes back as it was when one does. Where an order
 * has no projects, a single address serves all lines.
 */
export function markUnserved(form: PurchaseOrderForm) {
  const { receiveAddressList: addresses, itemList } = form
  const servesAll = !needsProjects(form) && addresses.length === 1 && itemList.length > 0
  for (const address of addresses)
    address.removed = servesAll || isServed(address, itemList) ? NO : YES
}

/** The form over what is known of an order, unfolded, with an address for wherever a line may go. */
export function formOf<Known extends Partial<PurchaseOrderForm>>(known: Known) {
  const projects = known.steelPurchasePlanProject ?? []
  const form = {
    ...known,
    steelPurchasePlanProject: projects,
    receiveAddressList: (known.receiveAddressList ?? []).map((address) => ({
      ...address,
      removed: NO,
    })),
    itemList: (known.itemList ?? []).map((line) => ({
      ...line,
      projectName: projectNameOf(line, projects),
      brand: false,
    })),
  }
  const addresses = form.receiveAddressList
  if (!needsProjects(form)) {
    if (!addresses.length) addresses.push(emptyAddress(null))
  } else {
    for (const { id: projectId } of projects) {
      const hasOne = addresses.some((address) => sameProject(address, { projectId }))
      if (!hasOne) addresses.push(emptyAddress(projectId))
    }
  }
  if (form.itemList.length) markUnserved(form)
  return form
}

export function linkContract(
  form: PurchaseOrderForm,
  contract: { id: number; contractCode: string },
) {
  form.contractId = contract.id
  // The service sets it on a new order.
  if (form.id || form.salesContractId) form.salesContractId = contract.id
  form.contractCode = contract.contractCode
}

/** What an order's page offers to the contract picker above it. */
export const takesContract = (source: { record?: PurchaseOrderForm }) => ({
  salesObj: (contract: ContractRow) => source.record && linkContract(source.record, contract),
})

export function orderChecks(form: PurchaseOrderForm): Check[] {
  const { carrierPrice, sunderyPrice } = documentTotals(form.itemList)
  return [
    [form.sellerId, '请选择供应商'],
    ...shownAddresses(form.receiveAddressList).flatMap(addressChecks),
    [form.paymentStatus, '请选择支付方式'],
    [
      form.paymentStatus !== ORDER_PAYMENT.prepaid || toNumber(form.paymentPrice) > 0,
      '请输入预付金额',
    ],
    [carrierPrice <= 0 || form.carrierId, '请选择承运商单位'],
    [carrierPrice <= 0 || form.carrierBankId, '请选择承运商单位银行信息'],
    [sunderyPrice <= 0 || form.sunderyId, '请选择服务商单位'],
    [sunderyPrice <= 0 || form.sunderyBankId, '请选择服务商单位银行信息'],
    [form.itemList.length, '请添加产品'],
    ...form.itemList.flatMap((line) => orderLineChecks(line, needsProjects(form))),
  ]
}
