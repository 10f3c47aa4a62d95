import { timestamp } from '@common/days'
import { sumOf } from '@common/decimal'
import { ENTERED_BY_HAND, MOVEMENT } from '@common/warehouse'
import type { Call } from '../core/call'
import { parse } from '../core/fields'
import { refuse } from '../core/reply'
import { filterNumber, filterText } from '../core/resource'
import { besides } from '../core/saves'
import { readHeader, readRows, scansForm } from './forms'
import { storeInbound } from './inbound'
import { storeOutbound } from './outbound'
import { warehouseOrders, type WarehouseOrderRecord } from './records'

const SIDES = new Map<
  unknown,
  { prefix: string; store: typeof storeInbound | typeof storeOutbound }
>([
  [MOVEMENT.inbound, { prefix: 'RK', store: storeInbound }],
  [MOVEMENT.outbound, { prefix: 'CK', store: storeOutbound }],
])

const sideOf = (type: unknown) => SIDES.get(type) ?? refuse('出入库类型有误')

function storeRows(call: Call, order: WarehouseOrderRecord) {
  const rows: { changeWeight: number; totalPrice: number }[] = sideOf(order.type).store(
    call,
    order,
    readRows(call),
  )
  warehouseOrders.update(call, order, {
    totalWeight: sumOf(rows, (row) => row.changeWeight),
    totalPrice: sumOf(rows, (row) => row.totalPrice),
  })
  return { id: order.id }
}

export function addWarehouseOrder(call: Call) {
  const type = Number(filterText(call.input.type))
  const id = call.store.nextId()
  const orderNo = sideOf(type).prefix + timestamp().slice(0, 10).replaceAll('-', '') + id
  const blank = {
    source: ENTERED_BY_HAND,
    totalWeight: 0,
    totalPrice: 0,
    warehouseUrl: '',
    remark: '',
  }
  return storeRows(
    call,
    warehouseOrders.create(call, { ...readHeader(call, type), ...blank, orderNo, type }, id),
  )
}

/** Each way of saving is for one type of order; an order never changes its type. */
export const editWarehouseOrder = (type: number) => (call: Call) => {
  const order = warehouseOrders.own(call, call.input.id)
  if (order.type !== type) refuse('出入库类型有误')
  return storeRows(call, warehouseOrders.update(call, order, readHeader(call, type, order)))
}

/** The order's own form has no scans, so a colleague may be editing that meanwhile. */
export function attachScans(call: Call) {
  const order = warehouseOrders.own(call, call.input.id)
  call.subjects.delete(order.id)
  call.subjects.add(besides(order.id))
  warehouseOrders.update(call, order, parse(scansForm, call.body))
}

/** Before an order is deleted: undoes what it did to the stock. */
export const dropRows = (order: WarehouseOrderRecord, call: Call) =>
  void sideOf(order.type).store(call, order, [])

/** The filter sheets of orders and stock send the chosen source as `status`. */
export const bySource = (call: Call) => ({
  firm: call.firmId,
  status: undefined,
  source: filterNumber(call.input.status),
})
