/*
 * Checks how waybills move through their states and how their weights feed the order, its prices,
 * its requirements and the home page. One service is started for the whole file and its data stays
 * between tests, so most tests make an order of their own through `dispatched` and look only at
 * that. From there a test drives the two trips, finishes the dispatch when it chooses, and reads
 * back the order or the trips. The order takes in weights once the dispatch is finished and no
 * truck is still expected, which is why the sequence of these calls matters throughout.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { timestamp } from '@common/days'
import { sum, type Figure } from '@common/decimal'
import { pick } from '@common/loose'
import { PURCHASE_ORDER, type PurchaseOrder, type PurchaseOrderRow } from '@common/purchase-order'
import { unloadingAddress, unpublishedWeight } from '@common/requirement'
import { OPERATION, WAYBILL, WAYBILL_STATES, type Waybill } from '@common/waybill'
import { approvalOf } from '../approvals/demo'
import { DRIVER_PATH } from '../fleet/records'
import { demoCredit } from '../payments/demo'
import { demoOrder, demoOrderForm, demoOrderLine } from '../purchase/demo'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { testService } from '../testing'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { REQUIREMENT_PATH } from '../transport/records'
import { tripOf, type Trip } from './demo'
import { WAYBILL_PATHS as PATHS } from './records'

const { demo, trader, supplierTrader } = await testService()

/** The first two are the same goods, at two prices. */
const itemList = [
  demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 30, 3680.55, { freight: 85.35 }),
  demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 20, 3712.33, { sundryCharges: 12.45 }),
  demoOrderLine('盘螺 HRB400E Φ8 北辰钢铁', 1, 3895.07, { freight: 42.1, sdjustPrice: -0.3 }),
]

/** An order with one requirement, and two trucks that wait for loading. */
async function dispatched() {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const [requireId] = await demoPublish(trader, order)
  return {
    order,
    first: tripOf(trader, await demoDispatch(trader, requireId)),
    second: tripOf(trader, await demoDispatch(trader, requireId)),
    // Handed out as functions, so that each test picks the moment at which the dispatch is
    // finished and reads the order afresh after every change.
    finish: () => demoFinish(trader, requireId),
    readOrder: () => trader.get<PurchaseOrder>(`${ORDER_PATH}/${order.id}`),
  }
}

/**
 * Unloads just what was loaded, 20.5 t by default, so two trucks carried this way bring 41 t.
 */
async function carry(trip: Trip, weights = [10, 10, 0.5]) {
  await trip.load(weights)
  await trip.unload(weights)
}

async function delivered() {
  const deal = await dispatched()
  await carry(deal.first)
  await carry(deal.second)
  await deal.finish()
  return deal
}

const stateOf = async (trip: Trip) => (await trip.read()).model.status

/**
 * Weights go by position among the trip's own lines, not the order's: for a truck that left out
 * the first line, `weights[0]` belongs to the order's second. The lines are read anew, so the edit
 * starts from what is stored.
 */
async function editWeights(trip: Trip, weights: (string | number)[], changes?: Partial<Waybill>) {
  const lines = (await trip.read()).itemList
  const itemList = lines.map((line, at) => ({ ...line, dischargeWeight: weights[at] }))
  return trip.edit({ itemList, ...changes })
}

/** Publishes the first line alone: what is left of it, unless `preWeight` says otherwise. */
const rebarOnly = ({ itemList: [rebar] }: PurchaseOrder, preWeight: Figure = 20) => ({
  steelItemList: [{ ...rebar, preWeight }],
})

/**
 * Whole cents, so that two totals can be subtracted and compared exactly without a floating-point
 * remainder.
 */
const purchasedCents = async () =>
  Math.round((await trader.post('/steel/steel/getSysIndexInfo')).purchaseTotalMoney * 100)

