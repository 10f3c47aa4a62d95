/*
 * These browser tests follow a purchase order's goods from a published delivery through dispatched
 * trucks to sale. Starting records are looked up or arranged through the server; the rest is done
 * on a phone page and checked by what it shows. Publishing creates a requirement, each dispatch
 * hangs a waybill on it, and finishing the dispatching closes it. The order's menu and state
 * follow from that, so the steps within a test depend on the ones before. The last test also
 * counts waybills in the store, because the page can't tell whether a lost reply left one behind.
 */
import { PURCHASE_ORDER } from '@common/purchase-order'
import { TRUCKS } from '@server/service/fleet/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { demoOrder } from '@server/service/purchase/demo'
import { demoDispatch, demoPublish } from '@server/service/transport/demo'
import { tripOf } from '@server/service/waybills/demo'
import { waybills } from '@server/service/waybills/records'
import { openDelivery, orderIs } from './support/deal/order'
import {
  cardOf,
  dispatchTruck,
  fillDelivery,
  finishDispatching,
  openRequirement,
  publishDelivery,
  REQUIREMENT_LIST,
  REQUIREMENT_PAGE,
} from './support/deal/transport'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { chooseAction, pick } from './support/steps'

/** The page of the oldest order that waits for its delivery: 32.5 and 18.26 tonnes. */
async function orderPage(server: TestServer) {
  // The lookup goes through the API with the trader's own token, so it finds what that person may
  // see. Ascending order puts the oldest order in `rows[0]`; with no matching order, reading its
  // id throws and the test stops here.
  const token = await server.tokenOf(PEOPLE.trader)
  const query = { status: 7, isAsc: 'asc', searchName: PARTNERS.settledSupplier }
  const { rows } = await server.call('get', '/steel/purchase/purchaseorder/list', query, token)
  return `/pages/purchase/purchase-detail/purchase-detail?id=${rows[0].id}`
}

test('a delivery is published, corrected, given to two trucks and finished', async ({
  server,
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, await orderPage(server))
  // The total of 50.760 checked below is 32.5 + 18.26, the whole order.
  await publishDelivery(phone)
  await expect(cardOf(phone, '钢城路1号成品库')).toContainText('待派单')
  await openRequirement(phone)
  await phone.sees('河北省唐山市丰南区钢城路1号成品库', '2027-03-02', '总重量：50.760')

  await phone.tap('修改')
  // The contact is emptied while the new weight is already typed. The refusal must leave that
  // weight in place, since it is not typed again before the second save.
  await phone.type('联系人', '', cardOf(phone, '装货地址'))
  await phone.type('请输入重量', '33.005', cardOf(phone, '螺纹钢'))
  await phone.tap('保存提交')
  await phone.isTold('请填写装货联系人')
  await phone.type('联系人', '马库管', cardOf(phone, '装货地址'))
  await phone.tap('保存提交')
  await phone.isAt(REQUIREMENT_PAGE)
  // Only the first weight was changed: 33.005 + 18.26 = 51.265.
  await phone.sees('马库管', '总重量：51.265')

  await dispatchTruck(phone)
  await dispatchTruck(phone, TRUCKS.second)
  // Two trucks alone do not complete the requirement; this explicit step does, and the list then
  // shows it as 已完成.
  await finishDispatching(phone)

  await phone.back()
  await phone.isAt(REQUIREMENT_LIST)
  await expect(cardOf(phone, '钢城路1号成品库')).toContainText('已完成')

  // The form is gone from the way back, and is not offered for the same goods again.
  await phone.back()
  // Tapping opens the order's menu. The exact list proves that no entry for publishing a delivery
  // is left once all goods are given out.
  await phone.tap('操作')
  await expect(phone.screen.getByRole('menuitem')).toHaveText(['上传发票', '修改状态', '退款退货'])
})

