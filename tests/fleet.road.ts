/*
 * Takes trucks and drivers from their first entry to a signed and rated delivery, and covers the
 * publishing of an order's goods and the route map. In the first test every stage works on what
 * the stage before it left on the server, so the stages cannot be reordered. The tests against the
 * loose service look at single forms and, for the driver, at the request that was sent. The map
 * test replaces the map service with a small script of its own.
 */
import type { Locator } from '@playwright/test'
import { PURCHASE_ORDER } from '@common/purchase-order'
import type { Demo } from '@server/service/core/demo'
import { drivers, trucks } from '@server/service/fleet/records'
import { PARTNERS } from '@server/service/partners/seed'
import { demoOrder, demoOrderLine } from '@server/service/purchase/demo'
import { demoPublish } from '@server/service/transport/demo'
import { dispatchTruck, openRequirement, REQUIREMENT_LIST } from './support/deal/transport'
import { loadTruck, openWaybill, unloadTruck } from './support/deal/waybill'
import { typePlate } from './support/directories'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'
import {
  fillIn,
  isRefused,
  openFromWorkbench,
  pick,
  sheetCloses,
  tapAndConfirm,
} from './support/steps'

/**
 * Takes the demo as its only argument, so it can be handed straight to `server.arrange` or called
 * inside a longer arrangement.
 */
const orderToDeliver = (demo: Demo) =>
  demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, {
    itemList: [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 30, 3680)],
  })

/**
 * The label matches any field that contains it, so it has to be long enough to fit one field only.
 * The locator is looked up anew at each use and survives a redraw of the form.
 */
const paper = (phone: Phone, label: string): Locator =>
  phone.screen.locator('.picture-field', { hasText: label })

/**
 * Waits for the tile inside the same field, so a paper that landed in another field would not
 * pass.
 */
async function addPaper(phone: Phone, label: string) {
  await phone.choose(paper(phone, label).getByRole('button'), SAMPLES.picture)
  await expect(paper(phone, label).locator('.file-tile')).toBeVisible()
}

/**
 * The state is tapped inside the visible sheet because the same word can also stand on the cards
 * behind it.
 */
async function filterReceipts(phone: Phone, state: string) {
  await phone.screen.getByRole('button', { name: '筛选' }).tap()
  await phone.tap('订单状态')
  await phone.tap(state, phone.screen.locator('.bottom-sheet:visible'))
  await phone.tap('搜索')
  await sheetCloses(phone)
}

