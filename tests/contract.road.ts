/*
 * Drives a phone through the life of a sales contract: a save across two server crashes, signing
 * and confirming by the supplier, renaming and deletion from the list, and the refusal of a taken
 * number. Each test gets its phones from `phoneOf` and reaches its contract through shared
 * helpers. The crash test also stops and restarts the server itself, while one filled form stays
 * open for three saves.
 */
import type { Route } from '@playwright/test'
import { CONTRACTS } from '@server/service/contracts/seed'
import { fillContract, isIn, openContract, searchContract } from './support/deal/contract'
import { expect, PEOPLE, test } from './support/road'
import { chooseAction, sheetCloses } from './support/steps'

/** The app's colour for what is lost for good. */
const RED = 'rgb(204, 42, 37)'

test('a save that a crash cuts off can be sent again, and is stored once', async ({
  phoneOf,
  server,
  loose,
}) => {
  test.skip(loose, 'only the embedded service knows a repeat after a crash')
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  await fillContract(trader, '断电时的合同')

  /** The server dies before it has heard of the save, or before its answer has arrived. */
  async function saveAndCrash(before: (call: Route) => unknown) {
    async function crash(call: Route) {
      // Other calls go to the same address, so the `url` in the body decides which one is cut off.
      if (call.request().postDataJSON().url !== '/steel/steel/contract') return call.fallback()
      await before(call)
      await server.kill()
      await call.abort()
    }
    await trader.page.route('**/cloud/ksn-request', crash)
    // The wait starts before the tap, or a failure that came quickly would be missed.
    const cutOff = trader.page.waitForEvent(
      'requestfailed',
      (call) => !!call.postData()?.includes('XS-ROAD'),
    )
    await trader.tap('保存提交')
    await cutOff
    await trader.isTold('网络连接失败')
    // Left in place, this handler would kill the server again at the next save.
    await trader.page.unroute('**/cloud/ksn-request', crash)
    await server.start()
  }
  await saveAndCrash(() => {})
  // This time the save goes through with code 200 and its answer is lost, so the last save below
  // is a true repeat.
  await saveAndCrash(async (call) => expect((await (await call.fetch()).json()).code).toBe(200))

  await trader.tap('保存提交')
  // The repeat gets the first reply, where a second save would be refused for its number.
  await trader.isTold('提交成功')
  await openContract(trader, 'XS-ROAD')
  await trader.sees('断电时的合同', 'HRB500E-澜江钢铁-Φ25', '249.98元')
})

test('the supplier signs and confirms a contract that was pushed to it', async ({ phoneOf }) => {
  const supplier = await phoneOf(PEOPLE.supplierTrader)
  await openContract(supplier, CONTRACTS.pushedToSign)
  await chooseAction(supplier, '待确认合同', '确认')
  await supplier.tap('去签署')
  const signingPage = supplier.screen.frameLocator('iframe')
  await signingPage.getByText('确认签署').tap()
  await expect(signingPage.getByText('签署已完成')).toBeVisible()

  await supplier.back()
  await expect(supplier.screen.getByLabel('查看PDF')).toBeVisible()
  // The same entry led to the signature before; with that done, it asks for the confirmation.
  await chooseAction(supplier, '待确认合同', '确认')
  await supplier.tap('确定')
  await isIn(supplier, '已确认')
})

test('a long press renames the project of a contract, or deletes it', async ({ phoneOf }) => {
  const trader = await phoneOf(PEOPLE.trader)
  const card = await searchContract(trader, CONTRACTS.draft)
  const finger = await trader.page.context().newCDPSession(trader.page)

  async function pressAndChoose(entry: string) {
    // Measured at each press, since the card may have moved in between.
    const { x, y } = (await card.boundingBox())!
    const touchPoints = [{ x: x + 50, y: y + 50 }]
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    // The finger stays down until the menu shows, so no length of press has to be guessed.
    await expect(trader.screen.getByRole('button', { name: entry })).toBeVisible()
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await trader.tap(entry)
  }

  await pressAndChoose('修改项目名称')
  await trader.type('请输入项目名称', '公寓三期')
  await trader.tap('确定')
  await expect(card).toContainText('项目名称：公寓三期')

  await sheetCloses(trader)
  await card.tap()
  await chooseAction(trader, '操作', '修改')
  await trader.isAt('/pages/contract/contract-add/contract-edit')
  await trader.sees('公寓三期')
  // Once from the form to the contract, and once more to the list with the card.
  await trader.back()
  await trader.back()
  await pressAndChoose('删除')
  const agree = trader.page.getByRole('dialog').getByRole('button', { name: '确定' })
  await expect(agree).toHaveCSS('background-color', RED)
  await agree.tap()
  await trader.sees('搜索无结果')
})

test('a contract number that is taken is named as the fault', async ({ phoneOf }) => {
  const trader = await phoneOf(PEOPLE.trader)
  await fillContract(trader, '重号的合同', CONTRACTS.draft)
  await trader.tap('保存提交')
  // Anchored at both ends, so the message may hold nothing else.
  await trader.isTold(/^该合同号已存在$/)
})
