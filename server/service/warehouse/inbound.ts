/*
 * Stores the rows of inbound orders and keeps the stock in step with them. Typed rows are matched
 * to former ones by id and then updated or created; what outbound orders have drawn is checked
 * against the result, rows left over are removed, and the stock is recounted last. Deleting an
 * order takes the same path with no typed rows.
 */
import { findById, joined } from '@common/loose'
import { skus } from '../catalogue/records'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { readRows, totalOf } from './forms'
import {
  drawingsOn,
  inboundRows,
  warehouseOrders,
  type InboundRow,
  type WarehouseOrderRecord,
} from './records'
import { drawnOf, recount, stockLineOf } from './stock'

export const nameOf = (row: InboundRow) => joined([row.goodsCate, row.goodsMaterial, row.goodsSpec])

function goodsOf(call: Call, skuId: unknown) {
  const sku = skus.get(call, skuId)
  return {
    goodsSkuId: sku.id,
    goodsCateId: sku.breedId,
    goodsCate: sku.breedName,
    goodsMaterialId: sku.materialId,
    goodsMaterial: sku.materialName,
    goodsSpecId: sku.modelId,
    goodsSpec: sku.modelName,
  }
}

/** What has gone out of a row must have been there: those goods, in that warehouse. */
function checkCovers(
  call: Call,
  order: WarehouseOrderRecord,
  former: InboundRow,
  row?: InboundRow,
) {
  // One drawing is enough to know the warehouse, since `checkPlaces` keeps the goods of an
  // outbound order in that order's warehouse.
  const [drawing] = drawingsOn(call, former)
  if (!drawing) return
  const drawn = drawnOf(call, former)
  const said = `${nameOf(former)}已出库${drawn.toFixed(3)}吨`
  if (row?.goodsSkuId !== former.goodsSkuId) refuse(`${said}，不能删除`)
  // With 30 tonnes drawn from a row of 62.517, its weight may be lowered to 30 but not to 29.999.
  if (row.changeWeight < drawn) refuse(`${said}，入库重量不能小于已出库重量`)
  if (warehouseOrders.get(call, drawing.orderId).warehouseId !== order.warehouseId)
    refuse(`${said}，不能更换仓库`)
}

/** Stores the rows of an inbound order in place of its former ones, and answers them. */
export function storeInbound(
  call: Call,
  order: WarehouseOrderRecord,
  typed: ReturnType<typeof readRows>,
) {
  const former = inboundRows.all(call, { orderId: order.id })
  // A former row leaves this set once matched, so an id typed twice updates it once and creates a
  // new row the second time.
  const unmatched = new Set(former)

  const rows = typed.map(({ id, goodsSkuId, orderNoId, endStockWeight, ...row }) => {
    const goods = { ...goodsOf(call, goodsSkuId), goodsSteelmill: row.goodsSteelmill }
    const stockId = stockLineOf(call, goods).id
    const fields = { ...row, ...goods, stockId, orderId: order.id, totalPrice: totalOf(row) }
    const stored = findById([...unmatched], id)
    // Nothing has been drawn from a new row, so all of its weight is in stock.
    if (!stored) return inboundRows.create(call, { ...fields, stockWeight: row.changeWeight })
    unmatched.delete(stored)
    return inboundRows.update(call, stored, fields)
  })

  for (const row of former) checkCovers(call, order, row, findById(rows, row.id))
  for (const row of unmatched) inboundRows.remove(call, row)
  // The former rows count as well: a row that changed its product or was removed leaves a stock
  // line that must shrink.
  recount(call, [...former, ...rows])
  return rows
}
