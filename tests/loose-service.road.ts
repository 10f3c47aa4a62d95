import { PARTNERS } from '@server/service/partners/seed'
import { expect, PEOPLE, test } from './support/road'
import type { TestServer } from './support/server'
import { fillIn, pickPartner } from './support/steps'

// The whole deal of deal.road.ts goes through the loose service too.
test.use({ loose: true })

const ORDERS = '/steel/purchase/purchaseorder'
const RETRY = 3_000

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
  expect(body).toMatchObject({
    totalWeight: expect.stringMatching(/\.\d{3}$/),
    totalMoney: expect.stringMatching(/\.\d{2}$/),
    carrierPrice: '0.00',
    carrierId: null,
    receiveAddressList: [
      { receiveTel: '13500000009', receiveAreaInfo: ['河北省', '唐山市', '丰南区'] },
    ],
  })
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
  await phone.sees(/银行账号：\d+/, /收货企业：.+公司企业联系人/)
  await expect(phone.screen).not.toContainText('null')
})

test('a service that refuses the message link is dialled five times', async ({
  service,
  phoneOf,
}) => {
  service!.refusesLinks = true
  const { page } = await phoneOf(PEOPLE.trader)
  await page.goto('about:blank')
  let ended = 0
  page.on('websocket', (link) => link.on('close', () => ended++))
  await page.clock.install({ time: 0 })
  await page.clock.pauseAt(60_000)
  await page.goto('/pages/my/my')
  const afterOneMoreWait = () => page.clock.runFor(RETRY).then(() => ended)
  await expect.poll(afterOneMoreWait, { intervals: [500], timeout: 30_000 }).toBe(5)
  const sixth = page.waitForEvent('websocket', { timeout: 1_000 })
  await Promise.all([page.clock.runFor(10 * RETRY), expect(sixth).rejects.toThrow('Timeout')])
})

test('a document on a host that keeps it from the app opens outside', async ({ phoneOf }) => {
  const pdf = 'http://127.0.0.1:1/contract.pdf'
  const phone = await phoneOf(PEOPLE.trader, `/pages/pdfshow/pdfshow?pdf=${pdf}`)
  const opened = phone.page.context().waitForEvent('page')
  await phone.tap('在浏览器中打开')
  await opened
})
