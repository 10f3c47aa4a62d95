import { sum } from '@common/decimal'
import { findById, pick } from '@common/loose'
import { GOODS_FIELDS, NO_OUTBOUND_WEIGHT, OVERDRAWN, drawnFrom } from '@common/warehouse'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { readRows, totalOf } from './forms'
import { nameOf } from './inbound'
import {
  inboundRows,
  warehouseOrders,
  outboundRows,
  warehouses,
  type InboundRow,
  type WarehouseOrderRecord,
} from './records'
import { recount } from './stock'

/** The goods of an outbound order all lie in its warehouse. */
function checkPlaces(call: Call, { warehouseId }: WarehouseOrderRecord, sources: InboundRow[]) {
  const placeOf = (row: InboundRow) => warehouseOrders.get(call, row.orderId).warehouseId
  const elsewhere = sources.find((row) => placeOf(row) !== warehouseId)
  if (!elsewhere) return
  const said = (row: InboundRow) => `${nameOf(row)}存放在${warehouses.get(call, placeOf(row)).name}`
  // Another warehouse would only suit these goods, and not those.
  const other = sources.find((row) => placeOf(row) !== placeOf(elsewhere))
  if (other) refuse(`${said(elsewhere)}，${said(other)}，请按仓库分开出库`)
  refuse(`${said(elsewhere)}，请选择该仓库`)
}

/** Stores the rows of an outbound order in place of its former ones, and answers them. */
export function storeOutbound(
  call: Call,
  order: WarehouseOrderRecord,
  typed: ReturnType<typeof readRows>,
) {
  const former = outboundRows.all(call, { orderId: order.id })
  const unmatched = new Set(former)
  const drawings = typed.map((row) => ({
    ...row,
    orderNoId: row.orderNoId ?? refuse('请从库存中选择产品'),
  }))
  const sources = drawings.map((row) => inboundRows.own(call, row.orderNoId))
  checkPlaces(call, order, sources)

  const rows = drawings.map(({ id, goodsSkuId, ...row }, at) => {
    const source = sources[at]
    if (!row.changeWeight) refuse(NO_OUTBOUND_WEIGHT)
    // What the order holds is out of stock, but its own to keep.
    const available = sum([source.stockWeight, drawnFrom(former, source.id)])
    if (drawnFrom(drawings, source.id) > available) {
      refuse(`${OVERDRAWN}：${nameOf(source)}仅剩${available.toFixed(3)}吨`)
    }
    const goods = pick(source, GOODS_FIELDS)
    const fields = { ...goods, ...row, orderId: order.id, totalPrice: totalOf(row) }
    const stored = findById([...unmatched], id)
    if (!stored) return outboundRows.create(call, fields)
    unmatched.delete(stored)
    return outboundRows.update(call, stored, fields)
  })

  for (const row of unmatched) outboundRows.remove(call, row)
  recount(call, [...former.map((row) => inboundRows.get(call, row.orderNoId)), ...sources])
  return rows
}