test('the figures agree to the cent, from the trucks to the home page', async () => {
  // Taken before the order exists, because the total covers the demo firm's other purchases too;
  // only the difference is this order's.
  const before = await purchasedCents()
  const { order, first, second, finish, readOrder } = await dispatched()
  await first.load([15.2, 9.9, 0.7])
  await first.unload(['15.124', 9.877, 0.7])
  // The second truck takes nothing of the first line.
  await second.load([undefined, 10.2, 0.1])
  // Two weights are enough here, as this truck carries only the order's second and third lines.
  await second.unload([10.111, 0.1])
  await finish()
  expect((await first.read()).model).toMatchObject({ actualWeight: 25.8, dischargeWeight: 25.701 })

  async function expectEverywhere(actualWeight: number, actualTotalPrice: number) {
    const figures = { status: PURCHASE_ORDER.awaitsSale, actualWeight, actualTotalPrice }
    const rows = await trader.get<PurchaseOrderRow[]>(`${ORDER_PATH}/list`)
    expect(await readOrder()).toMatchObject(figures)
    expect(rows.find(({ id }) => id === order.id)).toMatchObject(figures)
    expect((await purchasedCents()) - before).toBe(Math.round(actualTotalPrice * 100))
  }

  expect(await readOrder()).toMatchObject({
    itemList: [
      { actualWeight: 15.124, actualTotalPrice: 55664.64 },
      { actualWeight: 19.988, actualTotalPrice: 74202.05 },
      { actualWeight: 0.8, actualTotalPrice: 3115.76 },
    ],
    carrierActualPrice: 1324.51,
    sunderyActualPrice: 248.85,
    offsetStatus: 2,
    retrieveStatus: 2,
  })
  await expectEverywhere(35.912, 132982.45)

  // A correction after the order was counted has to carry through everywhere. The total weight
  // drops to 15.124 + 19.878 + 0.7 = 35.702, the third line now coming from the first truck alone.
  await editWeights(second, ['10.001', '0'])
  await expectEverywhere(35.702, 132184.59)
})

test.each(['finishing', 'unloading', 'editing'] as const)(
  'the order waits for its last step, be that %s',
  async (last) => {
    const { first, second, finish, readOrder } = await dispatched()
    const unloadedByHand = { status: WAYBILL.signed, dischargeTime: timestamp() }
    // The computed key takes out the step under test and leaves the other two in `earlier`. They
    // are functions, so nothing runs until the loop calls them, and each of the three gets its
    // turn at being last.
    const { [last]: lastStep, ...earlier } = {
      finishing: finish,
      unloading: () => carry(first),
      // One edit takes this truck from waiting for loading straight to signed, with 1 + 2 + 0 = 3
      // t. The other brings 20.5, hence 23.5 in the end.
      editing: () => editWeights(second, [1, 2, 0], unloadedByHand),
    }
    for (const step of Object.values<() => unknown>(earlier)) await step()
    // One or both trucks have delivered by now, yet the order shows no weight at all: it takes in
    // the sum at once, not truck by truck.
    expect(await readOrder()).toMatchObject({ status: 7, actualWeight: 0 })
    await lastStep()
    expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 23.5 })
  },
)

test('an order that is published in parts waits for every requirement', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const parts = []
  // The order's third line is never published, and that does not keep the order waiting; only
  // requirements that exist count.
  for (const line of order.itemList.slice(0, 2)) {
    parts.push(...(await demoPublish(trader, order, { steelItemList: [line] })))
  }
  const states = []
  for (const requireId of parts) {
    await carry(tripOf(trader, await demoDispatch(trader, requireId)), [5])
    await demoFinish(trader, requireId)
    states.push((await trader.get(`${ORDER_PATH}/${order.id}`)).status)
  }
  expect(states).toEqual([7, 8])
})

test("a driver's reports are rejected and passed, and the track tells of it", async () => {
  const { first: trip } = await dispatched()
  const states = []
  // Steps without arguments are passed as bare methods and called without their trip, so those
  // methods must not rely on `this`.
  for (const step of [
    () => trip.reportLoading([10, 10]),
    () => trip.rejectLoading('磅单模糊'),
    () => trip.passLoading([9, 9]),
    trip.depart,
    trip.arrive,
    () => trip.reportUnloading([8, 8]),
    trip.rejectUnloading,
    () => trip.reportUnloading([8, 8]),
    () => trip.passUnloading([8.5]),
    trip.sign,
  ]) {
    await step()
    states.push(await stateOf(trip))
  }
  // Passing the loading is allowed straight after its rejection (4 to 3), with no new report from
  // the driver. A rejected unloading, in contrast, has to be reported again (9 to 7) before it can
  // pass.
  expect(states).toEqual([2, 4, 3, 5, 6, 7, 9, 7, 8, 10])

  const { model, trackList } = await trip.read()
  // The weights given on passing replace the reported ones, 9 for 10 and 8.5 for 8. The second
  // line was left out when the unloading was passed, so it stays on the waybill with 0 unloaded.
  // The third was never loaded and is absent.
  expect(model.itemList).toMatchObject([
    { actualWeight: 9, dischargeWeight: 8.5 },
    { actualWeight: 9, dischargeWeight: 0 },
  ])
  // The newest row comes first. Ten steps give eleven rows, since the track already held one, the
  // 1 at the end, when the first step was taken.
  expect(trackList.map((row) => row.operation)).toEqual([15, 12, 11, 13, 11, 10, 9, 6, 7, 5, 1])
  expect(trackList.find((row) => row.operation === OPERATION.loadingRejected)).toMatchObject({
    operatorName: trader.call.user.nickName,
    remark: '磅单模糊',
  })
})

