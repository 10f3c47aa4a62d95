/*
 * Reads and saves sales orders, and turns orders into others: purchases into a sale, a sale into a
 * purchase, several orders into a bill. Some of these take two steps, where a first call answers a
 * key and a second reads the draft by it. Calls that read are sent by GET or `readByPost` and may
 * be repeated when cut off, while plain posts are not. Simple calls at the end are built by four
 * small factories.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { PurchaseOrderForm } from '@common/purchase-order'
import type { BillDraft } from '@common/sales-bill'
import type {
  GoodsToBuy,
  NewSalesOrder,
  PurchaseToSell,
  SalesOrder,
  SalesOrderDraft,
  SalesOrderRow,
  SoldWaybill,
} from '@common/sales-order'
import { del, get, list, path, post, readByPost } from './request'
import { withLists } from './with-lists'

/**
 * Both bases are joined on outside `path`, as it encodes its values and would turn their slashes
 * into %2F.
 */
const ORDER = '/steel/sales/salesorder'
const PURCHASE = '/steel/purchase/purchaseorder'

export const listSalesorder = (query: ListQuery) => list<SalesOrderRow>(`${ORDER}/list`, query)
export const getSalesorder = (id: Id) =>
  withLists(get<SalesOrder>(ORDER + path`/${id}`), { itemList: [] })
export const salesorderEdit = (order: SalesOrder) => post(`${ORDER}/salesorderEdit`, order)
export const listWaybillBySaleOrder = (id: Id) =>
  get<SoldWaybill[]>(ORDER + path`/selectWaybillBySaleOrder/${id}`)

/** `key` is what `verifyMultiplePurchaseorderTosale` answered. */
export const getMultiplePurchaseorderTosale = (key: string) =>
  withLists(readByPost<SalesOrderDraft>(PURCHASE + path`/getMultiplePurchaseorderTosale/${key}`), {
    purchaseOrderIds: [],
    addressList: [],
    waybillAcceptAll: [{ itemList: [] }],
  })
/**
 * A plain post, since it saves: a second try could create the order twice.
 */
export const multiplePurchaseOrder2Sale = (order: NewSalesOrder) =>
  post(`${ORDER}/multiplePurchaseOrder2Sale`, order)

export const getPurchaseOrderToSale = (id: Id) =>
  withLists(get<PurchaseToSell>(PURCHASE + path`/getPurchaseorderTosale/${id}`), { itemList: [] })
export const purchaseOrder2Sale = (order: object) => post(`${ORDER}/purchaseOrder2Sale`, order)

/** Prepares a bill from the orders; answers the key by which `getSalesBillInfo` reads it. */
export const statementSalesorder = (ids: Id[]) =>
  post<{ uuid: string }>(ORDER + path`/statementSalesorder/${ids}`)
/**
 * Needs the `uuid` from `statementSalesorder`, so that call must have been answered first. Reading
 * by the key is repeatable, unlike the preparing.
 */
export const getSalesBillInfo = (uuid: string) =>
  withLists(readByPost<{ salesBill: BillDraft }>(ORDER + path`/getSalesBillInfo/${uuid}`), {
    salesBill: { itemList: [] },
  })

export const getSalesOrderInfoToBuy = (id: Id) =>
  readByPost<GoodsToBuy>(ORDER + path`/getSalesOrderInfoToBuy/${id}`)
/**
 * The path has no id, so the form itself must carry `salesOrderId`; it goes to the purchase path,
 * not to that of sales orders.
 */
export const salesOrderToBuy = (form: PurchaseOrderForm & { salesOrderId: Id }) =>
  post(`${PURCHASE}/salesOrderToBuy`, form)

// Further calls on sales orders, for services that offer them.
const reads = (name: string) => (id: Id) => get(`${ORDER}/${name}` + path`/${id}`)
/**
 * Posts with the id in the path and no form: `acts('submitOrder')(7)` goes to
 * '/steel/sales/salesorder/submitOrder/7'. The name is joined unencoded, so it must be a fixed
 * text, not input.
 */
const acts = (name: string) => (id: Id) => post(`${ORDER}/${name}` + path`/${id}`)
/**
 * Posts a form to a path without an id, so a record that is meant must be named in the body.
 */
const sends = (name: string) => (body?: object) => post(`${ORDER}/${name}`, body)
/**
 * A GET whose fields go into the address; null and '' are left out there, but 0 is sent.
 */
const asks = (name: string) => (query?: ListQuery) => get(`${ORDER}/${name}`, query)

export const addSalesorder = sends('add')
/**
 * Posted to a path of its own, where receivables and refunds use `put` on the base path.
 */
export const updateSalesorder = sends('edit')
export const delSalesorder = (id: Id) => del(ORDER + path`/${id}`)
export const salesorderAdd = sends('salesorderAdd')
export const relevancePurchaseOrder = sends('relevancePurchaseOrder')
export const getRelevancePurchaseList = acts('getRelevancePurchaseList')
export const getSalesOrderContractList = reads('getSalesOrderContractList')
export const getSalesOrderListByPurchase = asks('getSalesOrderListByPurchase')
export const getSalesorderToEdit = reads('getSalesorderToEdit')
/**
 * Written out in full because it lies outside ORDER, so `reads` cannot build it.
 */
export const getSalesorderStatement = (id: Id) =>
  get(path`/steel/capital/statement/listSalesStatement/${id}`)
export const listByCapitalBill = asks('listByCapitalBill')
export const listPurchaseContractBySaleOrderId = reads('listPurchaseContractBySaleOrderId')
export const listSalesContractBySaleOrderId = reads('listSalesContractBySaleOrderId')
export const selectCapitalList = reads('selectCapitalList')
export const selectCapitalStatementBySaleId = reads('selectCapitalStatementBySaleId')
export const selectPurchaseOrderListBySaleOrderId = reads('selectPurchaseOrderListBySaleOrderId')
export const submitOrder = acts('submitOrder')
export const preAdoptOrder = acts('preAdoptOrder')
export const preRejectOrder = acts('preRejectOrder')
export const finalAdoptOrder = acts('finalAdoptOrder')
export const finalRejectOrder = acts('finalRejectOrder')
/**
 * The ids fill the path in the order given; nothing in the types catches a swap.
 */
export const pushOrderToCustomer = (first: Id, second: Id) =>
  post(ORDER + path`/pushOrderToCustomer/${first}/${second}`)
export const agreementUpload = sends('agreementUpload')
export const purchaseAgreementUpload = acts('purchaseAgreementUpload')
export const saleToPurchase = acts('saleToPurchase')
export const salesOrderSync = acts('salesOrderSync')
export const salesOrderRepair = reads('salesOrderRepair')
export const purchaseSalesAysnc = asks('purchaseSalesAysnc')
export const salesOrderDataPush = sends('salesOrderDataPush')
export const salesitem = sends('salesitem')
export const salesOrderDeliver = (body: object) =>
  post('/express/express/waybill/createWayBill', body)
