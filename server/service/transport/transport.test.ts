/*
 * Follows requirements through the service: publishing whole or in parts, dispatching, finishing
 * and correcting, with the refusals on the way. The tests share one running service and its data,
 * so each makes its own orders and looks at the records of those. The helpers of demo.ts send the
 * requests, and most results are read back through the routes, while waybills come straight from
 * their store.
 */
import { expect, test } from 'vitest'
import { PURCHASE_ORDER, type PurchaseOrder, type PurchaseOrderForm } from '@common/purchase-order'
import type { Delivery, RequirementDetail } from '@common/requirement'
import { TRUCKS } from '../fleet/seed'
import { PARTNERS } from '../partners/seed'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { tripOf } from '../waybills/demo'
import { waybills } from '../waybills/records'
import { deliveryForm, demoDispatch, demoFinish, demoPublish, orderForTwoSites } from './demo'
import { REQUIREMENT_PATH } from './records'

const { demo, trader, supplierTrader } = await testService()

const read = (id: number) => trader.get<RequirementDetail>(`${REQUIREMENT_PATH}/${id}`)
/**
 * This list has a path of its own and can be narrowed by purchaseOrderId or searched by text.
 */
const listed = (query: object) =>
  trader.get<RequirementDetail[]>('/express/express/fahuo/list', query)
const waybillsOf = (order: PurchaseOrder) =>
  waybills.all(trader.call, { purchaseOrderId: order.id })
const waitingOrder = (changes?: Partial<PurchaseOrderForm>) =>
  demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, changes)

/**
 * Gives the order too, since waybills are looked up by order and not by requirement.
 */
async function published(changes?: Partial<PurchaseOrderForm>) {
  const order = await waitingOrder(changes)
  const [id] = await demoPublish(trader, order)
  return { order, id }
}

test('each receiving address gets the goods of its project, and no goods go twice', async () => {
  const order = await orderForTwoSites(demo)
  const twice = <Entry>(entries: Entry[]) => [...entries, ...entries]
  const steelItemList = twice(order.itemList)
  // A goods line given twice is refused outright, whereas a repeated address is accepted below.
  await expect(demoPublish(trader, order, { steelItemList })).rejects.toThrow('重复')
  const receiveAddressList = twice(order.receiveAddressList)
  // Four addresses are sent, but each line goes to the first one of its project. The copies get no
  // goods and make no requirement, which leaves two.
  const ids = await demoPublish(trader, order, { receiveAddressList })

  expect(await Promise.all(ids.map(read))).toMatchObject([
    {
      status: 1,
      projectName: '东区',
      receiveFullAddress: '上海市浦东新区东区工地',
      itemList: [{ goodsCate: '螺纹钢' }, { goodsCate: '盘螺' }],
      actualWeight: 0.8,
    },
    { projectName: '西区', itemList: [{ externalCode: order.itemList[1].id }], actualWeight: 20 },
  ])
})

test('an order is published in parts until nothing of it is left', async () => {
  const order = await waitingOrder()
  const [rebar, coil] = order.itemList
  const publish = (...steelItemList: Delivery['steelItemList']) =>
    demoPublish(trader, order, { steelItemList })
  const check = () => trader.get(`${ORDER_PATH}/checkDeliverGoods/${order.id}`)

  // The order has 32.5 t of rebar and 18.26 t of coil. The coil may exceed its weight because it
  // is that line's first delivery.
  await publish({ ...rebar, preWeight: '20.1' }, { ...coil, preWeight: 18.9 })
  await check()
  // This asks for the full 32.5 t again, while 32.5 - 20.1 leaves 12.4.
  await expect(publish(rebar)).rejects.toThrow('只剩12.400吨未发布')
  await expect(publish(coil)).rejects.toThrow('盘螺 Φ8已全部发布')
  await publish({ ...rebar, preWeight: 12.4 })

  // With both lines used up, the check before the form and the publishing itself refuse with the
  // same words, as both go through publishableOrder.
  await expect(check()).rejects.toThrow('货物已全部发布')
  await expect(publish(rebar)).rejects.toThrow('货物已全部发布')
})

