import type { Check } from './check'
import type { BankAccount, Contact, Partner } from './company'
import { roundWeight, toNumber, type Figure } from './decimal'
import { isNo } from './flag'
import { lineFigures, type GoodsItem, type LineTerms } from './goods-line'
import { findById, sameId } from './loose'

/** A delivery project of the purchase plan that an order came from. */
export interface PlanProject {
  id: number
  projectName: string
}

/** Where the goods of one project go. An order without projects has a single one. */
export interface ReceiveAddress {
  projectId?: number | null
  receiveCompany: string
  receiveName: string
  receiveTel: string
  receiveProvince: string
  receiveCity: string
  receiveDistrict: string
  receiveAddress: string
  /** 1 while no line of a form serves the project. */
  removed?: number
}

/** Those whom an order pays: for the goods, the freight and the sundry charges. */
export type Payee = 'seller' | 'carrier' | 'sundery'

/** A payee with its chosen account and contact: `carrierId`, `carrierBankNum` and so on. */
export type PayeeFields<Prefix extends Payee = Payee> = {
  [Field in 'Id' | 'BankId' | 'ContactId' as `${Prefix}${Field}`]?: number | null
} & {
  [Field in PayeeText as `${Prefix}${Field}`]?: string
}

type PayeeText = 'Name' | `Bank${'Name' | 'Deposit' | 'Num'}` | `Contact${'Name' | 'Tel'}`

/** What the order forms hold and send. */
export interface PurchaseOrderForm extends PayeeFields {
  id?: number
  /** The prepared order that the form started from. */
  uuid?: string
  /** 1: the lines are not tied to plan projects. */
  orderFrom?: number
  /** The supplier's name once more, and its tax number, telephone, address and contact person. */
  entName?: string
  sellerCode?: string
  sellerTel?: string
  province?: string
  city?: string
  district?: string
  sellerAddress?: string
  sellerSpareName?: string
  salesUserId?: number | null
  salesUserName?: string
  /** The sales contract that the goods are bought for, and one of its project names. */
  contractId?: number | null
  salesContractId?: number | null
  contractCode?: string
  project?: string
  /** The firm's contract wording as it was when the order was made. null: it can have no contract. */
  contentContent?: string | null
  /** The own company and its contact person. */
  receiveCompanyId?: number
  receiveCompany?: string
  receiveName?: string
  receiveTel?: string
  /** 1 prepaid, 2 settled after delivery. */
  paymentStatus?: number | null
  paymentPrice?: Figure
  itemList: GoodsItem[]
  receiveAddressList: ReceiveAddress[]
  steelPurchasePlanProject: PlanProject[]
}

export interface PurchaseOrderRow {
  id: number
  /** Dictionary "purchase_order_status". */
  status: number
  /** 1: another firm's order, pushed to ours. */
  source: number
  sellerFullName: string
  /** The goods as ordered, without freight and sundry charges. */
  totalWeight: number
  totalPrice: number
  /** The goods as delivered; 0 until then. */
  actualWeight: number
  actualTotalPrice: number
  sysUserId: number
  sysUserName: string
  createTime: string
}

/** A unit that a delivery note may name as its sender. */
export interface DeliveryUnit {
  name: string
  contacts: string
  tel: string
}

export interface PurchaseOrder extends PurchaseOrderRow, Omit<PurchaseOrderForm, 'id'> {
  orderFrom: number
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  /** Its present content has been approved. */
  isApproved?: boolean | null
  /** One of `ORDER_PUSH`. */
  pushStatus: number
  /** At `READY_TO_SETTLE` an offset, or a return and replenishment, can be made. */
  offsetStatus: number
  retrieveStatus: number
  /** Dictionary "purchase_invoice_status". */
  invoiceStatus: number
  /** The files of the uploaded contract, and whether it is an electronic one. */
  agreementContent?: string
  isSign: number
  purchaseContractId?: number | null
  supplier?: Partner
  supplierContacts?: Contact
  sysTenantBank?: BankAccount
  carrier?: Partner
  sundery?: Partner
  carrierPrice: number
  carrierActualPrice: number
  sunderyPrice: number
  sunderyActualPrice: number
  deliveryList: DeliveryUnit[]
  remark?: string | null
}

/** `orderFrom` of an order whose lines are not tied to plan projects. */
export const WITHOUT_PROJECTS = 1

/** The states of a purchase order. */
export const PURCHASE_ORDER = {
  draft: 1,
  inApproval: 2,
  inModificationApproval: 3,
  rejected: 4,
  awaitsContract: 5,
  awaitsPrepayment: 6,
  awaitsDelivery: 7,
  awaitsSale: 8,
  sold: 9,
  partlySold: 11,
  returned: 12,
  reopened: 13,
} as const

