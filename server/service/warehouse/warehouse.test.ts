/*
 * These tests drive the warehouse service through its routes and follow one kind of angle steel
 * from arrival to departure. Most begin with partlyDrawn, which leaves 5.9 t of a 10.1 t row, and
 * then edit, delete, overdraw, search or rename. Stock is checked through stockWeights, which
 * compares three views of it before it returns the weights. The expected figures count only goods
 * that the test itself stored, so goods left by another test would upset them.
 */
import { expect, test } from 'vitest'
import { sum, sumOf } from '@common/decimal'
import {
  WAREHOUSE,
  type Recorditem,
  type Stock,
  type StockGroup,
  type Warehouse,
} from '@common/warehouse'
import { testService } from '../testing'
import { demoInbound, demoOutbound, demoWarehouse, inboundRow } from './demo'
import { BASE_PATH, inboundRows, WAREHOUSE_ORDER_PATH, STOCK_PATH, WAREHOUSE_PATH } from './records'

/**
 * The trader and the manager can draw on the same stock, while the supplier's trader is refused a
 * row of it.
 */
const { trader, manager, supplierTrader } = await testService()

/**
 * A stock line is kept by goods and origin, so another origin is enough to open a second line.
 */
const angle = (weight: number, origin = '北辰钢铁') =>
  inboundRow(trader, `角钢 Q235B 50×5 ${origin}`, weight, 4000)

/** The stock of angle steel, after checking that list, detail and picker tell the same. */
async function stockWeights() {
  // List and picker get the same filter and order, because their entries are matched by position
  // below.
  const filter = { goodsCate: '角钢', isAsc: 'asc' }
  const lines = await trader.get<Stock[]>(`${STOCK_PATH}/list`, filter)
  const groups = await trader.get<StockGroup[]>(`${STOCK_PATH}/listIn`, filter)
  for (const [at, { id, stockWeight }] of lines.entries()) {
    const items = await trader.get<Recorditem[]>(`${BASE_PATH}/recorditem/listRukuRecorditem`, {
      stockId: id,
    })
    // What came in less what went out must give the stock: 10.1 - 4.2 = 5.9 for a row that was
    // partly drawn.
    expect(
      sum(items.flatMap((item) => [item.rukuTotalWeight, -Number(item.chukuTotalWeight)])),
    ).toBe(stockWeight)
    // In the picker, changeWeight is what is left of a row, not what came in. Emptied rows are
    // missing there, which does not alter the sum.
    expect(sumOf(groups[at].inRrecordList, (row) => row.changeWeight)).toBe(stockWeight)
  }
  return lines.map((line) => line.stockWeight)
}

/** A new warehouse with 10.1 t, of which 4.2 have gone out. */
async function partlyDrawn() {
  const warehouseId = await demoWarehouse(trader, '新库')
  const inbound = await demoInbound(trader, warehouseId, [angle(10.1)])
  const [row] = inbound.itemList
  const drawing = (changeWeight: unknown) => ({
    orderNoId: row.id,
    changeWeight,
    unitPrice: 100,
    endStockWeight: 15,
  })
  // The order comes to 4.2 × 100 + 15 = 435, the total that the tests below expect.
  const outbound = await demoOutbound(trader, warehouseId, [drawing(4.2)])
  return { warehouseId, inbound, row, outbound, drawing }
}

