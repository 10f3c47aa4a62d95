/*
 * Defines the five kinds of record behind the warehouses, and their paths. They hang together by
 * ids: rows belong to an order by `orderId`, an inbound row adds to a stock line by `stockId`, and
 * an outbound row draws on an inbound row by `orderNoId`. Weights left in stock are held on both
 * inbound rows and stock lines, so they must be recounted whenever rows change.
 */
import type { StoredGoods, WarehouseFields, WarehouseOrderParty } from '@common/warehouse'
import type { Context } from '../core/call'
import { FirmKind, type Owned } from '../core/kind'

export const BASE_PATH = '/steel/warehouse'
export const WAREHOUSE_PATH = `${BASE_PATH}/warehouse`
export const WAREHOUSE_ORDER_PATH = `${BASE_PATH}/warehouseOrder`
export const STOCK_PATH = `${BASE_PATH}/stock`

interface WarehouseOrderFields extends WarehouseOrderParty {
  orderNo: string
  type: number
  source: number
  warehouseId: number
  warehouseName: string | null
  totalWeight: number
  totalPrice: number
  warehouseUrl: string
  remark: string
}

interface RowFields extends StoredGoods {
  orderId: number
  changeWeight: number
  totalUnit: string | null
  unitPrice: number
  totalPrice: number
  remark: string
}

interface InboundFields extends RowFields {
  /** The stock line that the row adds to. */
  stockId: number
  /** What no outbound row has drawn yet. */
  stockWeight: number
}

interface OutboundFields extends RowFields {
  /**
   * The id of the inbound row drawn from, not of an order, whatever the name suggests.
   */
  orderNoId: number
  /**
   * Stored as typed in the form; the stock count doesn't set it.
   */
  endStockWeight: number
}

interface StockFields extends StoredGoods {
  source: number
  stockWeight: number
}

export type WarehouseOrderRecord = Owned<WarehouseOrderFields>
export type InboundRow = Owned<InboundFields>

export const warehouses = new FirmKind<WarehouseFields>('warehouse', {
  label: '仓库',
  search: (warehouse) => [warehouse.name, warehouse.warehouseContactName],
})

export const warehouseOrders = new FirmKind<WarehouseOrderFields>('warehouseOrder', {
  label: '出入库单',
  indexes: ['warehouseId'],
  search: (order) => [order.orderNo, order.warehouseName],
})

/**
 * Rows are fetched by order when it is saved, and by stock line when the entries of that line are
 * listed.
 */
export const inboundRows = new FirmKind<InboundFields>('inboundRow', {
  label: '入库产品',
  indexes: ['orderId', 'stockId'],
})

export const outboundRows = new FirmKind<OutboundFields>('outboundRow', {
  label: '出库产品',
  indexes: ['orderId', 'orderNoId'],
})

export const stocks = new FirmKind<StockFields>('stock', { label: '库存', indexes: ['goodsSkuId'] })

/** The outbound rows that draw on an inbound row. */
export const drawingsOn = (context: Context, row: { id: number }) =>
  outboundRows.all(context, { orderNoId: row.id })
