/*
 * The tests take angle steel into a warehouse, draw it out again and check the stock after each
 * change. Stock is the sum of the inbound rows less what outbound orders took from each of them,
 * so every edit or deletion must show up both in the total and in the row it touches. The longer
 * story runs on two phones: the trader makes the changes while the manager reads the stock. The
 * other two tests let two people compete, once for the last tonnes and once for the same order.
 */
import { PARTNERS } from '@server/service/partners/seed'
import { demoInbound, demoWarehouse, inboundRow } from '@server/service/warehouse/demo'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  fillIn,
  isRefused,
  openFromWorkbench,
  pick,
  pickGoods,
  tapAndConfirm,
} from './support/steps'

const WAREHOUSE = '罗泾新库'

/**
 * Besides the message it waits for the route to end in `index`, the list a form returns to, so
 * callers can use the list at once.
 */
async function save(phone: Phone, success: string) {
  await phone.tap('保存提交')
  await phone.isTold(success)
  await expect(phone.screen).toHaveAttribute('data-route', /index$/)
}

/**
 * The lists show the newest order first, so the first card of this warehouse is the one saved
 * last.
 */
const newest = (phone: Phone) => phone.card(WAREHOUSE).first()

/**
 * Starts from the inbound list. The empty form is submitted first to see it refused, then filled
 * in the same place.
 */
async function takeIn(phone: Phone, tonnes: string) {
  await phone.tap('新增入库')
  await isRefused(phone, '请选择仓库名称！')
  await pick(phone, '请选择仓库名称', [WAREHOUSE])
  await pick(phone, '请选择供应商', [PARTNERS.supplier])
  await phone.sees(PARTNERS.supplier)
  await pickGoods(phone, '角钢', 'Q235B', '50×5')
  await fillIn(phone, { 请填写重量: tonnes, 请填写产品单价: '4000' })
  await save(phone, '新增成功')
}

/** Adds a row to the outbound form for each inbound row of angle steel, by its place. */
async function drawOn(phone: Phone, ...places: number[]) {
  await phone.tap('添加产品')
  await phone.isAt('/pages/warehouseed/outindex/addproduct')
  const group = phone.card('角钢')
  await phone.tap('展开', group)
  await expect(group).toContainText(WAREHOUSE)
  // Place 0 is the oldest inbound row, the opposite of the order in `stockIs`. In the first test
  // it is the row of 10.1 tonnes, though the stock page lists 20.003 first.
  for (const place of places) await group.getByRole('checkbox').nth(place).tap()
  await phone.tap('下一步')
  await phone.isAt('/pages/warehouseed/outindex/addOutRecords')
}

async function startOutbound(phone: Phone, ...places: number[]) {
  await openFromWorkbench(phone, '出库')
  await phone.tap('新增出库')
  await pick(phone, '请选择仓库名称', [WAREHOUSE])
  await drawOn(phone, ...places)
}

/**
 * Here `row` counts the lines of the form on screen, not the places of inbound rows.
 */
const typeWeight = (phone: Phone, row: number, tonnes: string) =>
  phone.type('请填写重量', tonnes, phone.screen.locator('.goods-line').nth(row))

/** `detail`: what came in and went out of each inbound row, the newest first. */
async function stockIs(phone: Phone, tonnes: string, ...detail: [string, string][]) {
  await openFromWorkbench(phone, '库存管理')
  await expect(phone.card('角钢')).toContainText(`库存：${tonnes}/吨`)
  await phone.card('角钢').tap()
  // An array makes the check cover the number of cards and their order as well. The `s` flag lets
  // the pattern run across line breaks within a card.
  await expect(phone.card(WAREHOUSE)).toHaveText(
    detail.map(
      ([cameIn, wentOut]) => new RegExp(`入库重量${cameIn}入库.*出库重量${wentOut}出库`, 's'),
    ),
  )
}

test('goods come in twice and go out in parts; orders are changed and deleted', async ({
  phoneOf,
}) => {
  test.slow()
  const [trader, manager] = await Promise.all([phoneOf(PEOPLE.trader), phoneOf(PEOPLE.manager)])
  await openFromWorkbench(trader, '仓库管理')
  await trader.tap('新增仓库')
  await isRefused(trader, '请填写名称')
  await trader.type('请填写仓库名称', WAREHOUSE)
  await save(trader, '新增成功')
  await expect(newest(trader)).toContainText('正常')

  await openFromWorkbench(trader, '入库')
  await takeIn(trader, '10.1')
  await takeIn(trader, '20.003')
  // 20.003 × 4000 = 80012.
  await expect(newest(trader)).toContainText('80012')
  // The manager's phone is used because `stockIs` leaves the current page, and the trader goes on
  // from the list where the last save ended.
  await stockIs(manager, '30.103', ['20.003', '暂无'], ['10.1', '暂无'])

  await startOutbound(trader, 0, 1)
  await pick(trader, '请选择客户', [PARTNERS.customer])
  await trader.sees(PARTNERS.customer)
  await isRefused(trader, '请输入出库重量')
  await typeWeight(trader, 0, '4.2')
  await typeWeight(trader, 1, '7.777')
  await fillIn(trader, { 请填写产品单价: '4100', 请填写仓储费: '15' })
  // The first line alone: 4.2 × 4100 = 17220, plus the storage fee of 15.
  await trader.sees('17235.00')
  await save(trader, '新增成功')
  // 30.103 − 4.2 − 7.777 = 18.126.
  await stockIs(manager, '18.126', ['20.003', '7.777'], ['10.1', '4.2'])

  // A row that is drawn while editing stays, and counts together with the one stored.
  await trader.tap('修改', newest(trader))
  await drawOn(trader, 0)
  // The added line is the third and draws on the same 10.1 tonnes as the stored 4.2. Together they
  // make 10.101, one kilogram too much, while 5.9 below fits exactly.
  await typeWeight(trader, 2, '5.901')
  // Typing a larger stock into the form must not get the weight past the check.
  await trader.type('请填写库存', '99')
  await isRefused(trader, /^出库重量不能大于库存数$/)
  await typeWeight(trader, 2, '5.9')
  await save(trader, '修改成功')
  await stockIs(manager, '12.226', ['20.003', '7.777'], ['10.1', '10.1'])

  await openFromWorkbench(trader, '入库')
  await tapAndConfirm(trader, '删除', newest(trader))
  // An inbound order cannot go while tonnes drawn from it are out. Lowering it is allowed here, as
  // 19.5 still covers the 7.777.
  await trader.isTold('已出库7.777吨，不能删除')
  await trader.tap('修改', newest(trader))
  await trader.isAt('/pages/warehouseed/inindex/addInRecords')
  await typeWeight(trader, 0, '19.5')
  await save(trader, '修改成功')
  // The correction takes 0.503 off the stock: 12.226 − 0.503 = 11.723.
  await stockIs(manager, '11.723', ['19.5', '7.777'], ['10.1', '10.1'])

  await openFromWorkbench(trader, '出库')
  await tapAndConfirm(trader, '删除', newest(trader))
  await expect(newest(trader)).toHaveCount(0)
  // Deleting the outbound order gives back all it drew, 7.777 and 10.1, so the stock is 19.5 +
  // 10.1 = 29.6.
  await stockIs(manager, '29.6', ['19.5', '暂无'], ['10.1', '暂无'])
})