test('stock follows every order that is made, changed or deleted', async () => {
  const { warehouseId, inbound, row, outbound, drawing } = await partlyDrawn()
  // The limit shown for an order includes what it holds itself: 5.9 left + 4.2 drawn = 10.1.
  expect(outbound).toMatchObject({
    totalPrice: 435,
    itemList: [{ singWeight: 10.1, goodsCate: '角钢' }],
  })
  // The 0.2 t join the line of the same origin, 5.9 + 0.2 = 6.1, and the 3 t open a line of their
  // own.
  const second = await demoInbound(trader, warehouseId, [angle(0.2), angle(3, '澜江钢铁')])
  expect(await stockWeights()).toEqual([6.1, 3])

  // Both drawings take from one row and use it up exactly, 10 + 0.1 = 10.1. That passes only if
  // the order's former 4.2 t are counted as free again.
  await trader.post(`${WAREHOUSE_ORDER_PATH}/editIn`, {
    ...outbound,
    itemList: [drawing(10), drawing('0.1')],
  })
  expect(await stockWeights()).toEqual([0.2, 3])
  // Another origin takes the row, with what was drawn from it, to that stock line.
  await trader.put(WAREHOUSE_ORDER_PATH, {
    ...inbound,
    itemList: [{ ...row, changeWeight: 12, goodsSteelmill: '澜江钢铁' }],
  })
  // The moved row brings 12 - 10.1 = 1.9 to the 3 t of the other origin, and the first line keeps
  // its 0.2.
  expect(await stockWeights()).toEqual([0.2, 4.9])

  // This removes 0.2 and 3 t. The first line has no inbound row left, so it disappears instead of
  // showing 0.
  await trader.del(`${WAREHOUSE_ORDER_PATH}/${second.id}`)
  expect(await stockWeights()).toEqual([1.9])
  await trader.del(`${WAREHOUSE_ORDER_PATH}/${outbound.id}`)
  expect(await stockWeights()).toEqual([12])
  // The order of deletion matters: an inbound order cannot go while goods are drawn from it, nor a
  // warehouse while it has orders.
  await trader.del(`${WAREHOUSE_ORDER_PATH}/${inbound.id}`)
  await trader.del(`${WAREHOUSE_PATH}/${warehouseId}`)
  expect(await stockWeights()).toEqual([])
})

test('what would take out more than came in is refused, and changes nothing', async () => {
  const { warehouseId, inbound, row, outbound, drawing } = await partlyDrawn()
  const elsewhere = await demoWarehouse(trader, '别库')
  // The same goods in another warehouse share the stock line, which now holds 5.9 + 1 = 6.9.
  const [other] = (await demoInbound(trader, elsewhere, [angle(1)])).itemList
  const draw = (...rows: object[]) => demoOutbound(trader, warehouseId, rows)
  const change = (changes: object) => trader.put(WAREHOUSE_ORDER_PATH, { ...inbound, ...changes })
  // Each attempt is a function, so that it starts only when its turn comes. The weights miss their
  // limits by a thousandth: 3 + 2.901 against 5.9, 10.101 against 10.1, and 4.199 against the 4.2
  // already drawn. The limits of 99 that are sent along must have no effect.
  const attempts: [() => Promise<unknown>, string][] = [
    [
      () => draw(drawing(3), { ...drawing(2.901), singWeight: 99, changeWeightShow: 99 }),
      '仅剩5.900吨',
    ],
    [
      () =>
        trader.post(`${WAREHOUSE_ORDER_PATH}/editIn`, { ...outbound, itemList: [drawing(10.101)] }),
      '仅剩10.100吨',
    ],
    [() => draw(drawing('0')), '请输入出库重量'],
    [() => draw(drawing(-1)), '重量不能小于0'],
    [() => draw(drawing('NaN')), '重量须为数字'],
    [() => demoOutbound(trader, elsewhere, [drawing(1)]), '存放在新库，请选择该仓库'],
    [() => draw(drawing(1), { ...drawing(1), orderNoId: other.id }), '请按仓库分开出库'],
    [() => change({ itemList: [{ ...row, changeWeight: 4.199 }] }), '不能小于已出库重量'],
    [() => change({ itemList: [angle(20)] }), '已出库4.200吨，不能删除'],
    [() => change({ itemList: [{ ...row, goodsSkuId: row.goodsSkuId + 1 }] }), '不能删除'],
    [() => change({ warehouseId: elsewhere }), '不能更换仓库'],
    [() => trader.put(WAREHOUSE_ORDER_PATH, outbound), '出入库类型有误'],
    [() => trader.del(`${WAREHOUSE_ORDER_PATH}/${inbound.id}`), '不能删除'],
    [() => trader.del(`${WAREHOUSE_PATH}/${warehouseId}`), '已有出入库单'],
    [
      async () =>
        demoOutbound(supplierTrader, await demoWarehouse(supplierTrader, '他库'), [drawing(1)]),
      '无权查看',
    ],
  ]
  // The expected refusal is also the assertion's message, so a failure tells which attempt it was.
  for (const [attempt, refusal] of attempts)
    await expect(attempt(), refusal).rejects.toThrow(refusal)
  expect(await stockWeights()).toEqual([6.9])
})

