import { today } from '@common/days'
import type { Phone } from '../phone'
import { confirmAction, sheetCloses } from '../steps'

// The steps of a deal from a short delivery to the money that comes back.

export const RETURN_PAGE = '/pages/purchase/return-detaill/return-detaill'
const OFFSET_PAGE = '/pages/purchase/order-text/order-text'
export const REFUND_PAGE = '/pages/refund/refund-detail'

async function openNewest(phone: Phone, list: string, page: string) {
  await phone.isAt(list)
  await sheetCloses(phone)
  await phone.screen.locator('.list-card').first().tap()
  await phone.isAt(page)
}

/** From the order's page to that of its new return. */
export async function makeReturn(phone: Phone) {
  await confirmAction(phone, '操作', '退货&补货')
  await openNewest(phone, '/pages/purchase/purchaseretrieve/purchaseretrieve', RETURN_PAGE)
}

/** From the order's page to that of its new offset. */
export async function makeOffset(phone: Phone) {
  await confirmAction(phone, '操作', '冲抵')
  await openNewest(phone, '/pages/purchase/order/order', OFFSET_PAGE)
}

/** From a credit's page, or a receivable's, to a form that lacks at most what a sale's refund adds. */
export async function fillRefund(phone: Phone) {
  await phone.tap('申请退款')
  await phone.type('退款时间：', today())
  await phone.tap('转账')
}

/** From a filled form to the page of the new refund. */
export async function confirmRefund(phone: Phone) {
  await phone.tap('确认提交')
  await openNewest(phone, '/pages/refund/refund-list', REFUND_PAGE)
}