test.describe(() => {
  test.use({ loose: true })

  test('of two people who draw the last tonnes, one keeps the form and is told why', async ({
    phoneOf,
    server,
  }) => {
    await server.arrange(async (demo) => {
      const keeper = demo.as(PEOPLE.trader)
      const row = inboundRow(keeper, '角钢 Q235B 50×5 北辰钢铁', 6.005, 4000)
      await demoInbound(keeper, await demoWarehouse(keeper, WAREHOUSE), [row])
    })
    const phones = await Promise.all([phoneOf(PEOPLE.trader), phoneOf(PEOPLE.manager)])
    // Both forms are complete before either is sent, so each was filled in while all 6.005 tonnes
    // were still there.
    for (const phone of phones) {
      await startOutbound(phone, 0)
      await typeWeight(phone, 0, '6.005')
    }

    const toastOf = ({ page }: Phone) => page.locator('.van-toast:visible').innerText()
    await Promise.all(phones.map((phone) => phone.tap('保存提交')))
    const told = await Promise.all(phones.map(toastOf))
    // Either person may be first, so the messages are sorted before they are compared: exactly one
    // success and one refusal.
    expect([...told].sort()).toEqual([
      '出库重量不能大于库存数：角钢 Q235B 50×5仅剩0.000吨',
      '新增成功',
    ])
    // `Promise.all` keeps the order of `phones`, so the first message belongs to the first phone.
    // The copy is reversed to leave `phones` as it is.
    const [winner, loser] = told[0] === '新增成功' ? phones : [...phones].reverse()
    await expect(loser.screen.getByPlaceholder('请填写重量')).toHaveValue('6.005')
    await expect(winner.card(WAREHOUSE)).toHaveCount(1)

    await winner.tap('上传出库单', newest(winner))
    await winner.attach()
    await save(winner, '上传成功')
    // The sheet is opened a second time to see that the file was stored with the order.
    await winner.tap('上传出库单', newest(winner))
    await expect(winner.screen.locator('.file-tile')).toHaveCount(1)
    await stockIs(loser, '0', ['6.005', '6.005'])
  })
})

test('two people edit one order: the later save is refused, and the form opens anew', async ({
  loose,
  server,
  phoneOf,
}) => {
  test.skip(loose, 'only the embedded service tells who has saved a record')
  const { id } = await server.arrange(async (demo) => {
    const trader = demo.as(PEOPLE.trader)
    const row = inboundRow(trader, '角钢 Q235B 50×5 澜江钢铁', 10, 4000)
    return demoInbound(trader, await demoWarehouse(trader, WAREHOUSE), [row])
  })
  const route = `/pages/warehouseed/inindex/addInRecords?id=${id}`
  const [trader, manager] = await Promise.all([
    phoneOf(PEOPLE.trader, route),
    phoneOf(PEOPLE.manager, route),
  ])
  // Both forms were opened on the same stored state of 10 tonnes, so whichever is saved second is
  // out of date.
  await typeWeight(trader, 0, '25')
  await typeWeight(manager, 0, '30')
  await trader.tap('保存提交')
  await trader.isTold('修改成功')

  await manager.tap('保存提交')
  // Staying keeps the typed 30 but does not make the form current, so the next save raises the
  // same question.
  await manager.tap('留在本页', manager.page.getByRole('dialog'))
  await expect(manager.screen.getByPlaceholder('请填写重量')).toHaveValue('30')
  await manager.tap('保存提交')
  await manager.tap('重新打开', manager.page.getByRole('dialog'))
  // Reopening drops the manager's 30 and loads the trader's 25. The form now starts from the
  // latest state, and the same change is accepted.
  await expect(manager.screen.getByPlaceholder('请填写重量')).toHaveValue('25')
  await typeWeight(manager, 0, '30')
  await manager.tap('保存提交')
  await manager.isTold('修改成功')
})