// Each row has a part of the expected message and a function that spoils a valid form; the fields
// it returns replace those of the form.
test.each<[string, (form: Delivery) => Partial<Delivery>]>([
  ['请填写送货经办人手机号', () => ({ pushMobile: ' ' })],
  ['请选择装货时间', () => ({ deliverTime: '' })],
  ['装货时间填写有误', () => ({ deliverTime: '明天' })],
  ['报价截止时间填写有误', () => ({ publishEndTime: '2027-02-30' })],
  ['请至少保留一条货物明细', () => ({ steelItemList: [] })],
  ['没有卸货地址', (form) => ({ receiveAddressList: form.receiveAddressList.slice(0, 1) })],
  ['货物已有变动', (form) => ({ steelItemList: [{ ...form.steelItemList[0], id: 1 }] })],
  ['重量不能小于0', (form) => ({ steelItemList: [{ ...form.steelItemList[0], preWeight: '-1' }] })],
  ['的重量', (form) => ({ steelItemList: [{ ...form.steelItemList[0], preWeight: '' }] })],
])('a delivery is refused whole: %s', async (reason, spoil) => {
  const order = await orderForTwoSites(demo)
  await expect(demoPublish(trader, order, spoil(deliveryForm(order)))).rejects.toThrow(reason)
  // In the row with one address, the goods for 东区 could go and those for 西区 could not. Still
  // nothing is stored, because all loads are worked out before the first requirement is created.
  expect(await listed({ purchaseOrderId: order.id })).toEqual([])
})

test('an order that does not wait for its delivery cannot be published', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsPrepayment)
  await expect(demoPublish(trader, order)).rejects.toThrow('请查看最新状态，或先点击“修改状态”')
})

test('each dispatch makes a waybill, until dispatching is finished', async () => {
  const { order, id } = await published()
  await demoDispatch(trader, id)
  await demoDispatch(trader, id, TRUCKS.second)
  // The status codes are written as numbers here: 1 is published, 2 dispatched and 8 finished.
  expect((await read(id)).status).toBe(2)

  // Both waybills start with the full ordered weights; dispatching does not divide the goods
  // between the trucks.
  const itemList = order.itemList.map((line) => ({
    externalCode: line.id,
    preWeight: line.preWeight,
  }))
  expect(waybillsOf(order)).toMatchObject(
    [TRUCKS.usual, TRUCKS.second].map(({ truckNum, drivers }) => ({
      status: 1,
      requireId: id,
      truckNum,
      driver: drivers[0],
      itemList,
    })),
  )

  await demoFinish(trader, id)
  const finished = await read(id)
  expect(finished.status).toBe(8)
  await expect(demoDispatch(trader, id)).rejects.toThrow('不能再指派')
  // The form goes back unchanged, so it is the finished status that refuses it.
  await expect(trader.put(REQUIREMENT_PATH, finished)).rejects.toThrow('不能再修改')
})

test('a later part is neither published nor edited above what the others have left', async () => {
  const order = await waitingOrder()
  const [rebar] = order.itemList
  // Sends the rebar line alone, of which 32.5 t are ordered.
  const part = (preWeight: number) =>
    demoPublish(trader, order, { steelItemList: [{ ...rebar, preWeight }] })
  const edit = async (id: number, publishWeight: number) => {
    const form = await read(id)
    const itemList = [{ ...form.itemList[0], publishWeight }]
    await trader.put(REQUIREMENT_PATH, { ...form, itemList })
  }
  const [first] = await part(20)
  // With no other part published, the ordered 32.5 t is no limit yet. Lowering the weight
  // afterwards needs no check.
  await edit(first, 33.1)
  await edit(first, 20.5)

  const [second] = await part(10)
  // The first part has 20.5 of the 32.5 t, so 12 is exactly what this one may reach, and a
  // kilogram more is refused.
  await edit(second, 12)
  await expect(edit(second, 12.001)).rejects.toThrow('螺纹钢 Φ20只剩12.000吨未发布')
  // Seen from the first part, the second has 12, which leaves 20.5.
  await expect(edit(first, 20.501)).rejects.toThrow('只剩20.500吨未发布')
  // Saving the same weight again passes, as a weight is checked when it rises above the one held.
  await edit(first, 20.5)

  // A truck may weigh more than was ordered.
  await tripOf(trader, await demoDispatch(trader, first)).load([33.24])
  await demoFinish(trader, first)
  // Once the first part is finished, the 33.24 t its truck loaded count instead of the 20.5
  // published. That is more than the 32.5 ordered, so the rest is held at zero and does not turn
  // negative.
  await expect(edit(second, 12.001)).rejects.toThrow('只剩0.000吨未发布')
})

