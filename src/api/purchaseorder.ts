import type { OffsetLine } from '@common/offset'
import type { Id, ListQuery } from '@common/protocol'
import type { PurchaseOrder, PurchaseOrderForm, PurchaseOrderRow } from '@common/purchase-order'
import type { EntryLine } from '@common/purchase-return'
import type { Delivery } from '@common/requirement'
import type { Member } from '@common/tenant'
import type { Waybill } from '@common/waybill'
import { del, get, list, path, post, readByPost } from './request'
import { withLists } from './with-lists'

const ORDER = '/steel/purchase/purchaseorder'
const WAYBILL = '/steel/express/waybill/waybillaccept'

export const listPurchaseorder = (query: ListQuery) =>
  list<PurchaseOrderRow>(`${ORDER}/list`, query)
export const getPurchaseorder = (id: Id) =>
  withLists(get<PurchaseOrder>(ORDER + path`/${id}`), {
    itemList: [],
    receiveAddressList: [],
    steelPurchasePlanProject: [],
    deliveryList: [],
  })
export const getPurchaseOrderInfo = ({ id }: { id: Id }) => getPurchaseorder(id)
export const purchaseOrderExpressPublish = (body: object) => post(`${ORDER}/expressPublish`, body)
export const getPurchaseOrderByUuid = (uuid: string) =>
  readByPost<{ purchaseOrder: PurchaseOrderForm }>(ORDER + path`/getPurchaseOrderByUuid/${uuid}`)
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
  withLists(get<{ userList: Member[] }>(ORDER + path`/getPurchaseSupplier/${id}`), { userList: [] })
export const pushOrderToSupplier = (data: { pushOrderId: Id; pushUserId: number }) =>
  post(`${ORDER}/pushOrderToSupplier`, data)

export const checkDeliverGoods = (id: Id) => get(ORDER + path`/checkDeliverGoods/${id}`)
/** Makes one transport requirement for each receiving address. */
export const deliver = (body: Delivery) => post(`${ORDER}/deliver`, body)
export const listWaybillByPurchaseOrder = (id: Id) =>
  get<Waybill[]>(ORDER + path`/listWaybillByPurchaseOrder/${id}`)
/** Answers the key by which the sales order page asks for the chosen orders. */
export const verifyMultiplePurchaseorderTosale = (ids: Id[]) =>
  readByPost<string>(`${ORDER}/verifyMultiplePurchaseorderTosale`, ids)

export const returnGoods = (id: Id) => post(WAYBILL + path`/returnGoods/${id}`)
export const autoPurchaseTuiBu = (id: Id) => post(WAYBILL + path`/autoPurchaseTuiBu/${id}`)
export const autoPurchaseOffset = (id: Id) => post(WAYBILL + path`/autoPurchaseOffset/${id}`)

/** Takes the order's lines alone, or the whole order with them. */
export const addPurchaseTuiBu = (
  body: { steelItemList: EntryLine[] } | { itemList: EntryLine[] },
) => post(`${ORDER}/addPurchaseTuiBu`, body)
export const getPurchaseOffsetItem = (id: Id) =>
  readByPost<{ itemList: OffsetLine[] }>(ORDER + path`/getPurchaseOffsetItem/${id}`)
export const addPurchaseOffset = (body: { steelItemList: OffsetLine[] }) =>
  post(`${ORDER}/addPurchaseOffset`, body)

// Further calls, for services that offer them.
const CHART = '/steel/purchase/purchaseorderChart'

export const getPurchaseItemList = (id: Id) =>
  get(path`/purchase/purchaseorder/getPurchaseItemList/${id}`)
export const purchaseorderSync = (id: Id) =>
  post(path`/purchase/purchaseorder/purchaseorderSync/${id}`)
export const addPurchaseorder = (body: object) => post(`${ORDER}/add`, body)
export const addPurchaseItemWuliu = (body: object) => post(`${ORDER}/addPurchaseItemWuliu`, body)
export const changeItemExtCode = (body: object) => post(`${ORDER}/changeItemExtCode`, body)
export const getPurReceiveCompanyByPurContract = (id: Id) =>
  readByPost(ORDER + path`/getPurReceiveCompanyByPurContract/${id}`)
export const getPurchaseOrderContractList = (id: Id) =>
  get(ORDER + path`/getPurchaseOrderContractList/${id}`)
export const getWaybillacceptList = (id: Id) => get(ORDER + path`/getWaybillacceptList/${id}`)
export const initPurchaseOrderAdd = () => post(`${ORDER}/initPurchaseOrderAdd`)
export const listPurchaseorderBySalesBill = (id: Id) =>
  get(ORDER + path`/listPurchaseorderBySalesBill/${id}`)
export const listPurchaseorderBySalesStatement = (id: Id) =>
  get(ORDER + path`/listPurchaseorderBySalesStatement/${id}`)
export const purchaseCollect = (query?: ListQuery) => get(`${ORDER}/purchaseCollect`, query)
export const purchaseorderFileUpload = (body: object) =>
  post(`${ORDER}/purchaseorderFileUpload`, body)
export const purchaseorderRepair = (id: Id) => post(ORDER + path`/purchaseorderRepair/${id}`)
export const purchaseorderSyncWaybill = (id: Id) =>
  post(ORDER + path`/purchaseorderSyncWaybill/${id}`)
export const pushPurchaseorder = (id: Id) => post(ORDER + path`/pushPurchaseorder/${id}`)
export const salesOrder2Purchase = (body: object) => post(`${ORDER}/salesOrder2Purchase`, body)
export const selectCapitalListByPurchase = (id: Id) =>
  get(ORDER + path`/selectCapitalListByPurchase/${id}`)
export const selectCapitalStatementByPurchase = (id: Id) =>
  get(ORDER + path`/selectCapitalStatementByPurchase/${id}`)
export const submitOrder = (id: Id) => post(ORDER + path`/submitOrder/${id}`)
export const transferDatas = () => post(`${ORDER}/transferDatas`)
export const delPurchaseorder = (id: Id) => del(ORDER + path`/${id}`)
export const chartOnDateBySeller = (first: Id, second: Id) =>
  get(CHART + path`/chartOnDateBySeller/${first}/${second}`)
export const chartOnDateBySysuser = (first: Id, second: Id) =>
  get(CHART + path`/chartOnDateBySysuser/${first}/${second}`)
export const chartOnDayBySeller = () => get(`${CHART}/chartOnDayBySeller`)
export const chartOnDayBySysuser = () => get(`${CHART}/chartOnDayBySysuser`)
export const chartOnMonthBySeller = () => get(`${CHART}/chartOnMonthBySeller`)
export const chartOnMonthBySysuser = () => get(`${CHART}/chartOnMonthBySysuser`)
export const chartOnWeekBySeller = () => get(`${CHART}/chartOnWeekBySeller`)
export const chartOnWeekBySysuser = () => get(`${CHART}/chartOnWeekBySysuser`)