test("a firm's first truck and driver are dispatched, signed for and rated", async ({
  server,
  phoneOf,
}) => {
  await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    // Clears both kinds of record, which is why the truck list below starts with `暂无数据`. The
    // published order is what the new truck is later dispatched for.
    for (const kind of [trucks, drivers]) kind.removeAll(trader.call, {})
    await demoPublish(trader, await orderToDeliver(demo))
  })
  const truck = { carrier: PARTNERS.carrier, truckNum: '津A12345', drivers: ['马成'] }

  const phone = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(phone, '车辆管理')
  await phone.sees('暂无数据')
  await phone.tap('+新增')
  await isRefused(phone, '请选择承运商')
  await pick(phone, '所属企业', [new RegExp(truck.carrier)])
  // Spreading the plate gives one key press for each character. The last press, `退格`, takes the 5
  // away again and leaves 津A1234, one character short, which must be refused. Typing 5 then
  // completes it.
  await typePlate(phone, [...truck.truckNum, '退格'])
  await isRefused(phone, '请输入完整车牌号')
  await typePlate(phone, '5')
  await pick(phone, '车辆类别', ['半挂式平板'])
  await fillIn(phone, {
    载重量: '33',
    司机姓名: '马成',
    司机手机号: '13611112222',
    司机身份证号: '12010119900101003x',
  })
  await addPaper(phone, '行驶证正面')
  await addPaper(phone, '司机身份证正面')
  await phone.tap('保存提交')
  await phone.tap('津A12345 - 半挂式平板', phone.screen)
  // The identity number was typed with a small x and is shown with a capital X.
  await phone.sees('33/吨', '行驶证信息', '12010119900101003X')

  await openFromWorkbench(phone, '运输需求')
  await openRequirement(phone)
  await dispatchTruck(phone, truck)
  await openFromWorkbench(phone, '运单列表')
  await openWaybill(phone, truck.truckNum)
  // Loaded and unloaded weights differ on purpose. The receipt further down reads `29.980吨`, so it
  // carries the unloaded weight, written with three decimals.
  await loadTruck(phone, ['30.02'])
  await unloadTruck(phone, ['29.98'])

  await openFromWorkbench(phone, '签收管理')
  await filterReceipts(phone, '已签收')
  // This check has to come first: the count of zero below it would also pass on a list that is
  // still empty.
  await expect(phone.card('已签收').first()).toBeVisible()
  await expect(phone.card('未签收')).toHaveCount(0)
  // Gives state 0 a label of its own in the browser's storage. After the list is opened again the
  // filter offers `待签`, while the receipt itself still says `未签收`.
  await phone.page.evaluate(() => localStorage.setItem('express_remain_status', '{"0":"待签"}'))
  await openFromWorkbench(phone, '签收管理')
  await filterReceipts(phone, '待签')
  await phone.card(truck.truckNum).tap()
  await phone.sees('未签收', '29.980吨')
  await phone.tap('确认签收')
  // The framed page has a button with the same name as the one just tapped outside, so the search
  // is confined to the frame.
  const signingPage = phone.screen.frameLocator('iframe')
  await signingPage.getByRole('button', { name: '确认签收' }).tap()
  await expect(signingPage.getByText('签收已完成')).toBeVisible()
  await phone.back()
  await phone.sees('已签收')
  // With the button gone, the receipt cannot be signed a second time from this page.
  await expect(phone.screen.getByRole('button', { name: '确认签收' })).toBeHidden()

  await openFromWorkbench(phone, '运单列表')
  await phone.tap('前去评价', phone.card(truck.truckNum))
  // Counting starts at 0, so this is the third choice, which the list of ratings then shows as
  // `一般`.
  await phone.screen.getByRole('radio').nth(2).tap()
  await phone.screen.getByRole('textbox').fill('晚到了半天')
  await phone.tap('提交')
  await phone.isTold('评价成功')
  await openFromWorkbench(phone, '我的评价')
  await expect(phone.card('晚到了半天')).toContainText('一般')
})

