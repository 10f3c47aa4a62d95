import { APPROVAL } from '@common/approval'
import type { BankAccount, Contact } from '@common/company'
import { joinedOnce } from '@common/loose'
import {
  ORDER_PAYMENT,
  PURCHASE_ORDER,
  PURCHASE_ORDER_APPROVED,
  PURCHASE_ORDER_DELIVERED,
  PURCHASE_ORDER_EDITABLE,
  PURCHASE_ORDER_MODIFIABLE,
  PURCHASE_ORDER_SALEABLE,
  type Payee,
  type PlanProject,
  type ReceiveAddress,
} from '@common/purchase-order'
import { defineApproval } from '../approvals/rule'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'

export const ORDER_PATH = '/steel/purchase/purchaseorder'
export const RETURN_GOODS_PATH = '/steel/express/waybill/waybillaccept/returnGoods'

export const INVOICE_STATUS = { notDue: 0, none: 1, some: 2, all: 3 } as const

/** What follows from the lines. */
export interface OrderTotals {
  totalWeight: number
  totalPrice: number
  carrierPrice: number
  sunderyPrice: number
  actualWeight: number
  actualTotalPrice: number
  carrierActualPrice: number
  sunderyActualPrice: number
  /** The goods as the list shows them: as delivered once that is known, else as ordered. */
  goodsValue: number
}

/** A payee as it was when the order was saved, whatever is edited in the partner later. */
export interface SavedPayee {
  name: string
  qualificationNum: string
  account?: BankAccount
  contact?: Contact
}

interface PurchaseOrderFields extends OrderTotals {
  status: number
  examineStatus?: number | null
  /** Its present content has been approved. */
  isApproved?: boolean
  /** It was set to be sold by hand, whatever is left of it. */
  isSaleClosed?: boolean
  payees: Partial<Record<Payee, SavedPayee>>
  pushStatus: number
  /** The person at the supplier whom the push was meant for. */
  pushUserId?: number
  pushTime?: string
  offsetStatus: number
  retrieveStatus: number
  /** How far the supplier's invoices cover the goods. */
  invoiceStatus: number
  /** The price check that the order was prepared from. */
  pricingId?: number
  steelPurchasePlanProject: PlanProject[]
  receiveAddressList: ReceiveAddress[]
  receiveName: string
  receiveTel: string
  sellerId: number
  sellerFullName: string
  sellerBankId: number | null
  sellerContactId: number | null
  carrierId: number | null
  carrierBankId: number | null
  carrierContactId: number | null
  sunderyId: number | null
  sunderyBankId: number | null
  sunderyContactId: number | null
  salesUserId: number | null
  salesUserName: string
  /** The sales contract. */
  contractId: number | null
  contractCode: string
  /** The project that the sales contract had when it was chosen. */
  contractProject?: string
  project: string
  paymentStatus: number
  paymentPrice: number
  contentContent: string
  purchaseContractId?: number
  agreementContent?: string
  isSign: number
}

export type PurchaseOrderRecord = Owned<PurchaseOrderFields>

/** What an order's goods are for, in one text. Whatever follows from the order is found by it too. */
export const projectOf = (order: PurchaseOrderRecord) =>
  joinedOnce(
    [
      order.project,
      // The order may name one of several projects of its contract, which stands for them.
      order.project && order.contractProject?.includes(order.project) ? '' : order.contractProject,
      ...order.steelPurchasePlanProject.map(({ projectName }) => projectName),
    ],
    ',',
  )

export const purchaseOrders = new FirmKind<PurchaseOrderFields>('purchaseOrder', {
  label: '采购单',
  indexes: ['pricingId', 'invoiceStatus'],
  // However an order comes to be editable again, that ends its approval.
  computed: ({ status }) => (PURCHASE_ORDER_EDITABLE.includes(status) ? { isApproved: false } : {}),
  ownSearch: (order) => [
    order.contractId,
    order.contractCode,
    order.contractProject,
    order.project,
  ],
  search: (order) => [
    order.id,
    order.sellerFullName,
    order.sysUserName,
    ...order.steelPurchasePlanProject.map((project) => project.projectName),
  ],
})

const { awaitsContract, awaitsPrepayment, awaitsDelivery, awaitsSale, partlySold, sold } =
  PURCHASE_ORDER

/** An order that was reopened after its delivery is approved again, but not delivered again. */
const afterPrepayment = ({ actualWeight }: PurchaseOrderRecord) =>
  actualWeight > 0 ? awaitsSale : awaitsDelivery

const afterContract = (order: PurchaseOrderRecord) =>
  order.paymentStatus === ORDER_PAYMENT.prepaid && !order.actualWeight
    ? awaitsPrepayment
    : afterPrepayment(order)

const NOT_IN_THIS_STATE = '采购单的状态已变动，请查看最新状态，或先点击“修改状态”'

/** Every way in which an order's state moves, but for those of its approval, below. */
export const purchaseOrderFlow = defineFlow(purchaseOrders, {
  edit: {
    from: PURCHASE_ORDER_EDITABLE,
    refusal: '采购单当前状态不能修改，请先撤回审批或提交修改审核',
  },
  contract: { from: [awaitsContract], to: afterContract, refusal: NOT_IN_THIS_STATE },
  push: {
    from: PURCHASE_ORDER_APPROVED,
    refusal: '只有审批通过且未退货的采购单才能推送',
  },
  publish: {
    from: [awaitsDelivery, ...PURCHASE_ORDER_DELIVERED],
    refusal: NOT_IN_THIS_STATE,
  },
  sell: { from: PURCHASE_ORDER_SALEABLE },
  /** "修改状态" and "退款退货": to the state that is asked for. */
  set: { from: Object.values(PURCHASE_ORDER), to: (order) => order.status },

  losePrepayment: { from: [awaitsDelivery], to: awaitsPrepayment, by: 'service' },
  prepaid: { from: [awaitsPrepayment], to: afterPrepayment, by: 'service' },
  delivered: { from: [awaitsDelivery], to: awaitsSale, by: 'service' },
  awaitMore: { from: PURCHASE_ORDER_DELIVERED, to: awaitsDelivery, by: 'service' },
  unsold: { from: [partlySold, sold], to: awaitsSale, by: 'service' },
  partlySold: { from: [awaitsSale, sold], to: partlySold, by: 'service' },
  sold: { from: [awaitsSale, partlySold], to: sold, by: 'service' },
})

export const purchaseOrderApproval = defineApproval({
  type: APPROVAL.purchaseOrder,
  kind: purchaseOrders,
  by: 'firm',
  submittedFrom: PURCHASE_ORDER_EDITABLE,
  running: PURCHASE_ORDER.inApproval,
  approved: awaitsContract,
  rejected: PURCHASE_ORDER.rejected,
  withdrawn: PURCHASE_ORDER.draft,
  modification: {
    from: PURCHASE_ORDER_MODIFIABLE,
    running: PURCHASE_ORDER.inModificationApproval,
    adopted: PURCHASE_ORDER.reopened,
  },
  summary: (order) => ({
    customer: order.sellerFullName,
    weight: order.totalWeight,
    price: order.totalPrice,
  }),
  // Lines are deleted one by one, without a save that would miss the last.
  onSubmitted: (_, order) => order.totalWeight > 0 || refuse('请先为采购单添加产品'),
  onApproved: (call, order) => purchaseOrders.update(call, order, { isApproved: true }),
})
