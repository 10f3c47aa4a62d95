/*
 * Waybills are taken through loading, unloading, the check of a driver's reports and rating, on
 * the pages a trader uses. The first test also reads the order through the API after each step,
 * because its state and weight are derived from its trucks. The others pick a waybill by its state
 * from the filtered list and check which buttons that state offers.
 */
import {
  loadTruck,
  openWaybill,
  typeWeights,
  unloadTruck,
  WAYBILL_LIST,
  WAYBILL_PAGE,
} from './support/deal/waybill'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'
import { openFromWorkbench, pick } from './support/steps'

const ORDERS = '/steel/purchase/purchaseorder'

const buttonsOf = (phone: Phone) => phone.screen.locator('.page-footer button')

/**
 * Waits until the first card shows the chosen state, so the caller does not open a card from the
 * list as it was before the search.
 */
async function filterBy(phone: Phone, state: string) {
  await phone.tap('筛选')
  await phone.tap(state, phone.screen.getByLabel('请选择状态'))
  await phone.tap('搜索')
  await expect(phone.screen.locator('.list-card').first()).toContainText(state)
}

test('two trucks are loaded and unloaded, and their order waits to be sold', async ({
  embedded,
  phoneOf,
}) => {
  // The oldest finished requirement has two trucks that wait for loading.
  const token = await embedded.tokenOf(PEOPLE.trader)
  // Reads from the service directly, so the order can be checked without leaving the waybill's
  // page.
  const read = (url: string, query = {}) => embedded.call('get', url, query, token)
  const { rows } = await read('/express/express/fahuo/list')
  const { purchaseOrderId } = rows.findLast(({ status }: { status: number }) => status === 8)
  const orderPath = `${ORDERS}/${purchaseOrderId}`
  const { data: trucks } = await read(`${ORDERS}/listWaybillByPurchaseOrder/${purchaseOrderId}`)

  const phone = await phoneOf(PEOPLE.trader, `${WAYBILL_PAGE}?orderId=${trucks[0].id}`)
  await expect(buttonsOf(phone)).toHaveText(['修改', '上传装车凭证'])
  // 16.3 + 9.105 = 25.405.
  await loadTruck(phone, ['16.3', '9.105'])
  await phone.sees('装货审核通过', '装车总量：25.405吨', '装货凭证')
  // Only the first weight is given; the second line keeps its loaded 9.105, which makes 25.392.
  await unloadTruck(phone, ['16.287'])
  await phone.sees('卸车总量：25.392吨', '陈立卸货审核通过')
  await expect(buttonsOf(phone)).toHaveText(['修改'])
  // One truck is still out, so the order stays in its state although this waybill is done.
  expect((await read(orderPath)).data.status).toBe(7)

  await phone.page.goto(`${WAYBILL_PAGE}?orderId=${trucks[1].id}`)
  await loadTruck(phone, ['16.2', '9.2'])
  await unloadTruck(phone)
  // No unloaded weights were typed, so the loaded 25.4 counts: 25.392 + 25.4 = 50.792. With the
  // last truck unloaded the order moves on.
  expect((await read(orderPath)).data).toMatchObject({ status: 8, actualWeight: 50.792 })

  await phone.tap('修改')
  // A later correction must reach the order as well. The truck now has 16.111 + 9.2 = 25.311,
  // which gives the order 50.703 and a new total price.
  await typeWeights(phone, '卸车', ['16.111'])
  await phone.tap('提交')
  await phone.isTold('修改成功')
  await phone.sees('卸车总量：25.311吨')
  expect((await read(orderPath)).data).toMatchObject({
    actualWeight: 50.703,
    actualTotalPrice: 190522.62,
  })
})

