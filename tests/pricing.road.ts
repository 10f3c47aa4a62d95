/*
 * Covers price checks, in which several suppliers quote for the lines of one plan. Putting a
 * supplier's line into use marks the same line of its rivals as lost, and a purchase is started
 * from the lines a supplier has won. The remaining tests change a stored check through its form
 * and line editor, withdraw, copy and delete checks in the list, and tap twice on a delete button.
 */
import { PARTNERS } from '@server/service/partners/seed'
import { PLANS } from '@server/service/plans/seed'
import { PLAN_LIST } from './support/deal/plan'
import {
  CHECK_DETAIL,
  LINE_EDITOR,
  openPriceCheck,
  openPriceChecks,
  PRICING_FORM,
  supplierCard,
  takeIntoUse,
} from './support/deal/pricing'
import { expect, PEOPLE, test } from './support/road'
import { pick, tapAndConfirm } from './support/steps'

const { settledSupplier, supplier, supplierWithChoices, longNamedSupplier } = PARTNERS

test('each line is won by one supplier, and only what it has won is bought', async ({
  phoneOf,
}) => {
  // This approved price check has the first supplier's rebar in use.
  const trader = await phoneOf(PEOPLE.trader, PLAN_LIST)
  await openPriceCheck(trader, PLANS.rebar)
  // The cards are found by supplier name in this order; the first supplier is the one whose rebar
  // is already in use.
  const [first, second] = [settledSupplier, supplier].map((name) => supplierCard(trader, name))
  await trader.tap('采购', first)
  await trader.isTold('请选择需要采购的商品')

  await takeIntoUse(trader, supplier)
  // Taking the second supplier into use does not take over a line that is already won, so its
  // rebar counts as lost.
  await expect(second.locator('.lost')).toContainText('螺纹钢')
  await tapAndConfirm(trader, '全部取消使用', second)
  // Releasing the second supplier's lines frees them for the first one again.
  await expect(first.locator('.lost')).toHaveCount(0)
  // Puts a single line into use this time, so the first supplier loses 盘螺 and keeps its rebar.
  await tapAndConfirm(trader, '确认使用', second.locator('.line-panel').last())
  await expect(first.locator('.lost')).toContainText('盘螺')
  await expect(first).toContainText('总进价456000.00元')

  await trader.tap(/^HRB400E - Φ20/, first)
  await trader.sees('第2次回款', '336000.00元', '成本 3640.00元')
  await trader.back()

  await trader.tap('全选', first)
  // The page is read again, and the ticks stay.
  await trader.setHidden(true)
  await trader.setHidden(false)
  await trader.tap('采购', first)
  await trader.isAt('/pages/purchase/purchase-add/purchase-add')
  await trader.sees(settledSupplier, '螺纹钢', '445800.00')
  // Everything was ticked, yet the line lost to the other supplier must not reach the purchase
  // form.
  await expect(trader.screen).not.toContainText('盘螺')
})

