/*
 * Tries to leave pages that hold unsaved input and checks that the user is asked first. The
 * helpers leave in a given way, decline, and expect to remain. The tests chain several ways on one
 * page, so each attempt also shows that the guard survived the one before. Both end by going back
 * once nothing is left to lose.
 */
import { demoStatement } from '@server/service/statements/demo'
import { openOrder, ORDER_LIST } from './support/deal/order'
import { STATEMENT_PAGE } from './support/deal/statement'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { chooseAction, goodsLine, sheetCloses } from './support/steps'

const questionOf = (phone: Phone) =>
  phone.page.getByRole('dialog', { name: '填写的内容还没有保存' })

/** Goes back in this way, and stays when asked. */
async function staysAfter(phone: Phone, goBack: () => Promise<unknown>) {
  await phone.settle()
  await goBack()
  // The tap doubles as the check that the question came up: without the dialog there is nothing to
  // tap, and the test fails.
  await phone.tap('继续填写', questionOf(phone))
  await expect(questionOf(phone)).toBeHidden()
}

/** As by F5. The browser's own question is declined. */
async function staysAfterReload({ page }: Phone) {
  // The listener is set before the reload starts, so the dialog cannot slip past it.
  const asked = page.waitForEvent('dialog')
  // The timer lets `evaluate` return before the page starts to reload; a direct call would tie it
  // to a page that is waiting for an answer. `void` keeps the timer's id from being returned.
  await page.evaluate('void setTimeout(() => location.reload())')
  await (await asked).dismiss()
}

test('a line is lost neither on its editor nor, once it was handed back, on its form', async ({
  server,
  phoneOf,
}) => {
  const { id } = await server.arrange(demoStatement)
  const phone = await phoneOf(PEOPLE.trader, `${STATEMENT_PAGE}?id=${id}`)
  const openForm = () => phone.tap('修改')
  const pressBack = () => phone.screen.getByRole('button', { name: '返回' }).tap()

  await openForm()
  await phone.tap('编辑', goodsLine(phone, 0))
  await phone.isAt('/pages/salesstatement/salesbillitem')
  await phone.type('请输入运费', '12.5')
  await staysAfterReload(phone)
  await staysAfter(phone, pressBack)
  await phone.tap('保存')
  // The editor has handed its line to the form, but nothing is stored yet, so now the form must
  // ask.
  await phone.isAt('/pages/salesstatement/statement-edit')
  await staysAfter(phone, () => phone.page.goBack())
  await phone.tap('保存提交')
  await phone.isAt(STATEMENT_PAGE)

  // After the save the form is opened again and left untouched, so there is no question to answer
  // on the way back.
  await openForm()
  await phone.isAt('/pages/salesstatement/statement-edit')
  await phone.back()
})

test('a sheet with uploads asks before it closes, and then has nothing to lose', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, ORDER_LIST)
  await openOrder(phone, '待发货')
  await chooseAction(phone, '操作', '上传发票')
  await phone.attach()
  await staysAfter(phone, () => phone.page.goBack())
  await staysAfter(phone, () => phone.tap('关闭'))
  // The attached file has outlived both declined attempts, by the browser's back and by the
  // sheet's own button.
  await expect(phone.screen.locator('.file-tile')).toBeVisible()

  await phone.tap('关闭')
  await phone.tap('离开', questionOf(phone))
  await sheetCloses(phone)
  await phone.back()
})
