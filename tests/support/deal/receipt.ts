import { today } from '@common/days'
import type { Phone } from '../phone'
import { fillIn, openNewest, tapAndConfirm } from '../steps'

// The steps of a deal by which its money comes in.

const RECEIVABLE_PAGE = '/pages/collect-pay/collect-detail/collect-detail'

/** From wherever the phone is. */
export const openNewestReceivable = (phone: Phone) => openNewest(phone, '应收账款', RECEIVABLE_PAGE)

/** From a receivable's page and back to it; `more` by their placeholders. */
export async function receive(phone: Phone, amount: string, more: Record<string, string> = {}) {
  await phone.tap('收款')
  await fillIn(phone, { 请输入收款金额: amount, '收款日期：': today(), ...more })
  await phone.attach()
  await phone.tap('确定收款')
  await phone.isAt(RECEIVABLE_PAGE)
}

export const deleteReceipt = (phone: Phone, amount: string) =>
  tapAndConfirm(phone, '删除', phone.card(`收款金额：${amount}`))
