/*
 * Follows office requests from filing to decision, with the applicant and an approver each on a
 * phone of their own. The first test makes an approval template and sends one expense request
 * through rejection, change and approval. The second files three kinds of request, has them
 * decided and takes one back. The applicant's phone stays where the last step left it while
 * `decide` works on the other, so the order of the steps matters.
 */
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { fillIn, isRefused, openFromWorkbench, pick, sheetCloses } from './support/steps'

const footerOf = (phone: Phone) => phone.screen.locator('.page-footer').first()

/**
 * The name is tapped inside the drawer only, as the page beneath may show it too. Callers wait
 * with `sheetCloses` before they go on with the form.
 */
async function addToChain(phone: Phone, role: string, name: string) {
  await phone.screen.getByRole('button', { name: `添加${role}` }).tap()
  await phone.tap(name, phone.screen.locator('.side-drawer'))
}

/** In a sheet where a tap only marks. */
const pickConfirmed = (phone: Phone, opener: string, choice: string) =>
  pick(phone, opener, [choice, '确认'])

/**
 * The opinion has to stand in the timeline before the way back, which shows that the decision was
 * recorded. After that the card must have left the list of what still waits.
 */
async function decide(phone: Phone, card: string, verdict: string, opinion: string) {
  await openFromWorkbench(phone, '我审批的')
  await phone.card(card).tap()
  await phone.type('填写审批意见(选填)', opinion)
  await phone.tap(verdict, footerOf(phone))
  await expect(phone.screen.locator('.office-timeline')).toContainText(opinion)
  await phone.back()
  await expect(phone.card(card)).toHaveCount(0)
}

test('an expense request under a new template is rejected, changed and approved', async ({
  phoneOf,
}) => {
  test.slow()
  const [trader, director] = await Promise.all([phoneOf(PEOPLE.trader), phoneOf(PEOPLE.director)])
  await openFromWorkbench(trader, '审批模板')
  await trader.tap('新增')
  await trader.type('模板名称', '总经理直批')
  await isRefused(trader, '请选择菜单', '提交')
  await pickConfirmed(trader, '请选择审批类型', '报销申请')
  await addToChain(trader, '抄送人', '李敏')
  await sheetCloses(trader)
  await addToChain(trader, '审批人', '王建国')
  await sheetCloses(trader)
  await trader.tap('提交')
  await expect(trader.screen.locator('.list-card').first()).toContainText('总经理直批')

  await openFromWorkbench(trader, '发起申请')
  await trader.tap('报销申请')
  // The end anchor makes sure that nobody follows the template's one approver in the chain.
  await expect(trader.screen.getByRole('region', { name: '审批人' })).toContainText(
    /依次审批王建国$/,
  )
  await isRefused(trader, '请选择报销类型！', '提交')
  await pick(trader, '请选择报销类型', ['业务招待'])
  await pick(trader, '费用类型', ['餐饮费'])
  await fillIn(trader, { 报销事由: '接待钢厂代表', 发生时间: '2026-03-02', 费用金额: '100.7' })
  await trader.attach()
  await trader.settle()
  // On its small tile, the cross leaves the middle to those who want to see the file.
  await trader.screen.getByLabel('查看图片').tap()
  const preview = trader.page.locator('.van-image-preview')
  await expect(preview).toBeVisible()
  await trader.page.goBack()
  await expect(preview).toBeHidden()
  await trader.tap('复制')
  // A locator is looked up anew at each use, so after the rejection this one finds the last item
  // of the reopened form.
  const second = trader.screen.locator('.office-item').last()
  await trader.type('费用金额', '0.1', second)
  await trader.attach(undefined, second)
  // The copy starts with the first item's values and only its amount is replaced: 100.7 + 0.1 =
  // 100.80.
  await trader.sees('报销明细2', '100.80元(壹佰元捌角)')
  await trader.tap('提交')
  await expect(trader.card('接待钢厂代表')).toContainText('审批中')

  await decide(director, '接待钢厂代表', '驳回', '第二笔金额有误')
  await trader.card('接待钢厂代表').tap()
  await trader.sees('审批驳回', '第二笔金额有误')
  await trader.tap('重新提交')
  // The new total, checked after the approval, is 100.7 + 1000.1 = 1100.80.
  await trader.type('费用金额', '1000.1', second)
  await trader.tap('确认修改')
  await trader.isAt('/pages/expense/list')

  await decide(director, '接待钢厂代表', '同意', '准予报销')
  await director.tap('已处理')
  await expect(director.card('接待钢厂代表')).toContainText('同意')

  // The detail under the list shows the form as it is now, with its latest round.
  await trader.back()
  await trader.sees(
    '1000.10元壹仟元壹角',
    '1100.80元壹仟壹佰元捌角',
    '审批通过',
    '准予报销',
    '李敏',
  )
  await expect(trader.screen.locator('.file-tile')).toHaveCount(3)
  await expect(footerOf(trader)).toBeHidden()
})

test('an invoice, a payment and a seal request are filed and decided', async ({ phoneOf }) => {
  test.slow()
  const [trader, manager] = await Promise.all([phoneOf(PEOPLE.trader), phoneOf(PEOPLE.manager)])
  // `card` is a text by which the list shows the new request. Waiting for it also makes sure that
  // the form has been sent before the next one is opened.
  async function file(entry: string, card: string, fill: () => Promise<void>) {
    await openFromWorkbench(trader, '发起申请')
    await trader.tap(entry)
    await trader.sees('李敏')
    await fill()
    await trader.tap('提交')
    await expect(trader.card(card)).toContainText('审批中')
  }

  await file('发票审批', '苏南建工', async () => {
    await pick(trader, '抬头类型', ['企业单位'])
    await fillIn(trader, { 发票抬头: '苏南建工', 开票金额: '12.5' })
    await trader.sees('大写壹拾贰元伍角')
  })
  await file('用章申请', '合同专用章', async () => {
    await pickConfirmed(trader, '请选择印章类型', '合同专用章')
    // Confirming without a tap keeps what was chosen.
    await pick(trader, '合同专用章', ['确认'])
    await addToChain(trader, '审批人', '李敏')
    // The refused choice leaves the drawer open, so a step back has to close it before the form
    // can be submitted.
    await trader.isTold('不能重复选择审批人')
    await trader.page.goBack()
    await sheetCloses(trader)
  })
  // 12.3456 is rounded to two decimals, and the card is found by the rounded sum in figures and
  // words.
  await file('付款审批', '12.35元(壹拾贰元叁角伍分)', () =>
    fillIn(trader, { 付款事由: '吊装费', 付款金额: '12.3456' }),
  )

  await decide(manager, '苏南建工', '同意', '可以开票')
  await decide(manager, '合同专用章', '驳回', '请写明文件')
  // This approval does not end the request: the applicant can still take it back below.
  await decide(manager, '吊装费', '同意', '请总经理复核')

  // From the to-do list it is the form that opens, and only its applicant may take it back.
  await openFromWorkbench(manager, '待办事项')
  await manager.tap('已通过')
  await manager.tap('办公付款审批（吊装费）')
  await manager.sees('陈立的付款', '吊装费', '请总经理复核')
  await expect(footerOf(manager)).toBeHidden()
  await trader.card('吊装费').tap()
  await trader.tap('撤销', footerOf(trader))
  await trader.sees('再次提交', '审批被撤回')

  await openFromWorkbench(trader, '已提交')
  await expect(trader.card('吊装费')).toContainText('撤销')
  await expect(trader.card('合同专用章')).toContainText('驳回')
  await expect(trader.card('苏南建工')).toContainText('同意')
})
