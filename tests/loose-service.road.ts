/*
 * Checks how the app copes with a service that leaves fields out, refuses requests or sends odd
 * values. Each test looks at one or both ends: what the phone shows, and which bodies the service
 * recorded. Where a special reply is needed, it is read from the server, altered and put in place
 * before the page that asks for it. The last two tests concern documents that the app cannot show
 * itself and has to hand to the browser.
 */
import { PURCHASE_ORDER } from '@common/purchase-order'
import { CONTRACTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { demoPrepaidOrder } from '@server/service/payments/demo'
import { PLANS } from '@server/service/plans/seed'
import { demoOrder } from '@server/service/purchase/demo'
import { openContract } from './support/deal/contract'
import {
  applyForPayment,
  approveApplication,
  confirmPayment,
  fillPayment,
  openCredit,
  openNewestPayable,
} from './support/deal/payment'
import { PLAN_LIST } from './support/deal/plan'
import { openPriceCheck } from './support/deal/pricing'
import { dispatchTruck, openRequirement, publishDelivery } from './support/deal/transport'
import { loadTruck, unloadTruck, WAYBILL_PAGE } from './support/deal/waybill'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { answer, chooseAction, fillIn, pickPartner } from './support/steps'

// The whole deal of deal.road.ts goes through the loose service too.
test.use({ loose: true })

const ORDERS = '/steel/purchase/purchaseorder'
/**
 * In milliseconds. The link test moves its clock by this much per poll, so it has to cover the
 * app's wait between two attempts.
 */
const RETRY = 3_000

/**
 * Returns the whole reply as the trader gets it, so callers take rows from a list and data from a
 * single record themselves.
 */
async function read(server: TestServer, url: string, query = {}) {
  return server.call('get', url, query, await server.tokenOf(PEOPLE.trader))
}

test("an order from a contract takes only the goods of the contract's lines", async ({
  server,
  service,
  phoneOf,
}) => {
  const { rows } = await read(server, '/steel/steel/contract/listSalesContract', { status: 5 })
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-add/purchase-add?salesContractId=${rows[0].id}`,
  )
  await pickPartner(phone, '请选择供应商', PARTNERS.settledSupplier)
  await fillIn(phone, {
    收货单位: '工地',
    收货经办人: '周海',
    收货人手机号: '1350000abc0009',
    详细地址: '1号',
  })
  await phone.chooseRegion('收货省市区', '河北省', '唐山市', '丰南区')
  await phone.tap('发货后结算')
  await phone.tap('保存提交')
  await phone.isTold('新增成功')

  const body = service!.sent('/purchaseorderAdd')
  // Weights go out as text with three decimals and money with two. Without a carrier the price is
  // still sent as 0.00, and the carrier's id as null.
  expect(body).toMatchObject({
    totalWeight: expect.stringMatching(/\.\d{3}$/),
    totalMoney: expect.stringMatching(/\.\d{2}$/),
    carrierPrice: '0.00',
    carrierId: null,
    receiveAddressList: [
      { receiveTel: '13500000009', receiveAreaInfo: ['河北省', '唐山市', '丰南区'] },
    ],
  })
  // Collects the field names that end in id, in any case. The list must match exactly, so a
  // further id taken over from the contract's line would fail here.
  expect(Object.keys(body.itemList[0]).filter((name) => /id$/i.test(name))).toEqual([
    'id',
    'goodsSkuId',
  ])
})

test("an order's page names its account and its receiver without the service's help", async ({
  server,
  phoneOf,
}) => {
  const { rows } = await read(server, `${ORDERS}/list`)
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-detail/purchase-detail?id=${rows[0].id}`,
  )
  // The receiver's company must be followed directly by its contact, and the account must have
  // digits. A missing value would easily show as the word null, which the next line rules out.
  await phone.sees(/银行账号：\d+/, /收货企业：.+公司企业联系人/)
  await expect(phone.screen).not.toContainText('null')
})

