/*
 * Takes purchase contracts through their approvals with a trader, a manager and a supplier, each
 * on a phone of their own. A contract moves from approval to the push and on to the supplier's
 * answer, and a change of its content calls for a new approval before the next push. The tests
 * also cover the lists of project names, years and addresses that contracts draw on, and a
 * supplementary agreement that is rejected and corrected.
 */
import { APPROVAL } from '@common/approval'
import { approvalOf } from '@server/service/approvals/demo'
import { demoContract } from '@server/service/contracts/demo'
import { CONTRACTS, PROJECTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { addLine, isIn, openContract, YEAR } from './support/deal/contract'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import {
  approveTodo,
  chooseAction,
  confirmAction,
  fillIn,
  giveOpinion,
  isRefused,
  openFromWorkbench,
  openTodo,
  pick,
  pickPartner,
  sheetCloses,
  submitForApproval,
  tapAndConfirm,
} from './support/steps'

const DETAIL = '/pages/contract/contract-detail/purchase-detail'
const AGREEMENT = '/pages/contract/contract-detail/agreement'
const NAME = '北岸螺纹钢采购合同'

/**
 * Starts from the workbench each time, so the contract is read afresh after another user has acted
 * on it.
 */
async function openPurchaseContract(phone: Phone, name: string) {
  await openFromWorkbench(phone, '采购合同')
  await phone.card(name).tap()
  await phone.isAt(DETAIL)
}

/** The supplier's answer to the pushed contract. */
async function answer(supplier: Phone, entry: string, state: string) {
  // The contract is found by its number, so the trader must have saved it as CG-ROAD first.
  await openContract(supplier, 'CG-ROAD')
  await chooseAction(supplier, '待确认合同', entry)
  await supplier.tap('确定')
  await isIn(supplier, state)
}

test('project names, years and addresses are added, changed and deleted', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader)
  const first = phone.screen.locator('.entry').first()
  await openFromWorkbench(phone, '项目名称')
  await phone.tap('新增')
  await isRefused(phone, '请输入项目名称', '确认')
  await phone.type('请输入项目名称', '北岸新城')
  await phone.tap('确认')
  await expect(first).toContainText('北岸新城')

  await phone.tap('时间')
  await phone.tap('新增')
  await isRefused(phone, '请选择时间', '确认')
  // One that the demo lacks.
  const inTwoYears = String(Number(YEAR) + 2)
  await phone.tap('年份')
  await phone.tap(inTwoYears, phone.screen.locator('.bottom-sheet'))
  await phone.tap('确认', phone.screen.locator('.van-dialog'))
  await expect(first).toContainText(inTwoYears)

  await phone.tap('地址')
  await expect(first).toContainText('上海浦东')
  await phone.tap('修改', first)
  await phone.type('请输入地址', '上海临港')
  await phone.tap('确认')
  await expect(first).toContainText('上海临港')
  await tapAndConfirm(phone, '删除', first)
  // The changed address was the first entry, so once it is deleted the next one takes its place.
  await expect(first).toContainText('南京江宁')
})

