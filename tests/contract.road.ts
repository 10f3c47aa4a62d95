import type { Route } from '@playwright/test'
import { CONTRACTS, PROJECTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  giveOpinion,
  latestRound,
  openFromWorkbench,
  openTodo,
  pick,
  pickGoods,
  pickPartner,
  sheetCloses,
  submitForApproval,
  withdrawApproval,
} from './support/steps'

const SALES_LIST = '/pages/contract/contract-list/contract-sales-list'
const DETAIL = '/pages/contract/contract-detail/sales-detail'
const YEAR = String(new Date().getFullYear())

async function addLine(
  phone: Phone,
  goods: [string, string, string],
  weight: string,
  price: string,
) {
  const line = await pickGoods(phone, ...goods)
  await pick(phone, '请选择产地', ['澜江钢铁'], line)
  await phone.type('请填写重量', weight, line)
  await phone.type('请填写产品单价', price, line)
}

async function fillContract(phone: Phone, name: string, code = 'XS-ROAD') {
  await openFromWorkbench(phone, '创建合同')
  await phone.type('请输入合同名称', name)
  await phone.type('请输入合同编号', code)
  await phone.type('请输入签订地点', '南京')
  await phone.type('签订时间：', '2024-05-20')
  await pick(phone, '请配置项目名称', [PROJECTS.homes, PROJECTS.bridge, '下一步', '南京江宁', YEAR])
  await pickPartner(phone, '请选择客户名称', PARTNERS.customerWithChoices, /城东支行/, /手机号.*1$/)
  await addLine(phone, ['螺纹钢', 'HRB500E', 'Φ25'], '2.5', '99.99')
}

async function search(phone: Phone, text: string) {
  await openFromWorkbench(phone, '销售合同')
  await phone.screen.getByRole('searchbox').fill(text)
  await phone.tap('搜索')
  const card = phone.screen.locator('.list-card')
  await expect(card).toHaveCount(1)
  return card
}

async function openContract(phone: Phone, text: string) {
  await (await search(phone, text)).tap()
  await phone.isAt(DETAIL)
}

const isIn = (phone: Phone, state: string) =>
  expect(phone.screen.locator('.dict-tag').first()).toHaveText(state)

/** Looks into the menu "审批", and closes it again. */
async function isOffered(phone: Phone, ...entries: string[]) {
  await phone.tap('审批')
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
  await trader.isTold('按账期预收但未添加账期')
  await chooseAction(trader, '操作', '添加账期')
  await trader.type('请填写账期天数', '30')
  await trader.type('请填写回款比例', '40')
  await trader.tap('确认')
  await trader.isTold('回款比例总和必须为100%')
  await trader.screen.getByRole('button', { name: '添加账期' }).tap()
  await trader.type('请填写回款比例', '60', trader.screen.locator('.info-card').nth(1))
  await trader.tap('确认')
  await trader.isAt(DETAIL)
  await chooseAction(trader, '操作', '修改账期')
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
    await latestRound(manager, '审批已驳回', '李敏（审批驳回', '单价偏低', '王建国（他人驳回')
    await isOffered(manager, '提交修改审核')
  })

  await test.step('it is changed, submitted again and withdrawn', async () => {
    await openContract(trader, 'XS-OTHER')
    await chooseAction(trader, '操作', '修改')
    await trader.type('请填写产品单价', '4200')
    await trader.tap('删除', trader.screen.locator('.goods-line').last())
    await trader.tap('确定')
    await trader.sees('￥10500.00元')
    await sheetCloses(trader)
    await trader.tap('保存提交')
    await trader.isAt(DETAIL)
    await trader.sees('2.500吨', '10500.00元')

    await submitForApproval(trader, '经理审批')
    await latestRound(trader, '第2次申请审批中', '李敏（等待审批', '抄送人', '王建国')
    await withdrawApproval(trader)
    await isIn(trader, '待提交')
    await latestRound(trader, '李敏（审批被撤回', '陈立（审批撤回')
  })

  await test.step('the approved one is reopened', async () => {
    await openContract(trader, 'XS-ROAD')
    await chooseAction(trader, '操作', '修改')
    await trader.isTold('此订单当前状态不可修改')
    await giveOpinion(trader, '提交修改审核', '客户追加用量')
    await latestRound(trader, '第2次申请审批中', '审批修改原因：客户追加用量', '李敏（等待审批')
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
  for (const approver of [manager, director]) await openTodo(approver, '合同审批')

  const adoption = new Promise<Route>((hold) =>
    director.page.route('**/cloud/ksn-request', (call) =>
      call.request().postDataJSON().url.endsWith('adoptTask') ? hold(call) : call.fallback(),
    ),
  )
  await chooseAction(manager, '审批', '驳回')
  await chooseAction(director, '审批', '审核通过')
  await Promise.all([manager.tap('确定'), director.tap('确定')])
  await isIn(manager, '已驳回')
  await (await adoption).continue()

  await director.isTold('该审批已被他人驳回')
  await isIn(director, '已驳回')
  await latestRound(director, '第1次申请审批已驳回', '李敏（审批驳回', '王建国（他人驳回')
})

test('a save that a crash cuts off can be sent again, and is stored once', async ({
  phoneOf,
  server,
}) => {
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  await fillContract(trader, '断电时的合同')

  /** The server dies before it has heard of the save, or before its answer has arrived. */
  async function saveAndCrash(before: (call: Route) => unknown) {
    async function crash(call: Route) {
      if (call.request().postDataJSON().url !== '/steel/steel/contract') return call.fallback()
      await before(call)
      await server.kill()
      await call.abort()
    }
    await trader.page.route('**/cloud/ksn-request', crash)
    const cutOff = trader.page.waitForEvent(
      'requestfailed',
      (call) => !!call.postData()?.includes('XS-ROAD'),
    )
    await trader.tap('保存提交')
    await cutOff
    await trader.isTold('网络连接失败')
    await trader.page.unroute('**/cloud/ksn-request', crash)
    await server.start()
  }
  await saveAndCrash(() => {})
  await saveAndCrash(async (call) => expect((await (await call.fetch()).json()).code).toBe(200))

  await trader.tap('保存提交')
  await trader.isTold(/^该合同号已存在$/)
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
  await chooseAction(supplier, '待确认合同', '确认')
  await supplier.tap('确定')
  await isIn(supplier, '已确认')
})

test('a long press renames the project of a contract, or deletes it', async ({ phoneOf }) => {
  const trader = await phoneOf(PEOPLE.trader)
  const card = await search(trader, CONTRACTS.draft)
  const finger = await trader.page.context().newCDPSession(trader.page)

  async function pressAndChoose(entry: string) {
    const { x, y } = (await card.boundingBox())!
    const touchPoints = [{ x: x + 50, y: y + 50 }]
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
    await expect(trader.screen.getByRole('button', { name: entry })).toBeVisible()
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await trader.tap(entry)
  }

  await pressAndChoose('修改项目名称')
  await trader.type('请输入项目名称', '公寓三期')
  await trader.tap('确定')
  await expect(card).toContainText('项目名称：公寓三期')

  await sheetCloses(trader)
  await pressAndChoose('删除')
  await trader.tap('确定')
  await trader.sees('搜索无结果')
})