// The rows are a carrier other than the agreed one, a truck without a driver, and another
// carrier's truck given out as the agreed carrier's.
test.each([
  ['约定的承运商', TRUCKS.ofOtherCarrier],
  ['请重新选择', TRUCKS.withoutDriver],
  ['请重新选择', { ...TRUCKS.ofOtherCarrier, carrier: PARTNERS.carrier }],
])('a refused dispatch changes nothing: %s', async (reason, truck) => {
  const { order, id } = await published()
  await expect(demoDispatch(trader, id, truck)).rejects.toThrow(reason)
  // A refusal must leave neither a waybill nor the dispatched status behind.
  expect((await read(id)).status).toBe(1)
  expect(waybillsOf(order)).toEqual([])
})

test('nothing is dispatched for an order that was returned', async () => {
  const { order, id } = await published()
  await trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${order.id}`)
  // The requirement itself is still open for trucks; the state of its order is what stops the
  // dispatch.
  await expect(demoDispatch(trader, id)).rejects.toThrow('已退款退货')
})

test('a correction changes weights and addresses, of dispatched trucks too, and no more', async () => {
  const { order, id } = await published()
  await demoDispatch(trader, id)
  const form = await read(id)
  // The form also tries to set the status and the kind of goods, which must have no effect, and it
  // leaves out the second line, which must keep its 18.26 t.
  await trader.put(REQUIREMENT_PATH, {
    ...form,
    status: 8,
    publishReceiveAddress: '川沙路9号',
    itemList: [{ ...form.itemList[0], goodsCate: '圆钢', publishWeight: '30.005' }],
  })

  const receiveAddress = '上海市浦东新区川沙路9号'
  // The search finds the new address, and the total follows the new weight: 30.005 + 18.26 =
  // 48.265.
  expect(await listed({ searchName: '川沙路9号' })).toMatchObject([
    {
      id,
      status: 2,
      receiveFullAddress: receiveAddress,
      itemList: [{ goodsCate: '螺纹钢', publishWeight: 30.005 }, { publishWeight: 18.26 }],
      actualWeight: 48.265,
    },
  ])
  // The truck was dispatched before the correction, so its waybill has to take over the new
  // address.
  expect(waybillsOf(order)).toMatchObject([{ receiveAddress }])
  // 32.5 ordered less 30.005 leaves 2.495. The coil is used up as well, but the rebar comes first
  // in the order and gives the message.
  await expect(demoPublish(trader, order)).rejects.toThrow('螺纹钢 Φ20只剩2.495吨未发布')
})

test('another firm reaches neither requirements nor fleets', async () => {
  const { order, id } = await published()
  const form = await read(id)
  const carrierId = order.carrier!.id
  // These are functions, so that each request starts when the loop reaches it and its refusal is
  // awaited there.
  const attempts = [
    () => demoPublish(supplierTrader, order),
    () => supplierTrader.get(`${REQUIREMENT_PATH}/${id}`),
    () => supplierTrader.put(REQUIREMENT_PATH, form),
    () => demoDispatch(supplierTrader, id),
    () => demoFinish(supplierTrader, id),
    () => supplierTrader.get(`/express/tms/truckCompanybind/findListByCompanyId/${carrierId}`),
    () => supplierTrader.get(`/tms/truckCompanybind/findDriverList/${carrierId}/B`),
  ]
  // All answers have the same words, so a foreign record looks no different from one that does not
  // exist.
  for (const attempt of attempts) await expect(attempt()).rejects.toThrow('不存在或无权查看')
  // Lists do not refuse; they leave out what belongs to the other firm.
  expect(await supplierTrader.get('/express/express/fahuo/list')).not.toContainEqual(
    expect.objectContaining({ id }),
  )
  const trucksOf = (actor: typeof trader) =>
    actor.get<{ id: number }[]>('/express/express/drivinglicense/listByCarrier')
  const [{ id: truckId }] = await trucksOf(trader)
  expect((await trucksOf(supplierTrader)).map((truck) => truck.id)).not.toContain(truckId)
})
