/*
 * Ties the warehouse routes, lists, dictionaries and demo data into the one area that the server
 * takes in. Requests that change orders go to `orders.ts`, and `dropRows` undoes an order's effect
 * on stock when it is deleted. Mind the two ways of editing: `put` saves inbound orders, while
 * `editIn`, despite its name, saves outbound ones. Units in the dictionary are numbered from 1 by
 * their place in the list, so changing their order would change what a number means.
 */
import { NO, YES } from '@common/flag'
import { ENTERED_BY_HAND, MOVEMENT, WAREHOUSE } from '@common/warehouse'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { filterText, listPage, resource } from '../core/resource'
import { get, post, put } from '../core/route'
import { addWarehouseOrder, attachScans, bySource, dropRows, editWarehouseOrder } from './orders'
import {
  BASE_PATH,
  inboundRows,
  WAREHOUSE_ORDER_PATH,
  warehouseOrders,
  STOCK_PATH,
  stocks,
  warehouses,
} from './records'
import { seedWarehouses } from './seed'
import {
  warehouseOrderView,
  RECORDED_BY_HAND,
  recorditem,
  stockGroup,
  stockIdsMatching,
} from './views'
import { warehouseRoutes } from './warehouses'

function listStock(call: Call) {
  const search = filterText(call.input.searchName)
  // The search text is turned into stock ids here, and the filter below gets those in place of the
  // text. Without a text `id` is undefined, which differs from an empty list of matches.
  const id = search ? stockIdsMatching(call, search) : undefined
  return listPage(
    call,
    stocks,
    { ...bySource(call), search: undefined, id },
    { contain: ['goodsCate'] },
  )
}

/**
 * Makes a handler for each of two routes. `listStock` passes `{ above: 0 }` and so leaves out
 * lines with nothing left; `listIn` passes nothing and shows those too.
 */
const listGroups = (stockWeight?: { above: number }) => (call: Call) =>
  listPage(
    call,
    stocks,
    { firm: call.firmId, stockWeight },
    { contain: ['goodsCate'], row: (stock) => stockGroup(call, stock) },
  )

function listRecorditems(call: Call) {
  // The stock line is looked up through `own` before its id is used, so the request's raw value
  // does not reach the filter.
  const scope = { firm: call.firmId, stockId: stocks.own(call, call.input.stockId).id }
  return listPage(call, inboundRows, scope, { row: (row) => recorditem(call, row) })
}

/**
 * Warehouses, and a ledger of their stock that is kept by hand, apart from orders and waybills.
 * Each outbound row takes from one inbound row, in that row's warehouse. What is left of a row, and
 * the stock of its product and origin, are counted anew after every change (`stock.ts`); nothing
 * may take either below 0.
 */
export const warehouseArea: Area = {
  name: 'warehouse',
  routes: [
    ...warehouseRoutes,
    get(`${BASE_PATH}/steel/warehouse/lists`, (call) =>
      listPage(call, warehouses, { firm: call.firmId }, { contain: ['name'] }),
    ),
    ...resource(WAREHOUSE_ORDER_PATH, warehouseOrders, {
      getVisible: warehouseOrderView,
      remove: dropRows,
    }),
    get(`${WAREHOUSE_ORDER_PATH}/list`, (call) =>
      listPage(call, warehouseOrders, bySource(call), { equal: ['type'], isEdited: true }),
    ),
    post(WAREHOUSE_ORDER_PATH, addWarehouseOrder),
    put(WAREHOUSE_ORDER_PATH, editWarehouseOrder(MOVEMENT.inbound)),
    post(`${WAREHOUSE_ORDER_PATH}/editIn`, editWarehouseOrder(MOVEMENT.outbound)),
    post(`${WAREHOUSE_ORDER_PATH}/editUrl`, attachScans),
    get(`${STOCK_PATH}/list`, listStock),
    get(`${STOCK_PATH}/listStock`, listGroups({ above: 0 })),
    get(`${STOCK_PATH}/listIn`, listGroups()),
    get(`${BASE_PATH}/recorditem/listRukuRecorditem`, listRecorditems),
  ],
  dictionaries: {
    steel_common_status: [
      [WAREHOUSE.open, '正常', 'success'],
      [WAREHOUSE.closed, '停用', 'danger'],
    ],
    warehouse_is_default: [
      [YES, '是'],
      [NO, '否'],
    ],
    steel_warehouse_source: [[ENTERED_BY_HAND, '手动录入', 'primary']],
    stock_source: [[ENTERED_BY_HAND, '手动录入', 'primary']],
    warehouse_record_type: [[RECORDED_BY_HAND, '手动', 'info']],
    stock_record: [
      [MOVEMENT.inbound, '入库', 'success'],
      [MOVEMENT.outbound, '出库', 'warning'],
    ],
    warehouse_order_unit: ['吨', '件', '捆', '卷', '张', '根'].map((unit, at) => [at + 1, unit]),
  },
  seed: seedWarehouses,
}
