import type { Id, ListQuery } from '@common/protocol'
import type { PurchaseOrder, PurchaseOrderForm, PurchaseOrderRow } from '@common/purchase-order'
import type { Delivery } from '@common/requirement'
import type { Member } from '@common/tenant'
import type { Waybill } from '@common/waybill'
import { get, list, path, post } from './request'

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
