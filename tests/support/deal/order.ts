import { expect } from '@playwright/test'
import type { Phone } from '../phone'
import { SAMPLES } from '../samples'
import { approveTodo, chooseAction, pick, sheetCloses, submitForApproval } from '../steps'

export const ORDER_LIST = '/pages/purchase/purchase-list/purchase-list'
const ORDER_DETAIL = '/pages/purchase/purchase-detail/purchase-detail'

/** From the order list: opens the newest order whose card holds this text. */
export async function openOrder(phone: Phone, text: string) {
  await phone.isAt(ORDER_LIST)
  await phone.card(text).first().tap()
  await phone.isAt(ORDER_DETAIL)
}

// The steps below start on the order's detail page.

export const orderIs = (phone: Phone, state: string) =>
  expect(phone.screen.locator('.info-row', { hasText: '订单状态：' })).toContainText(state)

/** The short way, on which the manager alone decides. */
export async function submitOrder(phone: Phone) {
  await submitForApproval(phone, '经理审批')
  await orderIs(phone, '审批中')
}

export async function uploadContract(phone: Phone) {
  await chooseAction(phone, '操作', '上传合同')
  await phone.tap('上传采购合同')
  await phone.attach(SAMPLES.pdf)
  await phone.tap('确认上传')
  await sheetCloses(phone)
  await phone.sees('采购挂账')
}

export async function pushToSupplier(phone: Phone, person: string) {
  await pick(phone, '推送给供应商', [person])
  await phone.sees('已推送，待确认')
}

export async function openDelivery(phone: Phone) {
  await chooseAction(phone, '操作', '发货')
  await phone.isAt('/pages/purchaseplan/purchase-shipment')
}

/** On the manager's phone, from wherever it is. */
export async function approveOrder(phone: Phone) {
  await approveTodo(phone, '采购订单审批', '同意采购')
  await orderIs(phone, '待上传合同')
}
