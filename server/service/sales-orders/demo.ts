import { APPROVAL } from '@common/approval'
import { roundWeight } from '@common/decimal'
import { PURCHASE_ORDER, type PurchaseOrder, type PurchaseOrderForm } from '@common/purchase-order'
import {
  draftBuyer,
  SALES_ORDER,
  type NewSalesOrder,
  type SalesOrder,
  type SalesOrderDraft,
} from '@common/sales-order'
import { PEOPLE } from '../account/seed'
import { approvalOf, approvalWays } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { TRUCKS } from '../fleet/seed'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf } from '../waybills/demo'
import { SALES_ORDER_PATH } from './records'

// Delivered goods and sales orders for seeds and tests, made through the service's own operations.

interface DeliverySketch extends Partial<PurchaseOrderForm> {
  /** For each truck, the tonnes that it unloads of each line. */
  trucks?: number[][]
}

/** Two trucks bring three lines to sell: rebar and coil, then rebar alone. */
const USUAL_DELIVERY = {
  itemList: [
    demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 42, 3580, { freight: 85 }),
    demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 18, 3795, {
      freight: 85,
      sundryCharges: 12.5,
      sdjustPrice: -300,
    }),
  ],
  trucks: [
    [10.245, 18.263],
    [31.815, 0],
  ],
}

/** Publishes an order that awaits its delivery, and unloads each of the `trucks`. */
export async function deliverOrder(handler: Actor, order: PurchaseOrder, trucks: number[][]) {
  const [requireId] = await demoPublish(handler, order)
  for (const [at, tonnes] of trucks.entries()) {
    const weights = tonnes.map(roundWeight)
    const id = await demoDispatch(handler, requireId, at % 2 ? TRUCKS.second : TRUCKS.usual)
    await tripOf(handler, id).load(weights)
    await tripOf(handler, id).unload(weights)
  }
  await demoFinish(handler, requireId)
  return handler.get<PurchaseOrder>(`${ORDER_PATH}/${order.id}`)
}

/** A new purchase order of the buying firm that waits to be sold, to its contract's customer. */
export async function demoDelivered(demo: Demo, sketch: DeliverySketch = {}) {
  const { trucks, ...form } = { ...USUAL_DELIVERY, ...sketch }
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, form)
  return deliverOrder(demo.as(PEOPLE.trader), order, trucks)
}

/** For the lines on offer in their order; null leaves one unpriced, as do missing entries. */
export type Prices = ([net: number, adjustment: number, freight: number] | null)[]

const USUAL_PRICES: Prices = [
  [3736, -20, 85],
  [3960, 15.5, 85],
  [3736, -20, 85],
]

/** What the page would send for these purchase orders. */
export async function demoSaleForm(
  actor: Actor,
  purchaseOrderIds: number[],
  prices = USUAL_PRICES,
): Promise<NewSalesOrder> {
  const key = await actor.post(`${ORDER_PATH}/verifyMultiplePurchaseorderTosale`, purchaseOrderIds)
  const draft = await actor.post<SalesOrderDraft>(
    `${ORDER_PATH}/getMultiplePurchaseorderTosale/${key}`,
  )
  const { waybillAcceptAll, addressList: receiveAddressList } = draft
  for (const [at, line] of waybillAcceptAll.flatMap((waybill) => waybill.itemList).entries()) {
    const [statementBasicprice, statementTrimprice, statementFreight] = prices[at] ?? [
      null,
      '0',
      '0',
    ]
    Object.assign(line, { statementBasicprice, statementTrimprice, statementFreight })
  }
  return { ...draftBuyer(draft), purchaseOrderIds, receiveAddressList, waybillAcceptAll }
}

const WAYS = approvalWays(SALES_ORDER)

type DemoSalesStatus = keyof typeof WAYS

interface SaleSketch {
  /** A new `demoDelivered` where absent. */
  purchases?: { id: number }[]
  prices?: Prices
  handler?: Actor
}

/** Makes a sales order and takes it to `status`; answers it as its page reads it. */
export async function demoSalesOrder(demo: Demo, status: DemoSalesStatus, sketch: SaleSketch = {}) {
  const {
    purchases = [await demoDelivered(demo)],
    prices,
    handler = demo.as(PEOPLE.trader),
  } = sketch
  const form = await demoSaleForm(
    handler,
    purchases.map(({ id }) => id),
    prices,
  )
  const { id } = await handler.post(`${SALES_ORDER_PATH}/multiplePurchaseOrder2Sale`, form)
  const approval = approvalOf(demo, APPROVAL.salesOrder, id)
  for (const stage of WAYS[status]) await approval[stage]()
  return handler.get<SalesOrder>(`${SALES_ORDER_PATH}/${id}`)
}
