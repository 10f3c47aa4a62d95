/*
 * Fills the demo firm with waybills that stand at different points of a trip, by driving three
 * purchase orders through publishing, dispatch and delivery. A way is a list of stages for one
 * truck; `deliver` publishes the order, sends a truck for each way, runs its stages in turn and
 * then finishes the dispatch. The lists of stages therefore decide which states the demo shows.
 */
import { roundWeight } from '@common/decimal'
import type { GoodsItem } from '@common/goods-line'
import { PURCHASE_ORDER, type PurchaseOrder } from '@common/purchase-order'
import { WAYBILL } from '@common/waybill'
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { TRUCKS } from '../fleet/seed'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { purchaseOrders } from '../purchase/records'
import { purchaseOrderView } from '../purchase/views'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf, type Trip } from './demo'

type Stage = (trip: Trip, weights: number[]) => unknown

const load: Stage = (trip, weights) => trip.load(weights)
const unload: Stage = (trip, weights) => trip.unload(weights)
const reportLoading: Stage = (trip, weights) => trip.reportLoading(weights)
const reportUnloading: Stage = (trip, weights) => trip.reportUnloading(weights)
const sign: Stage = (trip) => trip.sign()
/**
 * An edit sets the state directly, so a trip can end as irregular or as rated by one side, for
 * which the flow has no step of its own.
 */
const setTo = (status: number) => (trip: Trip) => trip.edit({ status })

const DEPARTED: Stage[] = [load, (trip) => trip.depart()]
const ARRIVED: Stage[] = [...DEPARTED, (trip) => trip.arrive()]
const REPORTED: Stage[] = [...ARRIVED, reportUnloading]

const endingAs = (status: number): Stage[] => [load, unload, setTo(status)]

/** Publishes an order and makes one trip for each of the `ways`; together they carry about its weight. */
async function deliver(trader: Actor, order: PurchaseOrder, ways: Stage[][]) {
  const [requireId] = await demoPublish(trader, order)
  for (const [at, stages] of ways.entries()) {
    const id = await demoDispatch(trader, requireId, at % 2 ? TRUCKS.second : TRUCKS.usual)
    // Lines are split evenly, and each later truck takes 47 kg more of each line than the one
    // before: 90 t of coils over three ways gives 30, 30.047 and 30.094.
    const weights = order.itemList.map((line) =>
      roundWeight(Number(line.preWeight) / ways.length + 0.047 * at),
    )
    for (const stage of stages) await stage(tripOf(trader, id), weights)
  }
  await demoFinish(trader, requireId)
}

const COILS = [
  demoOrderLine('热轧卷板 Q235B 5.75×1500 澜江钢铁', 90, 3810, {
    freight: 42,
    sundryCharges: 12.5,
  }),
]
const REBAR = [
  demoOrderLine('螺纹钢 HRB400E Φ16 北辰钢铁', 176, 3720, { freight: 85 }),
  demoOrderLine('螺纹钢 HRB400E Φ25 北辰钢铁', 84, 3665, { freight: 85 }),
]

export async function seedWaybills(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const buy = (supplier: string, itemList: GoodsItem[]) =>
    demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, {
      ...demoPayee(trader, 'seller', supplier),
      itemList,
    })

  const rated = [WAYBILL.ratedByCarrier, WAYBILL.ratedByDriver, WAYBILL.ratedByBoth]
  await deliver(trader, await buy(PARTNERS.supplier, COILS), rated.map(endingAs))

  // The whole way: this order came from a sales contract, its plan and a price check.
  const { call } = trader
  // The priced order has to exist in the trader's firm before this runs. All five of its trucks
  // get as far as unloading, so nothing on the road holds the order back.
  const priced = purchaseOrders.all(call, { firm: call.firmId }).find((order) => order.pricingId)!
  await deliver(trader, purchaseOrderView(call, priced), [
    endingAs(WAYBILL.rated),
    endingAs(WAYBILL.awaitsSignature),
    [load, unload, sign, (trip) => trip.rate(5, '准时送达，捆扎整齐')],
    [...REPORTED, (trip, weights) => trip.passUnloading(weights), sign],
    [load, unload],
  ])

  // None of these eight trucks has its unloading confirmed. The first carries 176 / 8 = 22 t and
  // 84 / 8 = 10.5 t.
  await deliver(trader, await buy(PARTNERS.longNamedSupplier, REBAR), [
    [...REPORTED, setTo(WAYBILL.irregular)],
    [...REPORTED, (trip) => trip.rejectUnloading('磅单上的车牌号与运单不符')],
    REPORTED,
    ARRIVED,
    DEPARTED,
    [reportLoading, (trip) => trip.rejectLoading('磅单模糊，请重新拍照')],
    [load],
    [reportLoading],
  ])
}
