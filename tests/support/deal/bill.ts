import { expect } from '@playwright/test'
import type { Phone } from '../phone'
import { approveTodo, confirmAction, openFromWorkbench, sheetCloses, tapAndConfirm } from '../steps'
import { tick } from './sale'

// The steps of a deal from an approved sales order to a bill that the customer has confirmed.

const BILL_FORM = '/pages/salesbill/salesbill-add'
const BILL_LIST = '/pages/salesbill/salesbill-list'

/** On the seller's page of a bill, or on the customer's. */
export const billIs = (phone: Phone, state: string) =>
  expect(phone.screen.locator('.info-row', { hasText: '订单状态' })).toContainText(state)

/** From anywhere to the form that bills the sales orders whose cards hold these texts. */
export async function startBill(phone: Phone, ...orders: string[]) {
  await openFromWorkbench(phone, '销售订单')
  await phone.tap('选择销售单')
  await tick(phone, ...orders)
  await phone.tap('立即结算')
  await phone.tap('同意', phone.page.getByRole('dialog'))
  await phone.isAt(BILL_FORM)
  await sheetCloses(phone)
}

/** From the filled form to the list; answers the heading of the new bill's card. */
export async function saveBill(phone: Phone) {
  await phone.tap('保存提交')
  await phone.isAt(BILL_LIST)
  return (await phone.card('待提交').first().getByRole('heading').innerText()).trim()
}

/** From anywhere: the seller's menu entry is "对账单", the customer's "采购结算". */
export async function openBill(phone: Phone, heading: string, entry = '对账单') {
  await openFromWorkbench(phone, entry)
  await phone.card(heading).tap()
  await phone.sees('业务时间')
}

/** On an approver's phone, from wherever it is. */
export const approveBill = (phone: Phone, opinion: string) =>
  approveTodo(phone, '对账单审批', opinion)

/** On the seller's page of the bill. */
export async function sendBill(phone: Phone) {
  await confirmAction(phone, '操作', '发送账单')
  await sheetCloses(phone)
  await billIs(phone, '待确认')
}

/** On the customer's phone, from wherever it is. */
export async function answerBill(phone: Phone, heading: string, answer: '确认' | '退回') {
  await openBill(phone, heading, '采购结算')
  await tapAndConfirm(phone, answer)
  await billIs(phone, `已${answer}`)
}
