import type { Figure } from '@common/decimal'
import type { BankAccount, Contact, Partner } from './company'
import type { Delivery } from './express/require'
import type { GoodsItem } from './goodsitem'
import { get, list, path, post, type Id, type ListQuery } from './request'
import type { Waybill } from './waybill/waybillaccept'
import type { Member } from './tenant'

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
  /** The firm's contract wording as it was when the order was made. */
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
  /** 0 not pushed to the supplier, 1 and 2 pushed, 3 confirmed by both. */
  pushStatus: number
  /** 2: an offset, or a return and replenishment, can be made from the waybills. */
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
}

const ORDER = '/steel/purchase/purchaseorder'
const WAYBILL = '/steel/express/waybill/waybillaccept'

export const listPurchaseorder = (query: ListQuery) =>
  list<PurchaseOrderRow>(`${ORDER}/list`, query)
export const getPurchaseorder = (id: Id) => get<PurchaseOrder>(ORDER + path`/${id}`)
export const getPurchaseOrderByUuid = (uuid: string) =>
  post<{ purchaseOrder: PurchaseOrderForm }>(ORDER + path`/getPurchaseOrderByUuid/${uuid}`)
export const purchaseorderAdd = (form: PurchaseOrderForm) => post(`${ORDER}/purchaseorderAdd`, form)
export const purchaseOrderEdit = (form: PurchaseOrderForm) =>
  post(`${ORDER}/purchaseOrderEdit`, form)
/** Sets the state by hand, and nothing else. */
export const updatePurchaseorder = (data: { id: Id; status: number }) => post(`${ORDER}/edit`, data)

export const contractUpload = (data: { id: Id; agreementContent: string; isSign: number }) =>
  post(`${ORDER}/contractUpload`, data)
/** Generates the order's purchase contract from the order itself. */
export const gentLetsign = (order: PurchaseOrder) => post(`${ORDER}/gentLetsign`, order)
export const purchaseorderLinkContract = (data: { id: Id; purchaseContractId: Id }) =>
  post(`${ORDER}/purchaseorderLinkContract`, data)

export const getPurchaseSupplier = (id: Id) =>
  get<{ userList: Member[] }>(ORDER + path`/getPurchaseSupplier/${id}`)
export const pushOrderToSupplier = (data: { pushOrderId: Id; pushUserId: number }) =>
  post(`${ORDER}/pushOrderToSupplier`, data)

export const checkDeliverGoods = (id: Id) => get(ORDER + path`/checkDeliverGoods/${id}`)
/** Makes one transport requirement for each receiving address. */
export const deliver = (body: Delivery) => post(`${ORDER}/deliver`, body)
export const listWaybillByPurchaseOrder = (id: Id) =>
  get<Waybill[]>(ORDER + path`/listWaybillByPurchaseOrder/${id}`)
/** Answers the key by which the sales order page asks for the chosen orders. */
export const verifyMultiplePurchaseorderTosale = (ids: Id[]) =>
  post<string>(`${ORDER}/verifyMultiplePurchaseorderTosale`, ids)

export const returnGoods = (id: Id) => post(WAYBILL + path`/returnGoods/${id}`)
export const autoPurchaseTuiBu = (id: Id) => post(WAYBILL + path`/autoPurchaseTuiBu/${id}`)
export const autoPurchaseOffset = (id: Id) => post(WAYBILL + path`/autoPurchaseOffset/${id}`)
