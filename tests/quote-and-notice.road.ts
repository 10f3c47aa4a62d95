/*
 * Takes a purchase plan in two directions: to a supplier who quotes a price for it, and into a
 * shipping notice that is approved and opened as a document. Both tests start from the same plan,
 * put on the server by newPlan, and find it by its name or id. Several phones are signed in as
 * different people, and what one of them does must show up on another's screen.
 */
import { CONTRACTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { makePlan } from '@server/service/plans/demo'
import { SITES } from '@server/service/plans/seed'
import type { Demo } from '@server/service/core/demo'
import { PLAN_LIST } from './support/deal/plan'
import { expect, PEOPLE, test } from './support/road'
import {
  fillIn,
  isRefused,
  openFromWorkbench,
  openTodo,
  pick,
  sheetCloses,
  tapAndConfirm,
  writeOpinion,
} from './support/steps'

const PLAN = '北岸H型钢采购计划'
const NOTICES = '/pages/purchase/shippingnotice/index'

/** 210 t, sold at 4050. */
const newPlan = (demo: Demo) =>
  makePlan(demo.as(PEOPLE.trader), {
    name: PLAN,
    contractCode: CONTRACTS.sections,
    sites: [SITES.longNamed],
  })

test("a supplier quotes a plan, and the quote is the plan's price check", async ({
  phoneOf,
  server,
}) => {
  const { id } = await server.arrange(newPlan)
  const trader = await phoneOf(PEOPLE.trader, PLAN_LIST)
  await trader.tap('发送', trader.card(PLAN))
  await trader.tap('请选择供应商')
  await trader.tap(PARTNERS.settledSupplier)
  await trader.tap('赵强')
  await trader.tap('发送')
  await trader.isTold('推送成功')

  const supplier = await phoneOf(PEOPLE.supplierTrader)
  await openFromWorkbench(supplier, '关联计划')
  await supplier.card('待报价').first().tap()
  await supplier.tap('立即报价')
  await supplier.sees('210.000吨', '汾湖大道558号')
  // 4050 is the price at which the plan's goods are sold, which the supplier must not learn.
  await expect(supplier.screen).not.toContainText('4050')
  await isRefused(supplier, '自提价格不能为空或者为0', '保存报价')
  await pick(supplier, '产地', ['澜江钢铁'])
  await fillIn(supplier, { 请输入自提价格: '3800', 请输入运费: '55.5' })
  // Pickup price and freight are both per tonne: 210 × (3800 + 55.5) = 809655.00.
  await supplier.sees('809655.00元')
  await supplier.tap('保存报价')
  await supplier.card('报价待发送').first().tap()
  await tapAndConfirm(supplier, '发送报价')
  await expect(supplier.card('210.000').first()).toContainText('报价已发送')

  await trader.tap('关联')
  // A swipe to the left turns to the relays that were sent.
  for (const [type, clientX] of Object.entries({ touchstart: 300, touchend: 100 })) {
    const changedTouches = [{ identifier: 0, clientX, clientY: 400 }]
    await trader.screen.locator('.pane').dispatchEvent(type, { changedTouches })
  }
  await expect(trader.card(PARTNERS.settledSupplier).first()).toContainText('报价已发送')
  await trader.page.goto(`/pages/purchaseplan/checkList/checkList?id=${id}`)
  await trader.sees('已报价')
  // The quote counts as the price check, yet it cannot be submitted until its details are
  // completed. The form that opens for this already holds the supplier and the weight.
  await isRefused(trader, '请完善核价单信息', '提交审核')
  await trader.tap('修改')
  await trader.sees(PARTNERS.settledSupplier, '210.000')
  await trader.tap('立即修改')
  await trader.isAt('/pages/purchaseplan/checkList/checkList-detail')
})

test('a shipping notice is written and approved, and opens as a document', async ({
  phoneOf,
  server,
}) => {
  const { id } = await server.arrange(newPlan)
  const trader = await phoneOf(PEOPLE.trader, `/pages/purchaseplan/purchaseplan-detail?id=${id}`)
  await trader.tap('送货通知单')
  // The contract picker refuses to open before a supplier is chosen, so the supplier has to come
  // first.
  await isRefused(trader, '请选择供货单位', '请选择合同编号')
  await pick(trader, '请选择供货单位', [new RegExp(PARTNERS.settledSupplier)])
  await pick(trader, '请选择合同编号', [`合同号：${CONTRACTS.confirmed}`])
  await isRefused(trader, '请选择品牌/产地', '确认提交')

  // What was ticked before a search stays ticked.
  await trader.tap('请选择产地/品牌')
  await trader.tap('北辰钢铁')
  await trader.front.getByRole('searchbox').fill('澜江')
  await trader.tap('搜索')
  // The search must have narrowed the list to one box before the next tap. 北辰钢铁 is out of sight by
  // then, but both mills have to appear on the finished notice.
  await expect(trader.front.getByRole('checkbox')).toHaveCount(1)
  await trader.tap('澜江钢铁')
  await trader.tap('确认选择')
  await sheetCloses(trader)
  await fillIn(trader, {
    请输入计划重量: '120.5',
    请输入经办人: '赵强',
    请输入负责人: '孙丽',
    '日期：': '2025-03-08',
    说明描述: '请随车附质保书',
  })
  await pick(trader, '请选择经办人', ['陈立'])
  await pick(trader, '请选择负责人', ['李敏'])
  await trader.tap('确认提交')
  await trader.isAt(NOTICES)
  // Weights are shown with three decimals, so the 120.5 typed above is found as 120.500.
  await trader.card('120.500吨').tap()
  await trader.sees('北辰钢铁', '澜江钢铁', '2025-03-08')
  await trader.tap('提交审核')
  await trader.tap('提交')
  await trader.sees('等待审批')

  // The director's turn comes after the manager's, and each opinion carries its writer's own
  // sign-in so that the two differ.
  for (const person of [PEOPLE.manager, PEOPLE.director]) {
    const approver = await phoneOf(person)
    await openTodo(approver, '发货通知审批')
    await approver.tap('审核通过')
    await writeOpinion(approver, `同意发货${person}`)
  }

  await trader.back()
  // Holding the card for 1.2 seconds brings up the delete action. An approved notice refuses it,
  // and the card must still be there to open afterwards.
  await trader.card('120.500吨').click({ delay: 1200 })
  await tapAndConfirm(trader, '删除')
  await trader.isTold('删除失败')
  await trader.card('120.500吨').tap()
  await trader.screen.getByLabel('查看PDF').tap()
  await expect(trader.screen.getByAltText('1 / 1')).toBeVisible()
})