test("a delivery carries its order's remark, and its confirmations only their own fields", async ({
  server,
  service,
  phoneOf,
}) => {
  const remark = '上午十点前送到'
  const { id } = await server.arrange((demo) => demoOrder(demo, PURCHASE_ORDER.awaitsDelivery))
  const phone = await phoneOf(
    PEOPLE.trader,
    `/pages/purchase/purchase-detail/purchase-detail?id=${id}`,
  )
  // Only a real service keeps a remark on an order.
  const order = await read(server, `${ORDERS}/${id}`)
  // The order's page is already open, so the altered reply serves the reads that start after this
  // line, such as those made while publishing the delivery.
  await answer(phone, /purchaseorder\/\d+$/, { ...order, data: { ...order.data, remark } })
  await publishDelivery(phone)
  // Of the calls that carry steel items, the last one is the delivery just published.
  expect(service!.calls.filter(({ body }) => body.steelItemList).at(-1)?.body).toMatchObject({
    remark,
  })

  await openRequirement(phone)
  await dispatchTruck(phone)
  const { data: trucks } = await read(server, `${ORDERS}/listWaybillByPurchaseOrder/${id}`)
  await phone.page.goto(`${WAYBILL_PAGE}?orderId=${trucks[0].id}`)
  await loadTruck(phone, ['16.3', '9.1'])
  await unloadTruck(phone)

  // Keeps the bodies with a true isPass in the order they were sent: loading first, then
  // unloading.
  const [loading, unloading] = service!.calls.flatMap(({ body }) => (body.isPass ? [body] : []))
  const fieldsOf = (body: object) => Object.keys(body).sort().join(' ')
  // The names are sorted, so their order does not matter, but one field too many or too few fails.
  // Loaded goods go without an id, whereas unloaded goods are named by theirs.
  expect(fieldsOf(loading)).toBe('deliverImages deliveryTime id isPass itemList ksnAppCode')
  expect(loading.itemList[0]).not.toHaveProperty('id')
  expect(fieldsOf(unloading)).toBe('dischargeImages dischargeTime id isPass itemList ksnAppCode')
  expect(fieldsOf(unloading.itemList[0])).toBe('dischargeWeight id')
})

test('a truck whose goods the service does not name keeps them', async ({
  server,
  service,
  phoneOf,
}) => {
  const { rows } = await read(server, '/express/express/jxcWaybill/selectWaybillList')
  // Number turns a missing weight into NaN and '0.000' into 0, and both are skipped, so the first
  // truck with a real weight is taken.
  const { id } = rows.find(({ actualWeight }: { actualWeight?: string }) => Number(actualWeight))
  const detail = await read(server, `/express/express/waybill/waybillaccept/${id}`)
  // The goods appear in two places of the reply, and both are emptied, so the app cannot fall back
  // on the other.
  detail.data.itemList = detail.data.model.itemList = null
  const phone = await phoneOf(PEOPLE.trader)
  await answer(phone, /waybillaccept\/\d+$/, detail)
  await phone.page.goto(`/pages/express/express-edit/edit-express?id=${id}`)
  await phone.tap('提交')
  await phone.isTold('没有货物明细')
  // Sending nothing is what keeps the goods: an empty list must not reach the service.
  expect(service!.sent('/updateWaybillAccept')).toBeUndefined()
})

test('a balance of binary fractions is applied for, paid and finished like any other', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(demoPrepaidOrder)
  const trader = await phoneOf(PEOPLE.trader)
  await openCredit(trader, id, '货款')
  // Most decimal fractions, .61 among them, have no exact binary form, so a calculated balance may
  // be off by a tiny part. It must still be offered as exactly 190908.61, and paying that must
  // allow the order to be finished.
  await applyForPayment(trader, '190908.61')
  await approveApplication(trader, await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director))
  await openNewestPayable(trader)
  await fillPayment(trader)
  await expect(trader.screen.getByPlaceholder('请输入付款金额')).toHaveValue('190908.61')
  await confirmPayment(trader)
  await trader.tap('付款完成')
  await trader.sees('已完成')
})

