import { decimal, roundMoney, sum, sumOf } from '@common/decimal'
import { pick } from '@common/loose'
import {
  drawnFrom,
  GOODS_FIELDS,
  MOVEMENT,
  rowTotal,
  type Recorditem,
  type Stock,
  type StockGroup,
  type StockRow,
} from '@common/warehouse'
import type { Call } from '../core/call'
import {
  drawingsOn,
  inboundRows,
  warehouseOrders,
  outboundRows,
  type InboundRow,
  type WarehouseOrderRecord,
} from './records'

/** The dictionary "warehouse_record_type" has no other entry: goods are only entered by hand. */
export const RECORDED_BY_HAND = 0

function outboundItems(call: Call, order: WarehouseOrderRecord) {
  const rows = outboundRows.all(call, { orderId: order.id })
  return rows.map((row) => {
    const source = inboundRows.get(call, row.orderNoId)
    // An edited order may keep what it holds, and draw what is left.
    const limit = sum([source.stockWeight, drawnFrom(rows, source.id)])
    const drawn = { changeWeightShow: limit, singWeight: limit, unitPrices: source.unitPrice }
    return { ...row, ...drawn, sundryCharges: 0, freight: 0 }
  })
}

export const warehouseOrderView = (order: WarehouseOrderRecord, call: Call) => ({
  ...order,
  itemList:
    order.type === MOVEMENT.inbound
      ? inboundRows.all(call, { orderId: order.id })
      : outboundItems(call, order),
})

function stockRow(call: Call, row: InboundRow): StockRow {
  const order = warehouseOrders.get(call, row.orderId)
  const left = { ...row, changeWeight: row.stockWeight }
  return {
    ...pick(left, [...GOODS_FIELDS, 'id', 'changeWeight', 'stockWeight', 'unitPrice', 'totalUnit']),
    ...pick(order, ['warehouseName', 'sysUserName', 'createTime']),
    statementId: order.orderNo,
    supplierName: order.supplierName ?? null,
    type: RECORDED_BY_HAND,
    changeType: MOVEMENT.inbound,
    totalPrice: Number(rowTotal(left)),
  }
}

/** A stock line with the inbound rows of which something is left. */
export const stockGroup = (call: Call, stock: Stock): StockGroup => ({
  ...stock,
  inRrecordList: inboundRows
    .all(call, { stockId: stock.id, stockWeight: { above: 0 } })
    .map((row) => stockRow(call, row)),
})

export function recorditem(call: Call, row: InboundRow): Recorditem {
  const order = warehouseOrders.get(call, row.orderId)
  const drawings = drawingsOn(call, row)
  const weight = sumOf(drawings, (drawing) => drawing.changeWeight)
  const goodsValue = sumOf(drawings, (drawing) =>
    decimal(drawing.changeWeight).times(drawing.unitPrice),
  )
  const times = drawings.map((drawing) => warehouseOrders.get(call, drawing.orderId).createTime)
  return {
    ...pick(row, [...GOODS_FIELDS, 'id']),
    warehouseName: order.warehouseName,
    truckNum: null,
    rukuTotalWeight: row.changeWeight,
    rukuUnitPrice: row.unitPrice,
    rukuTotalPrice: row.totalPrice,
    rukuTime: order.createTime,
    chukuTotalWeight: weight,
    // Of several drawings: their mean price, without storage fees, and the time of the last.
    chukuUnitPrice: weight && roundMoney(decimal(goodsValue).div(weight)),
    chukuTotalPrice: sumOf(drawings, (drawing) => drawing.totalPrice),
    chukuTime: times.sort().at(-1) ?? null,
  }
}

/** The stock lines that the orders with this warehouse name or number have moved. */
export function stockIdsMatching(call: Call, search: string) {
  const firm = call.firmId
  const orderId = warehouseOrders.distinct(call, 'id', { firm, search })
  const drawnOn = outboundRows.distinct(call, 'orderNoId', { orderId })
  return [{ orderId }, { firm, id: drawnOn }].flatMap((rows) =>
    inboundRows.distinct(call, 'stockId', rows),
  )
}
