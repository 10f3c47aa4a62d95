import { ORDER_STATUS } from '@common/purchase-order'
import { WAYBILL } from '@common/waybill'
import type { GoodsItem } from '@/api/goodsitem'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { TRUCKS } from '../fleet/seed'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { tripOf, type Trip } from './demo'

type Stage = (trip: Trip, weights: number[]) => unknown

const load: Stage = (trip, weights) => trip.load(weights)
const unload: Stage = (trip, weights) => trip.unload(weights)
const reportLoading: Stage = (trip, weights) => trip.reportLoading(weights)
const reportUnloading: Stage = (trip, weights) => trip.reportUnloading(weights)
const sign: Stage = (trip) => trip.sign()
const setTo = (status: number) => (trip: Trip) => trip.edit({ status })

const DEPARTED: Stage[] = [load, (trip) => trip.depart()]
const ARRIVED: Stage[] = [...DEPARTED, (trip) => trip.arrive()]
const REPORTED: Stage[] = [...ARRIVED, reportUnloading]

/** An order with one trip for each of the `ways`; together they carry about what was ordered. */
const DELIVERIES: { supplier: string; itemList: GoodsItem[]; ways: Stage[][] }[] = [
  {
    supplier: PARTNERS.supplier,
    itemList: [demoOrderLine('热轧卷板 Q235B 5.75×1500 澜江钢铁', 150, 3810, { freight: 42 })],
    ways: [
      WAYBILL.awaitsSignature,
      WAYBILL.rated,
      WAYBILL.ratedByCarrier,
      WAYBILL.ratedByDriver,
      WAYBILL.ratedByBoth,
    ].map((status) => [load, unload, setTo(status)]),
  },
  {
    supplier: PARTNERS.settledSupplier,
    itemList: [
      demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 62.5, 3680, { freight: 85 }),
      demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 33.6, 3895, { freight: 85, sundryCharges: 12.5 }),
    ],
    ways: [
      [load, unload, sign, (trip) => trip.rate(5, '准时送达，捆扎整齐')],
      [...REPORTED, (trip, weights) => trip.passUnloading(weights), sign],
      [load, unload],
    ],
  },
  {
    supplier: PARTNERS.longNamedSupplier,
    itemList: [
      demoOrderLine('螺纹钢 HRB400E Φ16 北辰钢铁', 176, 3720, { freight: 85 }),
      demoOrderLine('螺纹钢 HRB400E Φ25 北辰钢铁', 84, 3665, { freight: 85 }),
    ],
    ways: [
      [...REPORTED, setTo(WAYBILL.irregular)],
      [...REPORTED, (trip) => trip.rejectUnloading('磅单上的车牌号与运单不符')],
      REPORTED,
      ARRIVED,
      DEPARTED,
      [reportLoading, (trip) => trip.rejectLoading('磅单模糊，请重新拍照')],
      [load],
      [reportLoading],
    ],
  },
]

export async function seedWaybills(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  for (const { supplier, itemList, ways } of DELIVERIES) {
    const changes = { ...demoPayee(trader, 'seller', supplier), itemList }
    const order = await demoOrder(demo, ORDER_STATUS.awaitsDelivery, changes)
    const [requireId] = await demoPublish(trader, order)
    for (const [at, stages] of ways.entries()) {
      const id = await demoDispatch(trader, requireId, at % 2 ? TRUCKS.second : TRUCKS.usual)
      const weights = itemList.map((line) => Number(line.preWeight) / ways.length + 0.047 * at)
      for (const stage of stages) await stage(tripOf(trader, id), weights)
    }
    await demoFinish(trader, requireId)
  }
}