test("a price check whose contract cannot be read still shows its plan's rows", async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  // Set before the price check is opened, so that its read of the contract meets the refusal while
  // the plan is read as usual.
  await answer(phone, /steel\/contract\/\d+$/, { code: 403 })
  await openPriceCheck(phone, PLANS.rebar)
  await phone.sees(PLANS.rebar, /采购计划ID：\d+/, PARTNERS.settledSupplier)
  await expect(phone.screen).not.toContainText(CONTRACTS.rebar)
})

test('a refusal to have a contract signed tells its reason', async ({ service, phoneOf }) => {
  // The general msg says just that the operation failed. The user has to be told the description
  // inside data instead.
  const refusal = { code: 1, msg: '操作失败', data: { description: '含有敏感词' } }
  service!.answers(/signConrtactByType/, () => refusal)
  const phone = await phoneOf(PEOPLE.supplierTrader)
  await openContract(phone, CONTRACTS.pushedToSign)
  await chooseAction(phone, '待确认合同', '确认')
  await phone.isTold('含有敏感词')
})

test('an agent who has chosen no bank sends none', async ({ service, phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/enterprise/daili')
  await phone.tap('确认提交')
  // The tap does not wait for the request, so the body is polled for. The bank's name must be
  // there as null, while its code must be missing altogether.
  await expect.poll(() => service!.sent('/submitAgentCert')).toMatchObject({ entBankName: null })
  expect(service!.sent('/submitAgentCert')).not.toHaveProperty('entBankCode')
})

test('a service that refuses the message link is dialled five times', async ({
  service,
  phoneOf,
}) => {
  service!.refusesLinks = true
  const { page } = await phoneOf(PEOPLE.trader)
  // Leaves the app's page first, so that a link it may have opened is not counted below.
  await page.goto('about:blank')
  let ended = 0
  page.on('websocket', (link) => link.on('close', () => ended++))
  await page.clock.install({ time: 0 })
  // From here on the page's timers move only when runFor is called, so no attempt can slip in
  // between.
  await page.clock.pauseAt(60_000)
  await page.goto('/pages/my/my')
  const afterOneMoreWait = () => page.clock.runFor(RETRY).then(() => ended)
  // Each poll gives the app one more wait, and the real half second between polls lets the refusal
  // of the socket arrive.
  await expect.poll(afterOneMoreWait, { intervals: [500], timeout: 30_000 }).toBe(5)
  const sixth = page.waitForEvent('websocket', { timeout: 1_000 })
  // The listener runs on real time for one second while ten further waits pass on the fake clock.
  // Both are awaited together, so the expected timeout is caught and a sixth attempt would fail
  // the test.
  await Promise.all([page.clock.runFor(10 * RETRY), expect(sixth).rejects.toThrow('Timeout')])
})

test('a document on a host that keeps it from the app opens outside', async ({ phoneOf }) => {
  const pdf = 'http://127.0.0.1:1/contract.pdf'
  const phone = await phoneOf(PEOPLE.trader, `/pages/pdfshow/pdfshow?pdf=${pdf}`)
  // Listening starts before the tap, as the new page could otherwise open unnoticed.
  const opened = phone.page.context().waitForEvent('page')
  await phone.tap('在浏览器中打开')
  await opened
})

test("an agent's letter on such a host opens outside", async ({ phoneOf }) => {
  const letter = 'http://127.0.0.1:1/letter.pdf'
  const phone = await phoneOf(PEOPLE.trader, `/pages/fileDownload/fileDownload?openUrl=${letter}`)
  // The array is evaluated from left to right, so the listener is in place before the tap.
  await Promise.all([phone.page.context().waitForEvent('page'), phone.tap('点此处下载授权书模板')])
})
