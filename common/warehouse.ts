import type { Check } from './check'
import { decimal, myFixed, sumOf, toNumber, type Figure } from './decimal'
import type { GoodsNames } from './goods-line'
import { sameId } from './loose'
import type { Id } from './protocol'

/** The `type` of a warehouse order. */
export const MOVEMENT = { outbound: 0, inbound: 1 } as const

/** The `source` of all that the app saves. */
export const ENTERED_BY_HAND = 0

/** The dictionary "steel_common_status". */
export const WAREHOUSE = { open: 0, closed: 1 } as const

type Text = string | null

export interface WarehouseFields {
  name: Text
  warehouseProvince: Text
  warehouseCity: Text
  warehouseDistrict: Text
  warehouseAddress: Text
  warehouseContactName: Text
  warehouseContactTel: Text
  warehouseSpareTel: Text
  influenceCause: Text
  resumeCause: Text
  specialExplain: Text
  suspendCause: Text
  warehouseExchange: Text
  warehouseLabel: Text
  /** A number of stars. */
  warehouseGrade: number | null
  isDefault: Id | null
  status: Id | null
  source: number
}

export interface Warehouse extends WarehouseFields {
  id: number
  createTime: string
}

/** Goods with their catalogue ids and their origin. */
export interface StoredGoods extends GoodsNames {
  goodsSkuId: number
  goodsCateId?: number
  goodsMaterialId?: number
  goodsSpecId?: number
  goodsSteelmill?: Text
}

export interface WarehouseOrderItem extends StoredGoods {
  id: number | null
  createTime?: string
  /** Tonnes taken in or out. */
  changeWeight: Figure
  /** The unit's label, not its value. */
  totalUnit?: Text
  unitPrice: Figure
  totalPrice: Figure
  remark: Text
  // The rest belongs to outbound rows.
  /** The inbound row that it is drawn from. */
  orderNoId?: number
  /** What that row held when it was picked; `singWeight` is the same figure, shown and editable. */
  changeWeightShow?: Figure
  singWeight?: Figure
  /** That row's price. */
  unitPrices?: Figure
  /** Despite its name, the storage fee in yuan. */
  endStockWeight?: Figure
  /** The weight last typed for any row that is drawn from the same inbound row. */
  startStockWeight?: Figure
  sundryCharges?: number
  freight?: number
}

/** Whom the goods come from or go to; an order has one of the two halves. */
export interface WarehouseOrderParty {
  supplierId?: Id | null
  sellerId?: Id | null
  supplierName?: Text
  supplierContactId?: Id | null
  supplierContact?: Text
  sellerContactTel?: Text
  sellerSpareTel?: Text
  supplierAddress?: Text
  customerId?: Id | null
  customerName?: Text
  buyerContactId?: Id | null
  receiveName?: Text
  receiveTel?: Text
  receiveAddress?: Text
  receiveProvince?: Text
  receiveCity?: Text
  receiveDistrict?: Text
  /** Province, city and district. */
  areaInfo?: Text[] | null
}

/** An order as its form holds it. */
export interface WarehouseOrderDraft extends WarehouseOrderParty {
  id?: number
  type?: number
  source?: number
  warehouseId: Id | null
  warehouseName: Text
  /** Only where the region was chosen by hand. */
  province?: string
  city?: string
  district?: string
  /** Both are sent empty. */
  filePickerList?: []
  totalUnit?: null
  itemList: WarehouseOrderItem[]
}

/** The scanned copies of the paper order. */
export interface OrderScans {
  id: number
  warehouseUrl: Text
  remark: Text
}

export interface WarehouseOrder extends Omit<WarehouseOrderDraft, 'id'>, OrderScans {
  orderNo: string
  totalWeight: Figure
  totalPrice: Figure
  sysUserName: string
  createTime: string
}

/** The stock of one product of one origin, over all warehouses. */
export interface Stock extends StoredGoods {
  id: number
  source: number
  stockWeight: number
  createTime: string
}