// The texts are matched as parts of the message. An empty string is a weight that was not filled
// in and is refused, whereas a line without a weight is simply not on the truck. A single 0 passes
// as a weight but fails as the total. Steps that the state forbids are refused for that, whatever
// their form holds.
test.each<[string, (trip: Trip) => Promise<unknown>]>([
  ['请输入盘螺 Φ8的装车重量', (trip) => trip.load([1, 1, ''])],
  ['螺纹钢 Φ20的装车重量须为不小于0的数字', (trip) => trip.load(['-1'])],
  ['螺纹钢 Φ20的装车重量须为不小于0的数字', (trip) => trip.load(['.'])],
  ['螺纹钢 Φ20的装车重量不能超过200吨', (trip) => trip.load([200.001])],
  ['装车总量不能为0', (trip) => trip.load([0])],
  ['请至少保留一条货物明细', (trip) => trip.load([])],
  ['请上传装车凭证', (trip) => trip.load([1], { deliverImages: '' })],
  ['时间有误', (trip) => trip.load([1], { deliveryTime: '昨天' })],
  ['时间有误', (trip) => trip.load([1], { deliveryTime: '8' })],
  ['货物已有变动', (trip) => trip.load([], { itemList: [{ externalCode: 1, actualWeight: 1 }] })],
  ['运单的状态已变动', (trip) => trip.unload([1])],
  ['运单的状态已变动', (trip) => trip.rejectLoading()],
  ['运单签收后才能评价', (trip) => trip.rate(5)],
  ['请选择状态', (trip) => trip.edit({ status: 17 })],
  ['请注意卸车时间', (trip) => trip.edit({ status: WAYBILL.arrived })],
  ['请输入螺纹钢 Φ20的卸车重量', (trip) => trip.edit({ status: 8, dischargeTime: timestamp() })],
])('a waiting waybill refuses with %s', async (text, step) => {
  const { first } = await dispatched()
  await expect(step(first)).rejects.toThrow(text)
  // A refusal must leave nothing half done, so the state is read back after each one.
  expect(await stateOf(first)).toBe(WAYBILL.awaitsLoading)
})

test('a time picked in UTC is kept in local time, and a step counts once', async () => {
  const { first } = await dispatched()
  // Built from local parts and sent as UTC, so the expected text holds in whichever time zone the
  // test runs. Months count from 0, which makes the 2 March.
  await first.load([1], { deliveryTime: new Date(2027, 2, 2, 23, 30).toISOString() })
  await expect(first.load([2])).rejects.toThrow('运单的状态已变动')
  // Neither field can be changed this way: the edit goes through, but the plate stays and the
  // weight remains the 1 t that the lines add up to.
  await first.edit({ truckNum: '京A00000', actualWeight: 99 })
  expect((await first.read()).model).toMatchObject({
    deliveryTime: '2027-03-02 23:30:00',
    truckNum: '冀B6K218',
    actualWeight: 1,
  })
})

test('an order whose trucks come to nothing waits for its delivery again', async () => {
  const { order, first, second, readOrder } = await delivered()
  // Once its weight is in the order's figures, a truck cannot go back on the road. It can still be
  // corrected, even to zero, or declared irregular.
  await expect(first.edit({ status: WAYBILL.arrived })).rejects.toThrow('已按卸车重量入账')
  await editWeights(first, [0, 0, 0])
  expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 20.5 })

  // The other truck already counts zero, so this takes away the last goods. The order returns to
  // waiting and all of its lines can be published again.
  await second.edit({ status: WAYBILL.irregular })
  const emptied = await readOrder()
  expect(emptied).toMatchObject({ status: 7, actualWeight: 0, actualTotalPrice: 0 })
  expect(emptied.itemList.map(unpublishedWeight)).toEqual([30, 20, 1])
  await demoPublish(trader, order)
})