test('a purchase contract is approved, modified, pushed, sent back and confirmed', async ({
  phoneOf,
}) => {
  // The chain of approvals across three phones is long, so the time limit is tripled.
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  const manager = await phoneOf(PEOPLE.manager)
  const supplier = await phoneOf(PEOPLE.supplierTrader)

  await openFromWorkbench(trader, '采购合同')
  await trader.tap(/新增/)
  await isRefused(trader, '请输入合同名称')
  // The number is deliberately that of an existing contract. The duplicate is not reported until
  // the attachment, the last missing entry, has been added.
  await fillIn(trader, {
    请输入合同名称: NAME,
    请输入合同编号: CONTRACTS.pushed,
    请输入签订地点: '南京',
  })
  await pick(trader, '请配置项目名称', [PROJECTS.bridge, '下一步', '南京江宁', YEAR])
  await pickPartner(trader, '请选择供应商', PARTNERS.settledSupplier)
  await isRefused(trader, '请上传合同附件')
  await trader.attach()
  await isRefused(trader, '该合同号已存在！')
  await trader.type('请输入合同编号', 'CG-ROAD')
  await trader.tap('保存提交')
  await trader.card(NAME).tap()
  await trader.sees(PARTNERS.settledSupplier, '银行账号', `${PROJECTS.bridge}南京江宁${YEAR}`)
  await submitForApproval(trader, '经理审批')
  await approveTodo(manager, '合同审批', '同意签约')

  await openPurchaseContract(trader, NAME)
  // An approved contract is not edited directly: the trader asks for permission, the manager
  // grants it, and the changed contract then goes through approval once more.
  await giveOpinion(trader, '提交修改审核', '改签订地点')
  await openTodo(manager, '合同修改审批')
  await giveOpinion(manager, '修改审批通过', '可以修改')
  await openPurchaseContract(trader, NAME)
  await chooseAction(trader, '操作', '修改')
  await trader.type('请输入签订地点', '无锡')
  await trader.tap('保存提交')
  await trader.isAt(DETAIL)
  await submitForApproval(trader, '经理审批')
  await approveTodo(manager, '合同审批', '再次同意')

  // Used after each approval and also after the trader's own recall. It ends when the contract is
  // waiting for the supplier.
  const push = async () => {
    await openPurchaseContract(trader, NAME)
    await chooseAction(trader, '操作', '推送')
    await isIn(trader, '待确认')
  }
  await push()
  await trader.tap('待确认合同')
  // While the supplier's answer is pending, the trader can do no more here than take the contract
  // back.
  await expect(trader.screen.getByRole('menuitem')).toHaveText(['退回'])
  await trader.tap('待确认合同')
  await chooseAction(trader, '操作', '修改')
  // Editing is refused during that time, so the supplier cannot be confirming a text that has just
  // changed.
  await trader.isTold('请先“退回”')
  await confirmAction(trader, '待确认合同', '退回')
  await isIn(trader, '已退回')
  // The trader's recall changed nothing in the contract, so it can be pushed again without a new
  // approval.
  await push()
  await answer(supplier, '退回', '已退回')

  await openPurchaseContract(trader, NAME)
  // Once the supplier has sent it back, the contract can be edited without asking the manager
  // first, but the change still puts it into 待修改 and requires approval.
  await chooseAction(trader, '操作', '修改')
  await trader.type('请输入签订地点', '常州')
  await trader.tap('保存提交')
  await isIn(trader, '待修改')
  await submitForApproval(trader, '经理审批')
  await approveTodo(manager, '合同审批', '同意常州')
  await push()
  await answer(supplier, '确认', '已确认')
  // The place went from 南京 to 无锡 to 常州, so this shows that the supplier confirmed the latest
  // version.
  await supplier.sees('常州')
})

test("a contract's agreement is rejected from the to-do list, changed and approved", async ({
  phoneOf,
  server,
}) => {
  const trader = await phoneOf(PEOPLE.trader)
  const manager = await phoneOf(PEOPLE.manager)

  await openPurchaseContract(trader, '型钢采购合同')
  // The push is stopped because the electronic contract is unsigned, while adding an agreement
  // remains possible.
  await chooseAction(trader, '操作', '推送')
  await trader.isTold('电子合同未签署，请签署电子合同?')
  await chooseAction(trader, '操作', '添加补充协议')
  await fillIn(trader, {
    请输入补充协议名称: '角钢增补协议',
    请输入协议编号: 'BC-ROAD',
    请输入签订地点: '南京',
  })
  await isRefused(trader, '请输入项目名称')
  await trader.type('请输入项目名称', '物流园')
  await addLine(trader, ['角钢', 'Q355B', '63×6'], '1.5', '20')
  await trader.tap('保存提交')
  await trader.card('角钢增补协议').tap()
  // The total is weight times price: 1.5 × 20 gives 30.00.
  await trader.sees(PARTNERS.settledSupplier, '2024-01-01', '30.00元')
  await submitForApproval(trader)

  await openTodo(manager, '补充协议审批')
  await manager.isAt(AGREEMENT)
  await manager.tap('审批')
  await expect(manager.screen.getByRole('menuitem')).toHaveText(['驳回', '审核通过'])
  await manager.tap('审批')
  await giveOpinion(manager, '驳回', '单价有误')
  // The opinion sheet has to be gone before the page below it can be tapped.
  await sheetCloses(manager)
  await manager.tap('修改')
  await manager.type('请填写产品单价', '4100')
  await manager.tap('保存提交')
  // Correcting the price to 4100 gives 1.5 × 4100 = 6150.00, and the agreement stays rejected in
  // spite of the change.
  await manager.sees('已驳回', '6150.00元')

  // The approval is made directly on the server, so the trader's phone learns of it when going
  // back to the list. The contract's first agreement is taken as the one added above.
  await server.arrange((demo) => {
    const [{ id }] = demoContract(
      demo.as(PEOPLE.trader),
      CONTRACTS.purchaseUnsigned,
    ).steelContractList
    return approvalOf(demo, APPROVAL.agreement, id).approve()
  })
  await trader.back()
  await expect(trader.card('角钢增补协议')).toContainText('审批通过')
})
