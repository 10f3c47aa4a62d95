/*
 * Keeps warehouses, the orders that bring goods in or take them out, and the stock that results.
 * Both kinds of order share one draft type and one call for adding, but are saved after an edit
 * through different calls. Stock can be read line by line or in groups, depending on who asks. The
 * calls at the end handle single movements and stock lines directly, without an order.
 */
import type { Id, ListQuery } from '@common/protocol'
import type {
  OrderScans,
  Recorditem,
  Stock,
  StockGroup,
  Warehouse,
  WarehouseFields,
  WarehouseOrder,
  WarehouseOrderDraft,
} from '@common/warehouse'
import { del, get, list, path, post, put } from './request'
import { withLists } from './with-lists'

const BASE = '/steel/warehouse'
const WAREHOUSES = `${BASE}/warehouse`
const ORDERS = `${BASE}/warehouseOrder`

export const listWarehouse = (query: ListQuery) => list<Warehouse>(`${WAREHOUSES}/list`, query)
/** For pickers; filters by `name`. */
export const listsWarehouse = (query?: ListQuery) =>
  list<Warehouse>(`${BASE}/steel/warehouse/lists`, query)
export const getWarehouse = (id: Id) => get<Warehouse>(WAREHOUSES + path`/${id}`)
export const addWarehouse = (warehouse: Partial<WarehouseFields>) => post(WAREHOUSES, warehouse)
export const updateWarehouse = (warehouse: Partial<Warehouse>) => put(WAREHOUSES, warehouse)
export const delWarehouse = (id: Id) => del(WAREHOUSES + path`/${id}`)

export const listWarehouseOrder = (query: ListQuery) =>
  list<WarehouseOrder>(`${ORDERS}/list`, query)
/**
 * An order's goods are in `itemList`, which is named here so that pages can go through it without
 * checking for a missing list.
 */
export const getWarehouseOrder = (id: Id) =>
  withLists(get<WarehouseOrder>(ORDERS + path`/${id}`), { itemList: [] })
/**
 * Takes inbound and outbound orders alike. After an edit the two part ways: `updateWarehouseOrder`
 * for inbound, `updateEditInWarehouse` for outbound.
 */
export const addWarehouseOrder = (order: WarehouseOrderDraft) => post(ORDERS, order)
/** Saves an edited inbound order. */
export const updateWarehouseOrder = (order: WarehouseOrderDraft) => put(ORDERS, order)
/** Despite its name, saves an edited outbound order. */
export const updateEditInWarehouse = (order: WarehouseOrderDraft) => post(`${ORDERS}/editIn`, order)
/**
 * Sends just the scans to an address of their own, so the rest of the order need not be sent
 * again.
 */
export const updateWarehouseUrl = (scans: OrderScans) => post(`${ORDERS}/editUrl`, scans)
export const delWarehouseOrder = (id: Id) => del(ORDERS + path`/${id}`)

/**
 * Answers single stock lines, whereas the two lists below answer a `StockGroup` per row, so their
 * rows cannot stand in for each other.
 */
export const listStock = (query: ListQuery) => list<Stock>(`${BASE}/stock/list`, query)
/** The stock that an outbound order can draw on. */
export const getListStock = (query: ListQuery) => list<StockGroup>(`${BASE}/stock/listStock`, query)
/** The stock as a purchase plan sees it; filters by `goodsCate`. */
export const getListIn = (query: ListQuery) => list<StockGroup>(`${BASE}/stock/listIn`, query)
/**
 * The direction is part of the address, not of the query: `listChukuRecorditem` below is its
 * counterpart, with the same type of row.
 */
export const listRukuRecorditem = (query: ListQuery) =>
  list<Recorditem>(`${BASE}/recorditem/listRukuRecorditem`, query)

// The upkeep of single movements and stock lines, for services that offer it.
const RECORDS = `${BASE}/record`
/**
 * The stock lists further up build their addresses from `BASE`, so a change here does not reach
 * them.
 */
const STOCK = `${BASE}/stock`

export const listChukuRecorditem = (query: ListQuery) =>
  list<Recorditem>(`${BASE}/recorditem/listChukuRecorditem`, query)
export const listRecord = (query: ListQuery) => list(`${RECORDS}/list`, query)
/**
 * Like `listChukuRecord`, this has its own address beside the plain `list`, so the kind of record
 * need not be given in the query.
 */
export const listRukuRecord = (query: ListQuery) => list(`${RECORDS}/rukulist`, query)
export const listChukuRecord = (query: ListQuery) => list(`${RECORDS}/chukulist`, query)
export const getRecord = (id: Id) => get(RECORDS + path`/${id}`)
export const addRecord = (record: object) => post(RECORDS, record)
export const updateRecord = (record: object) => put(RECORDS, record)
export const delRecord = (id: Id) => del(RECORDS + path`/${id}`)
export const getStock = (id: Id) => get<Stock>(STOCK + path`/${id}`)
export const addStock = (stock: Stock) => post(STOCK, stock)
export const updateStock = (stock: Stock) => put(STOCK, stock)
export const delStock = (id: Id) => del(STOCK + path`/${id}`)