test('what the trucks of a finished requirement leave behind can be published again', async () => {
  const { order, first, second, finish, readOrder } = await dispatched()
  await first.load([10, 12, 1])
  await finish()
  const restOf = async () => (await readOrder()).itemList.map(unpublishedWeight)
  // Nothing is left over yet, because the second truck might still take the rest.
  expect(await restOf()).toEqual([0, 0, 0])
  await second.edit({ status: WAYBILL.irregular })
  // What was published less what the first truck loaded: 30 - 10, 20 - 12 and 1 - 1.
  expect(await restOf()).toEqual([20, 8, 0])

  // Never shipped after all.
  await demoFinish(trader, (await demoPublish(trader, order, rebarOnly(order)))[0])
  // Unloading 0.1 t less than was loaded on two lines gives nothing back for publishing. The rest
  // is reckoned from the loaded weight, so it stays at 20 and 8. The requirement that was finished
  // without a truck has returned its 20 t as well.
  await first.unload([9.9, 11.9, 1])
  expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 22.8 })
  expect(await restOf()).toEqual([20, 8, 0])
})

test('a truck that drops out after the dispatch was finished is replaced while others wait', async () => {
  const { first, second, finish, readOrder } = await dispatched()
  const { requireId } = (await first.read()).model
  const send = async () => tripOf(trader, await demoDispatch(trader, requireId))
  // Finishing normally closes the dispatch. A replacement can still be sent after this as long as
  // another truck of the requirement is under way, as the second is here and the third is for
  // `mistaken`.
  await finish()
  await first.edit({ status: WAYBILL.irregular })
  const third = await send()
  await carry(second)
  const mistaken = await send()
  await carry(third)
  expect(await readOrder()).toMatchObject({ status: 7 })

  await mistaken.edit({ status: WAYBILL.irregular })
  // Now no truck is under way, so the requirement is closed for good and the order has counted its
  // 41 t.
  await expect(send()).rejects.toThrow('已完成派单')
  expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 41 })
})

test('after its first part an order takes in the rest, and owes for both', async () => {
  const { order, first, second, finish, readOrder } = await dispatched()
  const owed = () => demoCredit(trader, order).actualPrice
  // Kept for later: while the rest is on its way, the order owes this full amount again instead of
  // the first part's.
  const whole = owed()
  await carry(first, [10, 20, 1])
  await second.edit({ status: WAYBILL.irregular })
  await finish()
  expect(await readOrder()).toMatchObject({ status: 8, offsetStatus: 0, retrieveStatus: 2 })
  const forFirstPart = owed()
  // Even a truck that brought nothing is held to the count: the order has moved on without it, so
  // it cannot set off again.
  await expect(second.edit({ status: WAYBILL.departed })).rejects.toThrow('已按卸车重量入账')
  await trader.post(`${ORDER_PATH}/edit`, { id: order.id, status: PURCHASE_ORDER.sold })

  // The first truck took 10 of the line's 30 t, which leaves 20; asking for 21 must be refused
  // with that figure.
  const tooMuch = { ...rebarOnly(order), steelItemList: [{ ...order.itemList[0], preWeight: 21 }] }
  await expect(demoPublish(trader, order, tooMuch)).rejects.toThrow('只剩20.000吨')
  const [rest] = await demoPublish(trader, order, rebarOnly(order, 19.9))
  // Publishing the rest reopens the order, although it was already sold, and its weight reads 0
  // until the new requirement is done as well.
  expect(await readOrder()).toMatchObject({ status: 7, actualWeight: 0 })
  expect(owed()).toBe(whole)

  await carry(tripOf(trader, await demoDispatch(trader, rest)), [19.88])
  await demoFinish(trader, rest)
  expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 50.88 })
  // The second part adds 19.88 × 3680.55 = 73169.33 to what the first part came to. In weight that
  // is 31 + 19.88 = 50.88 of the 51 t ordered.
  expect(owed()).toBe(sum([forFirstPart, 73169.33]))
  // Kilograms short, it waits for nothing more.
  await expect(demoPublish(trader, order)).rejects.toThrow('已全部发布')
})