test('a stored price check is changed, and no refusal loses what was typed', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  // Looks the field up anew at each call and takes the first match, since collection periods
  // repeat the same placeholders.
  const field = (placeholder: string) => phone.screen.getByPlaceholder(placeholder).first()
  await phone.tap('修改', await openPriceChecks(phone, PLANS.plate))
  await tapAndConfirm(phone, '删除', supplierCard(phone, supplierWithChoices).locator('footer'))

  // The hidden first block still counts when the line comes back to its place.
  const edit = () => phone.tap('编辑', supplierCard(phone, longNamedSupplier))
  await edit()
  await phone.isAt(LINE_EDITOR)
  // Both a fraction and a whole number over the limit are refused, and the field falls back to 0.
  for (const rate of ['50.5', '60']) {
    await phone.type('请输入年利率', rate)
    await phone.isTold('年利率过大')
    await expect(field('请输入年利率')).toHaveValue('0')
  }
  // A tap lands before the 0, and still types over it.
  await field('请输入年利率').tap()
  // Sends bare key presses and does not clear the field first. If the 0 stayed behind the cursor,
  // the value would read 60, which is too high as shown above.
  await phone.page.keyboard.type('6')
  await expect(field('请输入年利率')).toHaveValue('6')
  // Left unfinished, it counts as empty and does not stop the save.
  await phone.type('请输入运费', '.')
  // The percent sign and the ampersand have a meaning of their own in a page address, so this
  // remark shows whether text survives the way between the pages unchanged.
  await phone.type('请输入备注信息', '50% 预付 & 自提')
  await phone.type('请填写回款金额', '100000')
  await phone.tap('保存')
  await phone.isTold('回款比例总和必须等于100%')
  // The amount of 100000 works out at 26.67%, so the last period needs 73.33 for the two to make
  // exactly 100.
  await phone.screen.getByPlaceholder('请填写回款比例').last().fill('73.33')
  await phone.tap('保存')
  await phone.isAt(PRICING_FORM)
  await edit()
  await expect(field('请填写回款金额')).toHaveValue('100000.00')
  await phone.back()

  // Copies the previous supplier's block with its lines but without a supplier, which is why the
  // next save is refused until one is picked.
  await phone.tap('复制上级核价')
  await phone.tap('立即修改')
  await phone.isTold('请选择供应商')
  await pick(phone, '请选择供应商', [supplier])
  await phone.whileOffline(async () => {
    await phone.tap('立即修改')
    await phone.isTold(/网络|连接/)
  })
  await phone.tap('立即修改')
  await phone.isAt(CHECK_DETAIL)

  await expect(phone.screen.locator('.supplier-block h2')).toHaveText([longNamedSupplier, supplier])
  await phone.tap('展开', supplierCard(phone, supplier))
  await phone.sees('50% 预付 & 自提')
  // The copied block must carry the edited collection terms too, not just the remark.
  await phone.tap(/^Q355B/, supplierCard(phone, supplier))
  await phone.sees('26.67%', '100000.00元')
})

test('a price check is withdrawn, copied and deleted in its list', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, PLAN_LIST)
  const newest = await openPriceChecks(phone, PLANS.sections)
  // The array fixes both the set and the order of the buttons: a submitted check cannot be changed
  // or deleted until it is withdrawn.
  await expect(newest.getByRole('button')).toHaveText(['撤回', '复制'])
  await tapAndConfirm(phone, '撤回')
  await expect(newest.getByRole('button')).toHaveText(['删除', '修改', '提交审核', '复制'])

  await tapAndConfirm(phone, '复制')
  // The locator now resolves to the copy, as that is the newest check. Once the copy is deleted,
  // it resolves to the withdrawn original again.
  await expect(newest).toContainText('待提交')
  await tapAndConfirm(phone, '删除', newest)
  await expect(newest).toContainText('已经撤回')
  await tapAndConfirm(phone, '删除', newest)
  await phone.sees('暂未进行核价')
  await phone.tap('新增核价单')
  await phone.sees('请选择供应商', '210.000吨', '总利润暂无')
})

test('a double tap deletes one collection period, not two', async ({ phoneOf }) => {
  const steelContractPricing = [30, 60, 90].map((contractDays) => ({ contractDays }))
  // The line is handed to the editor as JSON in the page address, so no stored plan is needed.
  const item = encodeURIComponent(JSON.stringify({ weight: 1, steelContractPricing }))
  const phone = await phoneOf(PEOPLE.trader, `/pages/purchaseplan/purchase-addproduct?item=${item}`)
  const periods = phone.screen.locator('.period')
  // After the first tap the next period moves up under the finger, and the second tap would delete
  // it too. Of 30, 60 and 90 days, two periods must remain.
  await periods.first().getByText('删除').dblclick()
  await phone.isTold('删除成功')
  await expect(periods).toHaveCount(2)
})
