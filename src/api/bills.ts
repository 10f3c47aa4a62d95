/*
 * Builds one set of calls on bills and makes it twice, for sales and for purchases. A call added
 * or changed in `billCalls` therefore changes for both sides, and both paths have to offer it.
 */
import type { Sending } from '@common/company'
import type { Id, ListQuery } from '@common/protocol'
import type { Bill, BillDraft, BillRow } from '@common/sales-bill'
import { del, get, list, path, post, put } from './request'

/** The seller and the customer reach a bill by the same calls, each under a path of its own. */
const billCalls = (base: string) => ({
  listSalesbill: (query: ListQuery) => list<BillRow>(`${base}/list`, query),
  // The base is joined on outside the `path` tag, which gets only the part with the id.
  getSalesbill: (id: Id) => get<Bill>(base + path`/${id}`),
  /** Makes a bill of the draft's checked lines. */
  salesOrderStatement: (draft: BillDraft) => post(`${base}/salesOrderStatement`, draft),
  salesbillListUpdate: (bill: Bill) => post(`${base}/salesbillListUpdate`, bill),
  // May answer with null in place of a `Sending`, so callers can't count on one.
  pushSalesbill: (id: Id) => post<Sending | null>(base + path`/pushSalesbill/${id}`),
  confirmSalesbill: (id: Id) => post(base + path`/confirmSalesbill/${id}`),
  backSalesbill: (id: Id) => post(base + path`/backSalesbill/${id}`),

  // Further calls, for services that offer them.
  addSalesbill: (bill: Bill) => post(base, bill),
  // Puts to the base, where `salesbillListUpdate` posts the same type to a path below it.
  updateSalesbill: (bill: Bill) => put(base, bill),
  delSalesbill: (id: Id) => del(base + path`/${id}`),
  getInfoiceApply: (id: Id) => get(base + path`/getInfoiceApply/${id}`),
  getSalesbillToPurchase: (id: Id) => get(base + path`/getSalesbillToPurchase/${id}`),
  // The order of the ids matters: 12 and 34 ask for `/getInfos/12/34`.
  getSalesbillxx: (first: Id, second: Id) => get(base + path`/getInfos/${first}/${second}`),
  listSalesOrderBySalesbillId: (query: ListQuery) =>
    get(`${base}/listSalesOrderBySalesbillId`, query),
  listSalesbillBySalesOrderId: (query: ListQuery) => get(`${base}/listBySalesOrderId`, query),
  listWaybillByCapitalSalesbill: (id: Id) =>
    get(base + path`/selectWaybillByCapitalSalesbill/${id}`),
  selectCapitalSalesbillByContract: (id: Id) =>
    get(base + path`/selectCapitalSalesbillByContract/${id}`),
})

/**
 * `getSalesbill(7)` asks for `/steel/capital/salesbill/7` in this set, and for
 * `/steel/capital/purchasebill/7` in the next.
 */
export const salesBills = billCalls('/steel/capital/salesbill')
export const purchaseBills = billCalls('/steel/capital/purchasebill')
