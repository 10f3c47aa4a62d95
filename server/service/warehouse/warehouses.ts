/*
 * Serves the list of warehouses and lets them be added, changed and removed. After a save, the
 * hook below clears the default mark on the firm's other warehouses and copies the name to the
 * orders.
 */
import type { Warehouse } from '@common/warehouse'
import type { Call } from '../core/call'
import { required } from '../core/fields'
import { refuse } from '../core/reply'
import { resource } from '../core/resource'
import { readWarehouse } from './forms'
import { warehouseOrders, WAREHOUSE_PATH, warehouses } from './records'

function keepOneDefault({ id, isDefault }: Warehouse, call: Call) {
  if (!isDefault) return
  // The saved warehouse can match this query too, hence the check of the id. Unmarking a default
  // picks no other in its place.
  for (const other of warehouses.all(call, { firm: call.firmId, isDefault })) {
    if (other.id === id) continue
    warehouses.update(call, other, { isDefault: 0 })
    call.touched.add(other.id)
  }
}

/** Orders and stock show a warehouse's name and are searched by it, so they follow a new one. */
function passOnName({ id, name }: Warehouse, call: Call) {
  if (!name) return
  // Rewriting the orders is enough, since stock rows take the name from their order and the stock
  // search goes through orders.
  for (const order of warehouseOrders.all(call, { warehouseId: id })) {
    warehouseOrders.update(call, order, { warehouseName: name })
  }
}

export const warehouseRoutes = resource(WAREHOUSE_PATH, warehouses, {
  list: {},
  getVisible: (warehouse) => warehouse,
  // Only a new warehouse must have a name; a change may leave it out.
  add(call) {
    const warehouse = readWarehouse(call)
    return { ...warehouse, name: required(warehouse.name, '请填写名称') }
  },
  update: (_, call) => readWarehouse(call),
  saved(warehouse, call) {
    keepOneDefault(warehouse, call)
    passOnName(warehouse, call)
  },
  remove({ id }, call) {
    if (warehouseOrders.count(call, { warehouseId: id })) refuse('该仓库已有出入库单，不能删除')
  },
})