test('of two people who draw the last tonnes at once, one is refused', async () => {
  const { warehouseId, drawing } = await partlyDrawn()
  // Both requests are started before either is awaited, and allSettled keeps the refusal beside
  // the success, in the order of the actors.
  const tries = await Promise.allSettled(
    [trader, manager].map((actor) => demoOutbound(actor, warehouseId, [drawing(5.9)])),
  )
  expect(tries).toMatchObject([
    { status: 'fulfilled' },
    { reason: { message: expect.stringContaining('仅剩0.000吨') } },
  ])
  // The line stays at 0 because its inbound row still exists; only the picker leaves it out.
  expect(await stockWeights()).toEqual([0])
  expect(await trader.get(`${STOCK_PATH}/listStock`, { goodsCate: '角钢' })).toEqual([])
})

test('stock is found by the number of an order that moved it, and `status` means the source', async () => {
  const { outbound } = await partlyDrawn()
  const found = (filter: object) => trader.get(`${STOCK_PATH}/list`, filter)
  // The number is that of an outbound order, so the search must go from its rows back to the
  // inbound row they drew on.
  expect(await found({ searchName: outbound.orderNo, status: '0' })).toMatchObject([
    { goodsCate: '角钢' },
  ])
  // A search that matches no order must give no lines, not drop the filter and give them all.
  expect(await found({ searchName: '没有此库' })).toEqual([])
  expect(
    await trader.get(`${WAREHOUSE_ORDER_PATH}/list`, { type: 0, status: '0', searchName: '新库' }),
  ).toMatchObject([{ id: outbound.id }])
})

test('stock is searched and counted, however much has been stored', async () => {
  const { warehouseId, row } = await partlyDrawn()
  const stored = inboundRows.get(trader.call, row.id)
  const long = { ...stored, changeWeight: 0.1, stockWeight: 0.1, remark: 'x'.repeat(1_000_000) }
  // These rows bypass the service, so the stock line does not count them yet. Their remarks come
  // to 30 million characters.
  for (let count = 0; count < 30; count++) inboundRows.insert(trader.call, long)
  // JavaScript writes this weight as 7e-7, so sums must cope with exponents. Its arrival has the
  // line counted anew: 5.9 + 30 × 0.1 + 0.0000007.
  await demoInbound(trader, warehouseId, [angle(0.000_000_7)])
  const found = await trader.get(`${STOCK_PATH}/list`, { searchName: '新库' })
  expect(found).toMatchObject([{ stockWeight: 8.900_000_7 }])
})

test('orders and stock follow a renamed warehouse, and a firm has one default', async () => {
  const { warehouseId } = await partlyDrawn()
  await trader.put(WAREHOUSE_PATH, { id: warehouseId, name: '江边库', isDefault: '1' })
  const search = { searchName: '江边' }
  expect(await trader.get(`${WAREHOUSE_ORDER_PATH}/list`, search)).toHaveLength(2)
  expect(await trader.get(`${STOCK_PATH}/list`, search)).toMatchObject([{ stockWeight: 5.9 }])
  const open = await trader.get<Warehouse[]>(`${WAREHOUSE_PATH}/list`, { status: WAREHOUSE.open })
  // Matching against an array also compares its length, so a second default would fail here.
  expect(open.filter((warehouse) => warehouse.isDefault)).toMatchObject([{ name: '江边库' }])
})

test('totals, names and scans are not taken from an edited order', async () => {
  const { outbound } = await partlyDrawn()
  await trader.post(`${WAREHOUSE_ORDER_PATH}/editUrl`, { id: outbound.id, warehouseUrl: '/a.png' })
  // The order was read before the scan was stored, so sending it back must not wipe the scan, and
  // the total must again be worked out as 435.
  const itemList = [{ ...outbound.itemList[0], totalPrice: 1, goodsCate: '圆钢' }]
  const forged = { ...outbound, warehouseName: '别库', totalPrice: 1, itemList }
  await trader.post(`${WAREHOUSE_ORDER_PATH}/editIn`, forged)
  expect(await trader.get(`${WAREHOUSE_ORDER_PATH}/${outbound.id}`)).toMatchObject({
    warehouseName: '新库',
    totalPrice: 435,
    warehouseUrl: '/a.png',
    itemList: [{ goodsCate: '角钢', totalPrice: 435 }],
  })
})
