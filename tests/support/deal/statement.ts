import type { Phone } from '../phone'
import { fillIn, openNewest, tapAndConfirm } from '../steps'

// The steps of a deal that are taken on its statement.

export const STATEMENT_PAGE = '/pages/salesstatement/salesstatement-detail'
const STATEMENT_FORM = '/pages/salesstatement/statement-edit'

/** From wherever the phone is. */
export const openNewestStatement = (phone: Phone) => openNewest(phone, '结算单', STATEMENT_PAGE)

/** From the statement's form and back to it; `terms` by their placeholders. */
export async function editLine(phone: Phone, goods: string, terms: Record<string, string>) {
  await phone.tap('编辑', phone.screen.locator('.goods-line', { hasText: goods }).first())
  await phone.isAt('/pages/salesstatement/salesbillitem')
  await fillIn(phone, terms)
  await phone.tap('保存')
  await phone.isAt(STATEMENT_FORM)
}

/** From a statement's page and back to it. */
export async function correctStatement(phone: Phone, goods: string, terms: Record<string, string>) {
  await phone.tap('修改')
  await editLine(phone, goods, terms)
  await phone.tap('保存提交')
  await phone.isAt(STATEMENT_PAGE)
}

export const analyseStatement = (phone: Phone) => tapAndConfirm(phone, '数据分析')
