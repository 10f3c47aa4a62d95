/*
 * Takes sales contracts through approval on the phones of a trader, a manager and a director. The
 * steps of the long test build on one another, as contracts recorded early are changed, withdrawn
 * or reopened later, so they have to run in this order. Status and latest round are read after a
 * decision, to show what it did to the contract and to each approver's mark. The second test holds
 * back one request to force two decisions into a fixed order.
 */
import type { Route } from '@playwright/test'
import { CONTRACTS, PROJECTS } from '@server/service/contracts/seed'
import {
  addLine,
  DETAIL,
  fillContract,
  isIn,
  openContract,
  SALES_LIST,
  YEAR,
} from './support/deal/contract'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  giveOpinion,
  latestRound,
  openTodo,
  sheetCloses,
  submitForApproval,
  withdrawApproval,
} from './support/steps'

/** Looks into the menu "审批", and closes it again. */
async function isOffered(phone: Phone, ...entries: string[]) {
  await phone.tap('审批')
  // The list must match entry for entry, so an extra action offered to the wrong person fails too.
  await expect(phone.screen.getByRole('menuitem')).toHaveText(entries)
  await phone.tap('审批')
}

async function recordWithPeriods(trader: Phone) {
  await fillContract(trader, '北岸钢材供货合同')
  await addLine(trader, ['角钢', 'Q355B', '63×6'], '10', '4100')
  await trader.sees('产品列表（2）', '12.500吨', '￥41249.98元')
  await trader.tap('是否按账期预收')
  await trader.attach()
  await trader.tap('保存提交')
  await trader.isAt(SALES_LIST)
  await trader.tap(/北岸钢材供货合同/)
  await trader.sees(`${PROJECTS.homes},${PROJECTS.bridge}南京江宁${YEAR}`, '2024-05-20')
  await trader.sees('南京市城东支行', 'HRB500E-澜江钢铁-Φ25', '41249.98元')
  await expect(trader.screen.getByLabel('查看图片')).toBeVisible()

  await chooseAction(trader, '审批', '提交审核')
  // Periods are promised but none is entered, so the contract cannot be submitted yet.
  await trader.isTold('按账期预收但未添加账期')
  await chooseAction(trader, '操作', '添加账期')
  await trader.type('请填写账期天数', '30')
  await trader.type('请填写回款比例', '40')
  await trader.tap('确认')
  // 40 alone is refused; with the 60 of a second period the sum is 100.
  await trader.isTold('回款比例总和必须为100%')
  await trader.screen.getByRole('button', { name: '添加账期' }).tap()
  // Both cards show the same placeholder, so the second is named.
  await trader.type('请填写回款比例', '60', trader.screen.locator('.info-card').nth(1))
  await trader.tap('确认')
  await trader.isAt(DETAIL)
  await chooseAction(trader, '操作', '修改账期')
  // As when the phone has dropped the page while another app was in front.
  await trader.page.reload()
  await expect(trader.screen.getByPlaceholder('请填写回款比例').nth(1)).toHaveValue('60')
  await trader.back()
}

