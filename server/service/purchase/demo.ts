import { APPROVAL } from '@common/approval'
import type { GoodsItem } from '@common/goods-line'
import {
  ORDER_PAYMENT,
  PURCHASE_ORDER,
  type Payee,
  type PurchaseOrder,
  type PurchaseOrderForm,
  type ReceiveAddress,
} from '@common/purchase-order'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { goodsNamed } from '../catalogue/demo'
import { demoContract } from '../contracts/demo'
import { CONTRACTS } from '../contracts/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { ORDER_PATH, RETURN_GOODS_PATH } from './records'

// Purchase orders for seeds and tests, made through the service's own operations.

export const DEMO_ADDRESS: ReceiveAddress = {
  receiveCompany: PARTNERS.customer,
  receiveName: '周海',
  receiveTel: '13600002030',
  receiveProvince: '上海市',
  receiveCity: '上海市',
  receiveDistrict: '浦东新区',
  receiveAddress: '金海路2011号临港科创园工地',
}

/** `goods` is "name material model origin". */
export function demoOrderLine(
  goods: string,
  preWeight: number,
  unitPrice: number,
  more: Partial<GoodsItem> = {},
): GoodsItem {
  const unsaved = { id: null, goodsSkuId: null, totalPrice: 0, remark: null }
  return { ...unsaved, ...goodsNamed(goods), preWeight, unitPrice, ...more }
}

/** A partner as a payee of an order, with its first account and contact. */
export function demoPayee(actor: Actor, payee: Payee, entName: string) {
  const { id, bankList, contactsList } = demoPartner(actor, entName)
  return {
    [`${payee}Id`]: id,
    [`${payee}BankId`]: bankList[0]?.id,
    [`${payee}ContactId`]: contactsList[0]?.id,
  }
}

/** A complete order body: two lines with freight from the supplying firm, settled after delivery. */
export const demoOrderForm = (
  actor: Actor,
  changes: Partial<PurchaseOrderForm> = {},
): PurchaseOrderForm => ({
  ...demoPayee(actor, 'seller', PARTNERS.settledSupplier),
  ...demoPayee(actor, 'carrier', PARTNERS.carrier),
  ...demoPayee(actor, 'sundery', PARTNERS.provider),
  contractId: demoContract(actor, CONTRACTS.rebar).id,
  receiveName: actor.call.user.nickName,
  receiveTel: actor.call.user.phonenumber,
  paymentStatus: ORDER_PAYMENT.afterDelivery,
  itemList: [
    demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 32.5, 3680, { freight: 85 }),
    demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 18.26, 3895, { freight: 85 }),
  ],
  receiveAddressList: [DEMO_ADDRESS],
  steelPurchasePlanProject: [],
  ...changes,
})

type Stage = 'submit' | 'reject' | 'approve' | 'contract' | 'askToModify' | 'returnGoods'

/** The way from a new order to each state that it reaches without the other areas. */
const WAYS = {
  [PURCHASE_ORDER.draft]: [],
  [PURCHASE_ORDER.inApproval]: ['submit'],
  [PURCHASE_ORDER.inModificationApproval]: ['approve', 'askToModify'],
  [PURCHASE_ORDER.rejected]: ['submit', 'reject'],
  [PURCHASE_ORDER.awaitsContract]: ['approve'],
  [PURCHASE_ORDER.awaitsPrepayment]: ['approve', 'contract'],
  [PURCHASE_ORDER.awaitsDelivery]: ['approve', 'contract'],
  [PURCHASE_ORDER.returned]: ['approve', 'contract', 'returnGoods'],
  [PURCHASE_ORDER.reopened]: ['approve', 'askToModify', 'approve'],
} satisfies Record<number, Stage[]>

export type DemoStatus = keyof typeof WAYS

/** Makes an order of the buying firm and takes it to `status`; answers it as its page reads it. */
export async function demoOrder(
  demo: Demo,
  status: DemoStatus,
  changes: Partial<PurchaseOrderForm> = {},
  handler = demo.as(PEOPLE.trader),
) {
  const prepaid = { paymentStatus: ORDER_PAYMENT.prepaid, paymentPrice: 50_000 }
  const payment = status === PURCHASE_ORDER.awaitsPrepayment ? prepaid : {}
  const form = demoOrderForm(handler, { ...payment, ...changes })
  const { id } = await handler.post<{ id: number }>(`${ORDER_PATH}/purchaseorderAdd`, form)

  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  const stages: Record<Stage, () => Promise<unknown>> = {
    ...approval,
    askToModify: () => approval.requestModification('供应商调整了单价'),
    contract: () =>
      handler.post(`${ORDER_PATH}/contractUpload`, { id, agreementContent: DEMO_FILES.contract }),
    returnGoods: () => handler.post(`${RETURN_GOODS_PATH}/${id}`),
  }
  for (const stage of WAYS[status]) await stages[stage]()
  return handler.get<PurchaseOrder>(`${ORDER_PATH}/${id}`)
}
