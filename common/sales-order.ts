import type { Check } from './check'
import type { BankAccount, Company, Contact } from './company'
import { toNumber, type Figure } from './decimal'
import type { GoodsItem } from './goods-line'
import type { Id } from './protocol'
import type { PurchaseOrderForm } from './purchase-order'
import {
  salesFigures,
  soldWeightChecks,
  type SalesFigures,
  type SalesLine,
  type SalesTerms,
} from './sales-line'

/** The states of a sales order. The embedded service never sets the last three. */
export const SALES_ORDER = {
  draft: 1,
  inApproval: 2,
  rejected: 4,
  approved: 5,
  inModificationApproval: 7,
  reopened: 10,
  withdrawn: 3,
  inProgress: 6,
  completed: 11,
} as const

const { draft, withdrawn, rejected, reopened, approved, inProgress, completed } = SALES_ORDER

export const SALES_ORDER_EDITABLE: number[] = [draft, withdrawn, rejected, reopened]
export const SALES_ORDER_IN_APPROVAL: number[] = [
  SALES_ORDER.inApproval,
  SALES_ORDER.inModificationApproval,
]
/** Approved, and may be reopened by a modification approval. */
export const SALES_ORDER_MODIFIABLE: number[] = [approved, inProgress, completed]

/** An order's `statementStatus`: how many of its lines are billed. */
export const BILLED = { none: 1, some: 2, all: 3 } as const

/** An order's `orderFrom`: whether a purchase order has been raised for it. */
export const PURCHASE = { raised: 0, open: 1 } as const

/** The `source` of an order whose lines carry ordered weights and prices, and no waybills. */
export const ORDERED_BY_CUSTOMER = 1

/** The customer, with the account and the contact that were chosen for the order. */
export interface Buyer {
  buyerId?: number | null
  buyerFullName?: string | null
  /** The tax number. */
  buyerCode?: string | null
  buyerTel?: string | null
  buyerProvince?: string | null
  buyerCity?: string | null
  buyerDistrict?: string | null
  buyerAddress?: string | null
  buyerBankId?: number | null
  buyerBankName?: string | null
  buyerBankDeposit?: string | null
  buyerBankNum?: string | null
  buyerContactId?: number | null
  buyerContactName?: string | null
  buyerContactTel?: string | null
}

export type ReceivingUnit = Record<
  `receive${'Company' | 'Name' | 'Tel' | 'Province' | 'City' | 'District' | 'Address'}`,
  string
> & { removed?: number }

export interface SalesOrderLine extends SalesLine {
  /** What the truck delivered; `statementWeight` is what is sold of it. */
  actualWeight?: Figure
  /** The bill that took it up. */
  billId?: Id | null
  /** The same as `statementPrice`. */
  unitPrice?: Figure
  /** What was ordered, on an order that is `ORDERED_BY_CUSTOMER`. */
  preWeight?: Figure
  salesUnitPrice?: Figure
  totalPrice?: Figure
}

export interface SalesOrderRow extends Buyer {
  id: number
  /** Dictionary "sales_order_status". */
  status: number
  /** Dictionary "salesorder_statement_status". */
  statementStatus: number
  source: number
  totalWeight: Figure
  totalPrice: Figure
  sysUserId: number
  sysUserName: string
  createTime: string
}

export interface SalesOrder extends SalesOrderRow {
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  orderFrom?: number | null
  updateTime?: string | null
  contractId?: number | null
  /** The purchase order that it was made from; or, of several, their ids in one text. */
  purchaseOrderId?: number | null
  purchaseOrderIdMultiple?: string | null
  /** The totals as ordered, on an order that is `ORDERED_BY_CUSTOMER`. */
  goodsWeight?: Figure
  goodsPrice?: Figure
  receiveAddressList: ReceivingUnit[]
  itemList: SalesOrderLine[]
}

/** A waybill's line that is on offer, with the prices that the user gives it. */
export interface OfferedLine extends Omit<SalesTerms, 'statementWeight'>, SalesFigures {
  id: number
  goodsCate: string
  goodsMaterial: string
  goodsSpec: string
  goodsSteelmill: string
  dischargeWeight: Figure
  unitPrice?: Figure
  remark?: string | null
}

export interface OfferedWaybill {
  id: number
  truckNum: string
  dischargeTime?: string | null
  dischargeWeight: Figure
  deliverAddress?: string | null
  receiveAddress?: string | null
  itemList: OfferedLine[]
}