test('a trip that came to nothing takes no goods back that have been published again', async () => {
  const { order, first, second, finish, readOrder } = await dispatched()
  await carry(first, [10, 20, 1])
  // With the first truck's 10 t this makes 30.3 of the 30 t published; a slight overweight is
  // accepted.
  await second.load([20.3, 0, 0])
  await finish()
  const arrive = () =>
    editWeights(second, [20.3, 0, 0], { status: WAYBILL.unloaded, dischargeTime: timestamp() })
  // Until its goods are published again, an irregular trip may be brought back and dropped as
  // often as needed.
  await second.edit({ status: WAYBILL.irregular })
  await arrive()
  await second.edit({ status: WAYBILL.irregular })

  const [again] = await demoPublish(trader, order, rebarOnly(order))
  const trip = tripOf(trader, await demoDispatch(trader, again))
  await demoFinish(trader, again)
  // The 20 t are now promised to another truck. Bringing this trip back, whether as unloaded or
  // merely as loaded, would ship the same goods twice.
  await expect(arrive()).rejects.toThrow('螺纹钢 Φ20已重新发货')
  await expect(second.edit({ status: WAYBILL.loaded })).rejects.toThrow('已重新发货')
  expect(await readOrder()).toMatchObject({ status: 7 })

  // When the replacement comes to nothing, the goods are free and the former trip may deliver
  // them: 31 + 20.3 = 51.3. The replacement is then the one that cannot return.
  await trip.edit({ status: WAYBILL.irregular })
  await arrive()
  expect(await readOrder()).toMatchObject({ status: 8, actualWeight: 51.3 })
  const unloaded = { status: WAYBILL.unloaded, dischargeTime: timestamp() }
  await expect(editWeights(trip, [20], unloaded)).rejects.toThrow('已重新发货')
})

test('while a change of the order is being approved, its weights stand still', async () => {
  const { order, first } = await delivered()
  await approvalOf(demo, APPROVAL.purchaseOrder, order.id).requestModification('调整单价')
  await expect(editWeights(first, [1, 1, 1])).rejects.toThrow('修改审批中')
  // Only weights are locked during the approval, as they would alter the figures being approved; a
  // change of state alone goes through.
  await first.edit({ status: WAYBILL.signed })
  expect(await stateOf(first)).toBe(WAYBILL.signed)
})

test('a reopened order keeps the lines that are on the road', async () => {
  const { order } = await dispatched()
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification('调整单价')
  await approval.approve()
  const save = (lines: object[]) =>
    trader.post(`${ORDER_PATH}/purchaseOrderEdit`, {
      ...demoOrderForm(trader),
      id: order.id,
      itemList: lines,
    })
  // Saving all the lines first shows that the form is accepted as such, so the refusal that
  // follows comes from the dropped line.
  await save(order.itemList)
  await expect(save(order.itemList.slice(0, 2))).rejects.toThrow('盘螺 Φ8已发布运输需求')
})

test('a cut order cuts the one requirement that carried the line whole, and its waiting trucks', async () => {
  const { order, first, second } = await dispatched()
  const [rebar, , coil] = order.itemList
  await first.load([10, 10, 0.5])
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification('少订')
  await approval.approve()
  const cutTo = (...weights: number[]) =>
    trader.post(`${ORDER_PATH}/purchaseOrderEdit`, {
      ...demoOrderForm(trader),
      id: order.id,
      itemList: order.itemList.map((line, at) => ({ ...line, preWeight: weights[at] })),
    })
  const asked = async (trip: Trip) => (await trip.read()).itemList.map((line) => line.preWeight)
  const required = async () => {
    const { require } = await first.read()
    return [...require.itemList.map((line) => line.publishWeight), require.actualWeight]
  }

  await cutTo(25, 22, 0.8)
  // The requirement follows the order down, 30 to 25 and 1 to 0.8, but not up: the second line was
  // raised to 22 and stays at 20. The last figure is the total, 25 + 20 + 0.8.
  expect(await required()).toEqual([25, 20, 0.8, 45.8])
  // The first truck is already loaded and keeps the weights it was asked to carry; only the
  // waiting one is cut.
  expect([await asked(first), await asked(second)]).toEqual([
    [30, 20, 1],
    [25, 20, 0.8],
  ])

  // Somebody has agreed another weight with the carrier since.
  const { require } = await first.read()
  const itemList = require.itemList.map((line) =>
    line.externalCode === rebar.id ? { ...line, publishWeight: 24 } : line,
  )
  await trader.put(REQUIREMENT_PATH, { ...require, itemList })
  await cutTo(20, 22, 0.7)
  // A weight of 24 no longer equals the order's 25, so it counts as agreed separately and the cut
  // to 20 passes it by. The third line was left alone and still follows, giving 24 + 20 + 0.7 =
  // 44.7.
  expect(await required()).toEqual([24, 20, 0.7, 44.7])
  expect((await asked(second))[order.itemList.indexOf(coil)]).toBe(0.7)
})