test('once its first part is all there, an order is for sale; the truck of its second was a mistake', async ({
  server,
  phoneOf,
}) => {
  // The arranged state is half a delivery: the first item is published, trucked and unloaded,
  // while the second is not yet published. The unloaded 32.44 tonnes, not the loaded 32.46, is the
  // weight the order page shows later.
  const id = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
    const [requireId] = await demoPublish(trader, order, { steelItemList: [order.itemList[0]] })
    const trip = tripOf(trader, await demoDispatch(trader, requireId))
    await trip.load([32.46])
    await trip.unload([32.44])
    return order.id
  })
  const orderPage = `/pages/purchase/purchase-detail/purchase-detail?id=${id}`
  const phone = await phoneOf(PEOPLE.trader, orderPage)
  // Setting the order for sale by hand is refused while its requirement is still open for
  // dispatching. Finishing the dispatching below moves the order to 待销售 without another change by
  // hand.
  await chooseAction(phone, '操作', '修改状态')
  await phone.tap('待销售')
  await expect(phone.front).toContainText('请先在“运输需求”中点击“完成派单”')
  await phone.tap('取消')
  await phone.page.goto(REQUIREMENT_LIST)
  await openRequirement(phone)
  await finishDispatching(phone)

  await phone.page.goto(orderPage)
  await phone.sees('待销售', '32.440吨')
  await openDelivery(phone)
  // The form offers just the second item, because the first is already covered by a requirement.
  await expect(phone.screen.locator('.goods-line')).toHaveText([/盘螺/])
  await fillDelivery(phone)
  await phone.tap('保存提交', phone.screen)
  await phone.isAt(REQUIREMENT_LIST)
  await openRequirement(phone)
  await dispatchTruck(phone)
  await finishDispatching(phone)

  // A truck under way for the second item takes the order back from 待销售 to 待发货.
  await phone.page.goto(orderPage)
  await orderIs(phone, '待发货')
  await phone.screen.getByText('待装货').tap()
  await phone.tap('修改')
  // Marking the waybill as 异常 takes it out of the count: the order is for sale again with the same
  // 32.440 tonnes, and the delivery form opens for the second item once more.
  await pick(phone, '状态', ['异常'])
  await phone.tap('提交')
  await phone.isTold('修改成功')

  await phone.page.goto(orderPage)
  await orderIs(phone, '待销售')
  await phone.sees('32.440吨')
  await openDelivery(phone)
})

test('a refused delivery keeps what was typed, and the rest can follow it', async ({
  server,
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, await orderPage(server))
  // The search for the button is limited to the current screen.
  const submit = () => phone.tap('保存提交', phone.screen)
  await openDelivery(phone)
  await submit()
  await phone.isTold('请填写送货单位')

  await fillDelivery(phone)
  await phone.tap('送货单位')
  await phone.screen.getByPlaceholder('请输入送货单位').clear()
  // The newline at the end presses Enter, which confirms the typed name.
  await phone.page.keyboard.type('丰南钢材市场三号库\n')
  await phone.type('请输入重量', '', cardOf(phone, '螺纹钢'))
  await submit()
  await phone.isTold('请输入螺纹钢 Φ20的重量')

  await phone.type('请输入重量', '20.1', cardOf(phone, '螺纹钢'))
  // The request fails for want of a network, and the same form is sent again afterwards with
  // nothing retyped.
  await phone.whileOffline(async () => {
    await submit()
    await phone.isTold(/网络/)
  })
  await submit()

  await phone.isAt(REQUIREMENT_LIST)
  await openRequirement(phone)
  // The total is 20.1 + 18.26 = 38.360, and the name typed before the two refusals and the failed
  // request is still there.
  await phone.sees('丰南钢材市场三号库', '刘库管', '总重量：38.360')

  // A second delivery starts from what the first has left.
  await phone.back()
  await phone.back()
  await openDelivery(phone)
  await expect(phone.screen.locator('.goods-line')).toHaveText([/螺纹钢/])
  // The order has 32.5 tonnes of this item and the first delivery took 20.1, so 12.4 is proposed.
  // The other item went out in full and has no line.
  await expect(phone.screen.getByPlaceholder('请输入重量')).toHaveValue('12.4')
  // With its last line deleted the form has nothing to publish, so the address part disappears as
  // well.
  await phone.tap('删除')
  await phone.sees('没有可发布的货物')
  await expect(phone.screen).not.toContainText('卸货地址')
})

test('a truck that is dispatched again because the reply was lost gets one waybill', async ({
  server,
  phoneOf,
}) => {
  const id = await server.arrange(async (demo) => {
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
    return (await demoPublish(demo.as(PEOPLE.trader), order))[0]
  })
  // Counts the waybills of this requirement in the store itself, whatever the page believes.
  const trips = () =>
    server.arrange(async ({ context }) => waybills.count(context, { requireId: id }))
  const phone = await phoneOf(PEOPLE.trader, `${REQUIREMENT_PAGE}?id=${id}`)
  const { carrier, truckNum, drivers } = TRUCKS.usual
  await chooseAction(phone, '操作', '指派')
  const sheet = phone.screen.locator('.bottom-sheet')
  for (const name of [carrier, truckNum]) await phone.tap(name, sheet)
  await expect(sheet).toContainText(drivers[0])

  // `call.fetch()` lets the request reach the server and be carried out; the abort then hides the
  // answer from the page. With `times: 1` the handler serves a single request, so the repeated tap
  // gets its reply.
  await phone.page.route('**/ksn-request', (call) => call.fetch().then(() => call.abort()), {
    times: 1,
  })
  await phone.tap(drivers[0], sheet)
  await phone.isTold(/网络/)
  // The page reports a network error although the waybill already exists. Repeating the same
  // choice must succeed and leave the count at 1.
  expect(await trips()).toBe(1)
  await phone.tap(drivers[0], sheet)
  await phone.isTold('派单成功')
  expect(await trips()).toBe(1)

  // The sheet has to be gone before the next dispatch opens it anew. That dispatch is a new one,
  // not a repeat, so it does add a second waybill.
  await expect(sheet).toBeHidden()
  await dispatchTruck(phone)
  await expect.poll(trips).toBe(2)
})