/** What the service prepares from the purchase orders that are to be sold. */
export interface SalesOrderDraft {
  /** Empty where none of them names a sales contract. */
  buyerInfo?: {
    companyId?: number | null
    entName?: string | null
    qualificationNum?: string | null
    entBankId?: number | null
    entBankName?: string | null
    entBankDeposit?: string | null
    entBankNum?: string | null
    /** The contact person. */
    userId?: number | null
    userName?: string | null
    userTel?: string | null
    entProvince?: string | null
    entCity?: string | null
    entDistrict?: string | null
    entAddress?: string | null
  }
  purchaseOrderIds: number[]
  addressList: ReceivingUnit[]
  waybillAcceptAll: OfferedWaybill[]
}

/** A new order: the waybills of its purchase orders, with prices on the lines that are sold. */
export interface NewSalesOrder extends Buyer {
  purchaseOrderIds: Id[]
  receiveAddressList: ReceivingUnit[]
  waybillAcceptAll: OfferedWaybill[]
}

/** What the older form starts from: one purchase order's receiver and delivered goods. */
export interface PurchaseToSell extends Partial<ReceivingUnit> {
  salesContractId?: number | null
  itemList: SalesOrderLine[]
}

/** What the purchase for a sales order starts from. */
export interface GoodsToBuy extends Pick<
  PurchaseOrderForm,
  'contractId' | 'contractCode' | 'orderFrom' | 'receiveAddressList'
> {
  itemList: (Omit<GoodsItem, 'unitPrice' | 'totalPrice'> &
    Pick<SalesOrderLine, 'statementPrice'> & {
      relayItemId?: Id | null
      externalCode?: Id | null
    })[]
}

export interface SoldWaybill {
  id: number
  status: number
  truckNum: string
  createTime: string
}

type Maybe<Fields> = { [Name in keyof Fields]?: Fields[Name] | null }

export const buyerAccountFields = (account: Maybe<BankAccount> = {}) => ({
  buyerBankId: account.id ?? null,
  buyerBankName: account.tenantBankName ?? null,
  buyerBankDeposit: account.tenantBankDeposit ?? null,
  buyerBankNum: account.tenantBankNum ?? null,
})

export const contactFields = (contact: Maybe<Contact> = {}) => ({
  buyerContactId: contact.id ?? null,
  buyerContactName: contact.name ?? null,
  buyerContactTel: contact.tel ?? null,
})

/** Every field is set, so that nothing stays of the customer that was chosen before. */
export const buyerFields = (
  company: Maybe<Company>,
  account?: Maybe<BankAccount>,
  contact?: Maybe<Contact>,
): Buyer => ({
  buyerId: company.id ?? null,
  buyerFullName: company.entName ?? null,
  buyerCode: company.qualificationNum ?? null,
  buyerTel: company.tel ?? null,
  buyerProvince: company.province ?? null,
  buyerCity: company.city ?? null,
  buyerDistrict: company.district ?? null,
  buyerAddress: company.address ?? null,
  ...buyerAccountFields(account),
  ...contactFields(contact),
})

export const NO_BUYER = buyerFields({})

/** A draft names its customer in words of its own. */
export const draftBuyer = ({ buyerInfo }: SalesOrderDraft): Buyer => ({
  buyerId: buyerInfo?.companyId ?? null,
  buyerFullName: buyerInfo?.entName,
  buyerCode: buyerInfo?.qualificationNum,
  buyerProvince: buyerInfo?.entProvince,
  buyerCity: buyerInfo?.entCity,
  buyerDistrict: buyerInfo?.entDistrict,
  buyerAddress: buyerInfo?.entAddress,
  buyerBankId: buyerInfo?.entBankId ?? null,
  buyerBankName: buyerInfo?.entBankName,
  buyerBankDeposit: buyerInfo?.entBankDeposit ?? null,
  buyerBankNum: buyerInfo?.entBankNum ?? null,
  buyerContactId: buyerInfo?.userId ?? null,
  buyerContactName: buyerInfo?.userName ?? null,
  buyerContactTel: buyerInfo?.userTel ?? null,
})

/** On a sales order the price is rounded to the cent before it is multiplied. */
export function orderLineFigures(terms: SalesTerms) {
  const figures = salesFigures(terms, { roundPrice: true })
  return { ...figures, unitPrice: figures.statementPrice }
}

/** What holds for a line of a sales order, on its forms and in the service. */
export const soldLineChecks = (line: SalesTerms & SalesFigures): Check[] => [
  [toNumber(line.statementBasicprice), '网价不能为空或者为0'],
  ...soldWeightChecks(line.statementWeight, '销售重量'),
  [orderLineFigures(line).statementPrice >= 0, '销售单价不能小于0'],
  [toNumber(line.statementTotalPrice) >= 0, '总价不能小于0'],
]

/** What must hold before an order is submitted. */
export const salesOrderSubmitChecks = (
  order: Pick<SalesOrder, 'buyerId' | 'itemList'>,
): Check[] => [
  [order.buyerId, '请先修改销售单，选择客户'],
  [order.itemList?.length, '销售单没有产品，不能提交'],
]