test('a refused loading says what is missing, and keeps what was typed', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  await openFromWorkbench(phone, '运单列表')
  await filterBy(phone, '待装货')
  await openWaybill(phone, '待装货')
  await phone.tap('上传装车凭证')

  // Sends the form and expects this message. The calls below build on one another: each mends what
  // the previous message named and leaves the rest as typed.
  async function isRefused(text: string | RegExp) {
    await phone.tap('确认装车', phone.screen)
    await phone.isTold(text)
  }
  await isRefused('请输入装车重量')
  await typeWeights(phone, '装车', ['', '-18.2'])
  // Removes the first line, the one without a weight. The line with −18.2 stays, but the missing
  // proof and time are reported before it.
  await phone.tap('删除')
  await isRefused('请上传装车凭证')
  await phone.attach()
  await phone.type('装货时间：', '', phone.screen)
  await isRefused('请上传装车时间')
  await phone.type('装货时间：', '2027-03-02T23:30', phone.screen)
  await isRefused('盘螺 Φ8的装车重量须为不小于0的数字')
  await typeWeights(phone, '装车', ['18.2'])
  // The failed request must leave the form complete, since it is sent again below without any
  // change.
  await phone.whileOffline(() => isRefused(/网络/))

  await phone.tap('确认装车', phone.screen)
  await phone.isAt(WAYBILL_PAGE)
  await phone.sees('装车总量：18.200吨', '2027-03-02 23:30')
  await expect(phone.screen.locator('.goods-line')).toHaveText([/盘螺/])
})

test("a driver's reports are rejected or passed", async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, WAYBILL_LIST)
  await filterBy(phone, '已装货待审核')
  await openWaybill(phone, '已装货待审核')
  await expect(buttonsOf(phone)).toHaveText(['装货驳回', '装货确认'])
  await phone.tap('装货驳回')
  await phone.type('请输入驳回原因', '磅单缺少盖章')
  // The tap needs a single button in the footer; Playwright throws when a locator to be tapped
  // matches several.
  await buttonsOf(phone).tap()
  await phone.isTold('驳回成功~')
  await phone.sees('备注：磅单缺少盖章')
  await expect(buttonsOf(phone)).toHaveText(['修改', '上传装车凭证', '上传卸车凭证'])
  // After the rejection the trader enters the loading in the driver's place, with weights of their
  // own.
  await loadTruck(phone, ['22', '10.5'])

  await phone.back()
  await filterBy(phone, '已卸货待审核')
  await openWaybill(phone, '已卸货待审核')
  await phone.tap('卸货确认')
  // With the driver's own proof.
  await phone.tap('确认卸车')
  await phone.isTold('确认成功')
  await phone.sees('陈立卸货审核通过')
})

test('a waybill that is set to signed is rated once', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, WAYBILL_LIST)
  await filterBy(phone, '已发车')
  await openWaybill(phone, '已发车')
  await phone.tap('修改')
  // Setting the state by hand does not get round the facts that belong to it: the unloading time
  // is demanded before the form is accepted.
  await pick(phone, '状态', ['已签收'])
  await typeWeights(phone, '卸车', ['22.1', '10.6'])
  await phone.tap('提交')
  await phone.isTold('请注意卸车时间')
  // Coming back from the background must not wipe the form.
  await phone.setHidden(true)
  await phone.setHidden(false)
  await phone.type('卸货时间 ：', '2027-03-03T08:15')
  await phone.tap('提交')
  await phone.isAt(WAYBILL_PAGE)
  // 22.1 + 10.6 = 32.700, so the weights typed before the refusal and the spell in the background
  // were kept.
  await phone.sees('卸车总量：32.700吨')

  await phone.back()
  // A locator is looked up anew at each use, so it can be made before the filter is changed and
  // still finds the card afterwards.
  const card = phone.card('已签收').first()
  // The list still has the filter for 已发车, and the signed waybill must have dropped out of it.
  await expect(phone.card('已发车')).toHaveCount(0)
  await filterBy(phone, '已签收')
  await phone.tap('前去评价', card)
  await phone.screen.getByRole('radio').first().tap()
  await phone.sees('很不满意')
  const add = phone.screen.getByRole('button', { name: '添加附件' })
  // Ten pictures are offered and nine are kept; at that limit the button for adding more
  // disappears.
  await phone.choose(add, ...Array(10).fill(SAMPLES.picture))
  await expect(phone.screen.locator('.file-tile')).toHaveCount(9)
  await expect(add).toBeHidden()
  await phone.tap('提交')
  await phone.isTold('评价成功')
  await expect(card).toContainText('已评价')
})