test.describe('against a loose service', () => {
  test.use({ loose: true })

  test('a driver is added, and then changes trucks and loses a paper', async ({
    phoneOf,
    service,
  }) => {
    const phone = await phoneOf(
      PEOPLE.trader,
      '/pages/express/express-driver-list/express-driver-list',
    )
    await phone.tap('+新增')
    await phone.tap(/手动添加司机/)
    await phone.isAt('/pages/express/express-driver-add/express-driver-add')
    await pick(phone, '所属企业', [new RegExp(PARTNERS.carrier)])
    // The form asks for one thing at a time: with only the firm chosen it wants the phone number,
    // and once that is filled in it wants the plate.
    await isRefused(phone, '请输入司机手机号')
    await fillIn(phone, { 司机姓名: '马成', 司机手机号: '13611112222' })
    await addPaper(phone, '驾驶证主页')
    await isRefused(phone, '请输入车牌号')
    await typePlate(phone, '冀B6K218')
    await phone.tap('保存提交')
    await phone.tap('姓名：马成 - 13611112222', phone.screen)
    // The test never enters `33吨`; it appears after nothing but the plate was given for the truck.
    await phone.sees('驾驶证信息', '冀B6K218', '33吨')

    await phone.tap('修改')
    await paper(phone, '驾驶证主页').getByLabel('删除文件').tap()
    await tapAndConfirm(phone, '删除')
    await phone.tap('添加车辆')
    // This plate has eight characters, one more than the plates used before.
    await typePlate(phone, '津AD12345')
    await phone.tap('保存提交')
    await phone.isAt('/pages/express/express-driver/express-driver')
    await phone.sees('津AD12345')
    // Checks that the removed paper and the old plate are gone, and that an empty value is not
    // printed as the word `null`.
    await expect(phone.screen).not.toContainText(/驾驶证信息|冀B6K218|null/)
    // The old truck is not left out of the request but sent along with `removed: 1`, ahead of the
    // new one with 0. Other fields are ignored here, yet the list must have exactly these two
    // entries in this order.
    expect(service!.sent('/editDriverWithTruck')).toMatchObject({
      truckList: [{ removed: 1 }, { removed: 0 }],
    })
  })

  test("an order's goods are published to one place", async ({ server, phoneOf }) => {
    const { id } = await server.arrange(orderToDeliver)
    const phone = await phoneOf(
      PEOPLE.trader,
      `/pages/express/express-add/express-add?purchaseId=${id}`,
    )
    await phone.sees('螺纹钢')
    // The button is named because this form is sent with `立即发布`.
    await isRefused(phone, '请填写送货单位', '立即发布')
    await pick(phone, '请选择送货单位', ['唐山丰港钢材仓储有限公司', '田雨'])

    // Both cards contain the same labels, such as `经办人`, so later steps search inside one card.
    const [loading, unloading] = ['装货', '卸货'].map((side) =>
      phone.screen.locator('.info-card', { hasText: side }),
    )
    await phone.screen.getByLabel('选择装货地址').tap()
    for (const name of ['河北省', '唐山市', '丰南区']) await phone.tap(name)
    await sheetCloses(phone)
    await phone.type('装货时间', '2027-03-02')
    await phone.tap('经办人', loading)
    await phone.isAt('/pages/maillist/steelcontacts-picker')
    await phone.tap('韩磊')
    // Nobody typed this number: it came with the contact that was picked.
    await expect(loading.getByLabel('手机号')).toHaveValue('13600000101')
    // Tapping the field itself must leave the user on the form, since the name is typed there
    // next. On the loading side the tap on the label led to the contacts.
    await unloading.getByLabel('经办人').tap()
    await fillIn(
      phone,
      { '请点击右侧按钮选择卸货地址→': '临港工地', 经办人: '顾明', 手机号: '13600000103' },
      unloading,
    )
    await phone.tap('立即发布')
    await phone.isAt(REQUIREMENT_LIST)
    await openRequirement(phone)
    await phone.sees('河北省唐山市丰南区', '临港工地', '顾明')
  })
})

test.describe('the route map', () => {
  // `startAddress` is given twice and the first one counts, so 北京 must not turn up in the route.
  // The escaped `&` within the first address must not cut it in two; the page shows it as `%26`.
  const MAP = '/static/html/map.html?startAddress=唐山%26丰南&endAddress=上海&startAddress=北京'

  test('is a sketch without a map service, and with one a route that cannot reach the login', async ({
    phoneOf,
  }) => {
    const { page } = await phoneOf(undefined, MAP)
    await expect(page.locator('#sketch')).toContainText(/唐山%26丰南.*上海.*示意图/s)

    // Stands in for the map script and tries to read the storage of its own frame and of the
    // parent. If both attempts throw, `stolen` is false and the route is written out; if either
    // succeeds, the page reads `stolen`. The geocoder hands each address back as its own point, so
    // the search joins them to `唐山%26丰南>上海`.
    const body = `const stolen = [() => localStorage, () => parent.localStorage].some((storage) => {
      try { return storage() } catch {}
    })
    window.Maps = {
      Map: class { centerAndZoom() {} enableScrollWheelZoom() {} setHeading() {} setTilt() {} },
      Point: class {},
      Geocoder: class { getPoint(address, found) { setTimeout(found, 0, address) } },
      DrivingRoute: class { search(...points) { document.body.append(stolen ? 'stolen' : points.join('>')) } },
    }`
    // `global` names the variable that the script has to define, here the `window.Maps` set in the
    // body above.
    await page.route('**/cloud/map-service', (route) =>
      route.fulfill({ json: { script: '/maps.js', global: 'Maps' } }),
    )
    await page.route('**/maps.js', (route) =>
      route.fulfill({ body, contentType: 'text/javascript' }),
    )
    await page.reload()
    await expect(page.frameLocator('iframe').locator('body')).toHaveText('唐山%26丰南>上海')
    await expect(page.locator('#sketch')).toBeHidden()

    // The route added last is asked first, so the script now fails while the service still
    // announces it. The sketch has to return.
    await page.route('**/maps.js', (route) => route.abort())
    await page.reload()
    await expect(page.locator('#sketch')).toBeVisible()
  })
})
