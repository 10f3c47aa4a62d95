/*
 * Exercises purchase plans and the delivery projects they refer to, starting from the plan list or
 * the project page. Plans are built on a sales contract, whose goods fill the form, and each line
 * needs a project as its destination. The tests check the order in which missing entries are
 * reported, that typed values survive refusals and lost connections, and that a project in use
 * cannot be deleted.
 */
import { CONTRACTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { SITES } from '@server/service/plans/seed'
import {
  assignSites,
  chooseSite,
  linkSalesContract,
  makePlan,
  PLAN_LIST,
} from './support/deal/plan'
import { expect, PEOPLE, test } from './support/road'
import { isRefused } from './support/steps'

const NEW_PLAN = {
  name: '冬季备货计划',
  contractCode: CONTRACTS.rebar,
  sites: [SITES.homes, SITES.school],
}

test('a plan is made from a contract, changed, sent to a supplier and deleted', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  await makePlan(phone, NEW_PLAN)
  await phone.tap(/冬季备货计划/)
  await phone.sees('总重量：165.500吨', CONTRACTS.rebar, SITES.school, '许婷')

  // Neither deleting a line nor linking another contract loses what else was entered.
  await phone.tap('修改')
  await phone.type('请输入采购计划名称', '春季备货计划')
  await phone.tap('编辑')
  await phone.type('请输入重量', '7')
  // Lets the typed weight take effect before going back. The line is left without a save, and the
  // plan form must still show 7.000吨.
  await phone.settle()
  await phone.page.goBack()
  await phone.sees('7.000吨')
  await phone.tap('新增产品')
  await phone.tap(/螺纹钢-HRB400E-Φ12/)
  // The project is asked for before the weight, so each refusal shows up once the entry before it
  // has been made.
  await isRefused(phone, '请选择项目', '确认新增')
  await chooseSite(phone, SITES.depot)
  await isRefused(phone, '请输入重量', '确认新增')
  await phone.type('请输入重量', '0.125')
  await phone.tap('确认新增')
  await phone.tap('删除')
  await phone.tap('确定')
  await phone.isTold('删除成功')
  await linkSalesContract(phone, CONTRACTS.plate)
  await phone.isAt('/pages/purchaseplan/purchaseplan-edit')
  await phone.tap('保存提交')
  await phone.isAt('/pages/purchaseplan/purchaseplan-detail')
  await phone.sees('春季备货计划', CONTRACTS.plate, '总重量：45.625吨', SITES.depot)
  await phone.back()

  // A locator is resolved again at each use, so it serves for sending and deleting, and finally
  // for showing that the card is gone.
  const card = phone.card('春季备货计划')
  await phone.tap('发送', card)
  await isRefused(phone, '请选择供应商', '发送')
  await phone.tap('请选择供应商')
  // The whole list is compared, so a further supplier on offer would fail the test as well.
  await expect(phone.front.locator('.sheet-row')).toHaveText([PARTNERS.settledSupplier])
  await phone.tap(PARTNERS.settledSupplier)
  await phone.tap('赵强')
  await phone.tap('发送')
  await phone.isTold('推送成功')

  await phone.tap('删除', card)
  await phone.tap('确定')
  await expect(card).toHaveCount(0)
})

test('the plan form says what is missing, and outlives a lost network', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  await phone.tap('新增')
  await isRefused(phone, '请输入采购计划名称')
  await phone.type('请输入采购计划名称', NEW_PLAN.name)
  await isRefused(phone, '请选择关联合同')

  await linkSalesContract(phone, CONTRACTS.plate)
  await phone.sees('中厚板')
  await phone.tap('关联销售合同')
  await phone.sees(CONTRACTS.sections)
  // The contract list is already on the screen when the connection goes, so what fails is the
  // loading of the chosen contract.
  await phone.whileOffline(async () => {
    await phone.tap(`合同编号：${CONTRACTS.sections}`)
    await phone.isTold(/网络|连接/)
  })
  // The failed choice must leave the form as it was, with the customer and goods of the first
  // contract and no mixture of the two.
  await phone.sees(PARTNERS.customerWithChoices, '中厚板')
  await linkSalesContract(phone, CONTRACTS.sections)
  // An array demands exactly one line: the goods of the new contract replace the 中厚板 line and are
  // not added to it.
  await expect(phone.screen.locator('.goods-line')).toHaveText([/H型钢/])
  await isRefused(phone, '请选择项目')
  await assignSites(phone, [SITES.depot])
  await isRefused(phone, '请上传附件')
  await phone.attach()

  // A save that fails offline must keep the form, because the next tap submits it with nothing
  // entered again.
  await phone.whileOffline(async () => {
    await phone.tap('保存提交')
    await phone.isTold(/网络|连接/)
  })
  await phone.tap('保存提交')
  await phone.isAt(PLAN_LIST)
  await expect(phone.card(NEW_PLAN.name)).toContainText('210.000吨')
})

test('the tabs and the filter sheet of the plan list narrow the same list', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  await makePlan(phone, NEW_PLAN)
  const cards = phone.screen.locator('.list-card')

  await phone.tap('筛选')
  await phone.type('请输入采购单号、计划名称、经办人…', '冬季')
  await phone.tap('审批驳回')
  await phone.tap('搜索')
  // The status chosen in the sheet also moves the tabs, although the sheet calls it 审批驳回 and the
  // tab 审核驳回.
  await expect(phone.screen.getByRole('tab', { selected: true })).toHaveText('审核驳回')
  await phone.sees('~ 暂无数据 ~')

  // Going the other way, a tap on a tab must replace the status set in the sheet, or the list
  // would stay empty.
  await phone.screen.getByRole('tab', { name: '待提交' }).tap()
  await expect(cards).toHaveText([/冬季备货计划/])
})

test('a delivery project is added, changed and deleted, unless a plan uses it', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/purchaseplan/project')

  await phone.tap('+新增')
  await phone.type('请输入项目名称', '云湖隧道')
  await phone.type('请输入项目单位', '云湖市政工程公司')
  await phone.type('请输入项目地点', '云湖东岸')
  await phone.type('请输入收货人', '白杨')
  await phone.type('请输入收货人手机号', '12800001111')
  await phone.type('请输入收货详细地址', '湖滨路9号')
  // 12800001111 is refused although it has eleven digits, while 13800001111 passes, so the check
  // covers more than the length.
  await isRefused(phone, '手机号格式不正确')
  await phone.type('请输入收货人手机号', '13800001111')
  await isRefused(phone, '请选择收货地址省级')
  await phone.chooseRegion('请选择省市区', '江苏省', '南京市', '玄武区')
  await phone.tap('保存提交')

  await phone.tap('修改', phone.card('云湖隧道'))
  await phone.type('请输入备注', '夜间不收货')
  await phone.tap('保存提交')
  await phone.card('云湖隧道').getByRole('heading').tap()
  await phone.sees('江苏省-南京市-玄武区-湖滨路9号', '夜间不收货')
  await phone.back()

  // This seeded project belongs to a plan and must stay. The new one is used by none, so the same
  // steps remove it.
  await phone.tap('删除', phone.card(SITES.homes))
  await phone.tap('确定')
  await phone.isTold('不能删除')
  await phone.tap('删除', phone.card('云湖隧道'))
  await phone.tap('确定')
  await expect(phone.card('云湖隧道')).toHaveCount(0)
})