/** An inbound row as the pickers offer it: its `changeWeight` is what is left of it. */
export interface StockRow extends StoredGoods {
  id: number
  /** The inbound order's number. */
  statementId: string
  /** Where it lies; not every service says so. */
  warehouseName?: Text
  supplierName: Text
  sysUserName: string
  type: number
  changeType: number
  createTime: string
  changeWeight: number
  stockWeight: number
  unitPrice: number
  totalPrice: number
  totalUnit: Text
}

export interface StockGroup extends Omit<Stock, 'id' | 'source'> {
  inRrecordList: StockRow[]
}

/** One inbound row ("ruku") beside all that has gone out of it ("chuku"). */
export interface Recorditem extends StoredGoods {
  warehouseName: Text
  truckNum: Text
  rukuTotalWeight: Figure
  rukuUnitPrice: Figure
  rukuTotalPrice: Figure
  rukuTime: Text
  chukuTotalWeight: Figure
  chukuUnitPrice: Figure
  chukuTotalPrice: Figure
  chukuTime: Text
}

export const GOODS_FIELDS = [
  'goodsSkuId',
  'goodsCateId',
  'goodsCate',
  'goodsMaterialId',
  'goodsMaterial',
  'goodsSteelmill',
  'goodsSpecId',
  'goodsSpec',
] as const

type Priced = Pick<WarehouseOrderItem, 'unitPrice' | 'changeWeight' | 'endStockWeight'>

export const rowTotal = ({ unitPrice, changeWeight, endStockWeight }: Priced) =>
  myFixed(decimal(changeWeight).times(decimal(unitPrice)).plus(decimal(endStockWeight)), 2)

/** On an inbound row `endStockWeight` is no fee, whatever a service keeps in it. */
const termsOf = ({ unitPrice, changeWeight, endStockWeight }: Priced, type: number): Priced => ({
  unitPrice,
  changeWeight,
  endStockWeight: type === MOVEMENT.outbound ? endStockWeight : 0,
})

/** A row's total in its form. A stored row that lacks one of its terms keeps the total it has. */
export function formTotal(row: WarehouseOrderItem, type: number): Figure {
  const priced = termsOf(row, type)
  return Object.values(priced).some((term) => term == null) ? row.totalPrice : rowTotal(priced)
}

const TERMS = [
  ['changeWeight', '重量'],
  ['unitPrice', '单价'],
  ['endStockWeight', '仓储费'],
] as const

export const figuresChecks = (rows: Priced[], type: number): Check[] =>
  rows.flatMap((row, at) => {
    const terms = termsOf(row, type)
    const place = rows.length > 1 ? `第${at + 1}个产品的` : ''
    return TERMS.map(([term, name]): Check => [
      Number(terms[term] ?? 0) >= 0,
      `${place}${name}不能小于0`,
    ])
  })

type Drawing = Pick<WarehouseOrderItem, 'orderNoId' | 'changeWeight'>

/** What these outbound rows together take of one inbound row. */
export const drawnFrom = (rows: readonly Drawing[], orderNoId?: Id) =>
  sumOf(
    rows.filter((row) => sameId(row.orderNoId, orderNoId)),
    (row) => row.changeWeight,
  )

export const NO_OUTBOUND_WEIGHT = '请输入出库重量'
export const OVERDRAWN = '出库重量不能大于库存数'

/** `limitOf` tells the most that the order may draw from a row's inbound row, where it is known. */
export const outboundChecks = <Row extends Drawing>(
  rows: Row[],
  limitOf: (row: Row) => Figure,
): Check[] => [
  [rows.every((row) => toNumber(row.changeWeight)), NO_OUTBOUND_WEIGHT],
  [
    rows.every((row) => drawnFrom(rows, row.orderNoId) <= Number(limitOf(row) ?? Infinity)),
    OVERDRAWN,
  ],
]