test('a corrected order reaches what is still to come, but nothing that was signed for or typed', async () => {
  const { order, first, second } = await dispatched()
  await carry(first)
  first.sign()
  const { model: signed } = await first.read()
  await trader.post(`${ORDER_PATH}/edit`, { id: order.id, status: PURCHASE_ORDER.reopened })
  const correct = (receiveAddress: string) =>
    trader.post(`${ORDER_PATH}/purchaseOrderEdit`, {
      ...order,
      itemList: order.itemList.map((line) => ({ ...line, goodsSteelmill: '沙钢', preWeight: 0.6 })),
      receiveAddressList: [{ ...order.receiveAddressList[0], receiveAddress }],
    })

  await correct('川沙路9号')
  // The whole record is compared, so a corrected name, weight or address that slipped into the
  // signed waybill would show.
  expect((await first.read()).model).toEqual(signed)
  expect((await second.read()).model).toMatchObject({
    receiveAddress: '上海市浦东新区川沙路9号',
    itemList: order.itemList.map(() => ({ goodsSteelmill: '沙钢', preWeight: 0.6 })),
  })

  const { require } = await second.read()
  const typed = { remark: '走东门', publishReceiveAddress: '川沙路11号' }
  await trader.put(REQUIREMENT_PATH, { ...require, ...typed })
  await correct('川沙路10号')
  // The street typed into the requirement wins over the order's later correction, just as an
  // agreed weight does.
  expect((await second.read()).model).toMatchObject({
    receiveAddress: '上海市浦东新区川沙路11号',
    remark: '走东门',
  })
  // The requirement is changed while this trip is out of play. On its return the trip must show
  // the present remark, not the one from when it dropped out.
  await second.edit({ status: WAYBILL.irregular })
  await trader.put(REQUIREMENT_PATH, { ...require, remark: '走西门' })
  await second.edit({ status: WAYBILL.awaitsLoading })
  expect((await second.read()).model.remark).toBe('走西门')
  await carry(second)
  // Unloaded goods that nobody has signed for yet still take a corrected address.
  await trader.put(REQUIREMENT_PATH, { ...require, publishReceiveAddress: '川沙路12号' })
  expect((await second.read()).model.receiveAddress).toBe('上海市浦东新区川沙路12号')

  const former = await first.read()
  expect(former.model).toEqual(signed)
  // The requirement shown beside a signed waybill must give the former address too, or the two
  // would contradict each other.
  expect(unloadingAddress(former.require)).toBe(signed.receiveAddress)
  // Going back from signed to unloaded opens the names of the goods to the correction, while the
  // address remains as it was signed for.
  await first.edit({ status: WAYBILL.unloaded })
  expect((await first.read()).model).toMatchObject({
    receiveAddress: signed.receiveAddress,
    itemList: order.itemList.map(() => ({ goodsSteelmill: '沙钢' })),
  })
})

test('goods that arrive while the prepayment is open are counted, and the order stays', async () => {
  const { order, first, second, finish, readOrder } = await dispatched()
  await trader.post(`${ORDER_PATH}/edit`, { id: order.id, status: PURCHASE_ORDER.awaitsPrepayment })
  await carry(first)
  await carry(second)
  await finish()
  // The weights are taken in, but the trucks must not push the order past a payment that is still
  // due.
  expect(await readOrder()).toMatchObject({
    status: PURCHASE_ORDER.awaitsPrepayment,
    actualWeight: 41,
  })
})