test('contracts are recorded, approved, rejected, withdrawn and reopened', async ({ phoneOf }) => {
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  const manager = await phoneOf(PEOPLE.manager)
  const director = await phoneOf(PEOPLE.director)

  await test.step('the trader records one and submits it', async () => {
    await recordWithPeriods(trader)
    await submitForApproval(trader, '两级审批')
    await isIn(trader, '审批中')
    await latestRound(trader, '第1次申请审批中', '陈立（发起申请', '李敏（等待', '王建国（等待')
    await isOffered(trader, '撤回审批', '提交修改审核')
  })

  await test.step('manager and director approve it', async () => {
    await openTodo(manager, '合同审批')
    await isOffered(manager, '驳回', '审核通过', '提交修改审核')
    await giveOpinion(manager, '审核通过', '价格合理')
    // One of two approvals keeps the contract at 审批中; the director's makes it 审批通过.
    await latestRound(manager, '审批中', '李敏（审核通过', '价格合理', '王建国（等待审批')
    await approveTodo(director, '合同审批', '同意签约')
    await isIn(director, '审批通过')
    await latestRound(director, '第1次申请审批已通过', '李敏（审核通过', '王建国（审核通过')
  })

  await test.step('another is rejected', async () => {
    await fillContract(trader, '南岸钢材供货合同', 'XS-OTHER')
    await addLine(trader, ['角钢', 'Q355B', '63×6'], '10', '4100')
    await trader.tap('保存提交')
    await trader.isAt(SALES_LIST)
    await trader.tap(/南岸钢材供货合同/)
    await submitForApproval(trader, '两级审批')

    await openTodo(manager, '合同审批')
    await giveOpinion(manager, '驳回', '单价偏低')
    await isIn(manager, '已驳回')
    // One rejection closes the round: the director, who has done nothing, is marked 他人驳回.
    await latestRound(manager, '审批已驳回', '李敏（审批驳回', '单价偏低', '王建国（他人驳回')
    await isOffered(manager, '提交修改审核')
  })

  await test.step('it is changed, submitted again and withdrawn', async () => {
    await openContract(trader, 'XS-OTHER')
    await chooseAction(trader, '操作', '修改')
    await trader.type('请填写产品单价', '4200')
    await trader.tap('删除', trader.screen.locator('.goods-line').last())
    await trader.tap('确定')
    // With the last line gone, 2.5 tonnes at 4200 make 10500.
    await trader.sees('￥10500.00元')
    await sheetCloses(trader)
    await trader.tap('保存提交')
    await trader.isAt(DETAIL)
    await trader.sees('2.500吨', '10500.00元')

    await submitForApproval(trader, '经理审批')
    // The count goes on to 2 after the rejected round. On this route the manager decides alone and
    // the director gets a copy.
    await latestRound(trader, '第2次申请审批中', '李敏（等待审批', '抄送人', '王建国')
    await withdrawApproval(trader)
    await isIn(trader, '待提交')
    await latestRound(trader, '李敏（审批被撤回', '陈立（审批撤回')
  })

  await test.step('the approved one is reopened', async () => {
    await openContract(trader, 'XS-ROAD')
    await chooseAction(trader, '操作', '修改')
    // An approved contract is not changed directly: a request with a reason passes the same two
    // approvers first, and leaves it at 待修改.
    await trader.isTold('此订单当前状态不可修改')
    await giveOpinion(trader, '提交修改审核', '客户追加用量')
    await latestRound(trader, '第2次申请审批中', '审批修改原因：客户追加用量', '李敏（等待审批')
    // In this order, as the director's turn comes after the manager's; the index gives each a
    // different opinion.
    for (const [at, approver] of [manager, director].entries()) {
      await openTodo(approver, '合同修改审批')
      await giveOpinion(approver, '修改审批通过', `可以修改${at}`)
    }
    await isIn(director, '待修改')
    await latestRound(director, '第2次申请审批已通过', '李敏（审核通过', '王建国（审核通过')
  })

  await test.step('another firm does not see it', async () => {
    const { pathname, search } = new URL(trader.page.url())
    const stranger = await phoneOf(PEOPLE.supplierTrader, pathname + search)
    await stranger.sees('合同不存在或无权查看')
  })
})

test('an adoption that a rejection overtakes leaves one outcome, and says so', async ({
  phoneOf,
}) => {
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  await openContract(trader, CONTRACTS.draft)
  await submitForApproval(trader, '会签审批')
  const [manager, director] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  // Both open the task while it is undecided, so the director still has it open when the manager
  // rejects it.
  for (const approver of [manager, director]) await openTodo(approver, '合同审批')

  // Resolves with the director's adoption call and lets it wait; other requests pass on through
  // `fallback`.
  const adoption = new Promise<Route>((hold) =>
    director.page.route('**/cloud/ksn-request', (call) =>
      call.request().postDataJSON().url.endsWith('adoptTask') ? hold(call) : call.fallback(),
    ),
  )
  await chooseAction(manager, '审批', '驳回')
  await chooseAction(director, '审批', '审核通过')
  await Promise.all([manager.tap('确定'), director.tap('确定')])
  await isIn(manager, '已驳回')
  // Released once the rejection stands, so the adoption is sure to arrive second.
  await (await adoption).continue()

  await director.isTold('该审批已被他人驳回')
  await isIn(director, '已驳回')
  await latestRound(director, '第1次申请审批已驳回', '李敏（审批驳回', '王建国（他人驳回')
})