const { draft, inApproval, inModificationApproval, rejected, reopened } = PURCHASE_ORDER
const { awaitsContract, awaitsPrepayment, awaitsDelivery, returned } = PURCHASE_ORDER
const { awaitsSale, partlySold, sold } = PURCHASE_ORDER

export const PURCHASE_ORDER_EDITABLE: number[] = [draft, rejected, reopened]
export const PURCHASE_ORDER_IN_APPROVAL: number[] = [inApproval, inModificationApproval]
/** Approved, and may be reopened by a modification approval. */
export const PURCHASE_ORDER_MODIFIABLE: number[] = [awaitsContract, awaitsDelivery, awaitsSale]
export const PURCHASE_ORDER_SALEABLE: number[] = [awaitsSale, partlySold]
/** Its goods have come; how far they are sold tells which of these it is at. */
export const PURCHASE_ORDER_DELIVERED: number[] = [...PURCHASE_ORDER_SALEABLE, sold]
export const PURCHASE_ORDER_UNDER_CONTRACT: number[] = [
  awaitsPrepayment,
  awaitsDelivery,
  ...PURCHASE_ORDER_DELIVERED,
]
/** Approved: it can be pushed to its supplier. */
export const PURCHASE_ORDER_APPROVED: number[] = [awaitsContract, ...PURCHASE_ORDER_UNDER_CONTRACT]
/** Its supplier may have sent invoices. */
export const PURCHASE_ORDER_INVOICEABLE: number[] = [
  ...PURCHASE_ORDER_UNDER_CONTRACT,
  returned,
  reopened,
]

/** Whether an order may be set to `status` by hand. A service need not say whether it is approved. */
export const chosenStateChecks = (
  { isApproved }: Pick<PurchaseOrder, 'isApproved'>,
  status: number,
): Check[] => [
  [!PURCHASE_ORDER_IN_APPROVAL.includes(status), '请提交审核，不能直接改为审批中'],
  [
    !isNo(isApproved) || !PURCHASE_ORDER_APPROVED.includes(status),
    '订单尚未审批通过，请先提交审核',
  ],
]

/** How far an order has been pushed to its supplier. */
export const ORDER_PUSH = { notPushed: 0, pushed: 1, awaitsSupplier: 2, confirmed: 3 } as const

/** `offsetStatus` and `retrieveStatus` of a new order. */
export const NOTHING_TO_SETTLE = 0
/** Once its waybills can be settled. */
export const READY_TO_SETTLE = 2
/** Once that record is made, and for as long as it matches the order. */
export const SETTLEMENT_MADE = 3

export const ORDER_PAYMENT = { prepaid: 1, afterDelivery: 2 } as const

interface OfProject {
  projectId?: number | null
}

/** Goods lines and receiving addresses meet by their project; those without one belong together. */
export const sameProject = (one: OfProject, other: OfProject) =>
  one.projectId ? sameId(one.projectId, other.projectId) : !other.projectId

export const isServed = (address: OfProject, lines: readonly OfProject[]) =>
  lines.some((line) => sameProject(line, address))

export const projectNameOf = (
  { projectId }: OfProject,
  projects: readonly { id: number; projectName: string }[],
) => findById(projects, projectId)?.projectName

// The form and the service run the same checks.

type AddressTexts = Record<`receive${'Company' | 'Name' | 'Tel' | 'Province' | 'Address'}`, string>

export const addressChecks = (address: Partial<AddressTexts>): Check[] => [
  [address.receiveCompany?.trim(), '请输入收货单位'],
  [address.receiveName?.trim(), '请输入收货经办人'],
  [address.receiveTel?.trim(), '请输入收货人手机号'],
  [address.receiveProvince, '请选择省市区'],
  [address.receiveAddress?.trim(), '请选择收货地址'],
]

export const orderLineChecks = (
  line: LineTerms & OfProject & { goodsSteelmill: string },
  needsProject: boolean,
): Check[] => [
  [!needsProject || line.projectId, '请选择产品项目'],
  [line.goodsSteelmill, '请选择产地'],
  [roundWeight(toNumber(line.preWeight)) > 0, '采购重量不能为0'],
  [toNumber(line.unitPrice) > 0, '采购单价不能为0'],
  [toNumber(line.freight) >= 0 && toNumber(line.sundryCharges) >= 0, '运费和杂费不能小于0'],
  [lineFigures(line).totalPrice >= 0, '调整后的小计不能小于0'],
]