test('an order that was returned by mistake has what its trucks brought meanwhile', async () => {
  const { order, first, second, finish, readOrder } = await dispatched()
  await carry(first)
  await finish()
  await trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${order.id}`)
  await carry(second)
  // Both trucks count, the one that unloaded after the return included: 20 × 85.35 + 1 × 42.1 =
  // 1749.1 of freight.
  const brought = { actualWeight: 41, carrierActualPrice: 1749.1 }
  expect(await readOrder()).toMatchObject({ ...brought, status: 12, retrieveStatus: 0 })
  await trader.post(`${ORDER_PATH}/edit`, { id: order.id, status: PURCHASE_ORDER.awaitsSale })
  expect(await readOrder()).toMatchObject({ ...brought, status: 8, retrieveStatus: 2 })
})

test("a driver's corrected name and telephone reach the trips that are under way", async () => {
  const { first, second } = await dispatched()
  await carry(first)
  const driverOn = async (trip: Trip) => pick((await trip.read()).model, ['driver', 'phonenumber'])
  const former = await driverOn(first)
  const driver = await trader.get(`${DRIVER_PATH}/${(await second.read()).model.driverId}`)
  const [realName, phonenumber] = ['赵铁拄', '13912345678']
  await trader.put(`${DRIVER_PATH}/editDriverWithTruck`, { ...driver, realName, phonenumber })
  // The unloaded trip keeps the name and number it was driven under; the one still waiting gets
  // the new ones.
  expect([await driverOn(first), await driverOn(second)]).toEqual([
    former,
    { driver: realName, phonenumber },
  ])
})

test('a signed waybill is rated once', async () => {
  const { first } = await delivered()
  first.sign()
  await expect(first.rate(6)).rejects.toThrow('评分填写有误')
  // Zero is a valid score, and it must count as a rating that has been given, so the next attempt
  // is refused.
  await first.rate(0)
  await expect(first.rate(5)).rejects.toThrow('该运单已评价')
})

test('another firm reaches no waybill, not even through an order pushed to it', async () => {
  const { order, first, second } = await dispatched()
  const pushUserId = supplierTrader.call.user.id
  await trader.post(`${ORDER_PATH}/pushOrderToSupplier`, { pushOrderId: order.id, pushUserId })
  const ofOrder = `${ORDER_PATH}/listWaybillByPurchaseOrder/${order.id}`
  expect(await trader.get(ofOrder)).toMatchObject([{ id: first.id }, { id: second.id }])
  // A list leaves out what belongs to another firm and comes back empty, whereas asking for a
  // single waybill by its id is refused outright.
  expect(await supplierTrader.get(ofOrder)).toEqual([])
  expect(await supplierTrader.get(PATHS.list)).not.toContainEqual(
    expect.objectContaining({ id: first.id }),
  )

  await expect(supplierTrader.get(`${PATHS.detail}/${first.id}`)).rejects.toThrow('无权查看')
  const steps = ['entruckApplyAndPass', 'unloadAgree', 'entruckReject']
  for (const url of [PATHS.edit, PATHS.rate, ...steps.map((step) => `${PATHS.verify}/${step}`)]) {
    // The id goes in under both names so that one body fits each route. The rest of the form is
    // missing, and still the refusal is about ownership, which is therefore judged before the
    // form.
    const body = { id: first.id, waybillId: first.id }
    await expect(supplierTrader.post(url, body)).rejects.toThrow('无权查看')
  }
})

test('the demo firm has a waybill in every state', async () => {
  const states = (await trader.get<Waybill[]>(PATHS.list)).map(({ status }) => status)
  // The sets must match in both directions, so a state added to `WAYBILL_STATES` also needs a trip
  // in the seed that ends in it.
  expect(new Set(states)).toEqual(new Set(WAYBILL_STATES.map(([status]) => status)))
})

test('the demo firm has a deal that went all the way from its price check', () => {
  const { call } = trader
  const delivered = purchaseOrders.all(call, {
    firm: call.firmId,
    status: PURCHASE_ORDER.awaitsSale,
  })
  // Holds only if the seed lets every truck of its priced order unload; one left on the road would
  // keep the order from this status.
  expect(delivered.some((order) => order.pricingId && order.contractId)).toBe(true)
})
