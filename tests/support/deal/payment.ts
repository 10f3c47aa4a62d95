import { expect } from '@playwright/test'
import { today } from '@common/days'
import type { Phone } from '../phone'
import {
  approveTodo,
  figure,
  openFromWorkbench,
  openNewest,
  pick,
  submitForApproval,
} from '../steps'

// The steps of a deal from an order's credits to their payment.

export const CREDIT_PAGE = '/pages/purchase/credit-detail/credit-detail'
export const APPLICATION_LIST = '/pages/collect-pay/pay-apply/pay-apply'
export const APPLICATION_PAGE = '/pages/collect-pay/pay-apply-detail/pay-apply-detail'
export const PAYABLE_PAGE = '/pages/collect-pay/pay-detail/pay-detail'
export const PAYMENT_LIST = '/pages/collect-pay/pay-record/pay-record'

type Charge = '货款' | '运费' | '杂费'
type OrderId = number | string

/** On the credit list. */
export const creditCard = (phone: Phone, orderId: OrderId, charge: Charge) =>
  phone.card(`采购单号：${orderId}`).filter({ hasText: charge })

/** From wherever the phone is. */
export async function openCredit(phone: Phone, orderId: OrderId, charge: Charge) {
  await openFromWorkbench(phone, '采购挂账')
  await creditCard(phone, orderId, charge).tap()
  await phone.isAt(CREDIT_PAGE)
}

/** On a credit's page: its state, and figures by their labels. */
export async function creditShows(phone: Phone, state: string, figures: Record<string, string>) {
  await expect(phone.screen.locator('.dict-tag').first()).toHaveText(state)
  for (const [label, text] of Object.entries(figures)) {
    await expect(figure(phone, label)).toHaveText(text)
  }
}

export async function fillTerms(phone: Phone) {
  await phone.type('付款截止时间', today())
  await phone.tap('电汇')
}

/** From a credit's page to the list of applications, where the new one stands first. */
export async function applyForPayment(phone: Phone, amount: string) {
  await phone.tap('申请付款')
  await fillTerms(phone)
  await phone.type('请输入申请金额', amount)
  await phone.tap('确认提交')
  await phone.isAt(APPLICATION_LIST)
}

/** From wherever the phone is to the credit list: all that one payee has on account on the orders. */
export async function applyForBatch(phone: Phone, orderIds: OrderId[], charge: Charge) {
  await openFromWorkbench(phone, '采购挂账')
  await phone.tap('选择挂帐单')
  for (const id of orderIds) await tickCredit(phone, id, charge)
  await phone.tap('批量付款')
  await pick(phone, '请选择收款银行', [/银行-/])
  await fillTerms(phone)
  await phone.tap('确认提交')
  // Back in the list that it was opened from.
  await phone.sees('取消选择')
}

export const tickCredit = (phone: Phone, orderId: OrderId, charge: Charge) =>
  creditCard(phone, orderId, charge).locator('..').getByRole('checkbox').tap()

/** From wherever the phone is. */
export const openNewestApplication = (phone: Phone) =>
  openNewest(phone, '付款申请', APPLICATION_PAGE)

/** The trader submits the newest application, and the approvers adopt it in their order. */
export async function approveApplication(trader: Phone, ...approvers: Phone[]) {
  await openNewestApplication(trader)
  await submitForApproval(trader)
  for (const [level, approver] of approvers.entries()) {
    await approveTodo(approver, '付款申请审批', `第${level + 1}级同意付款`)
  }
}

/** From wherever the phone is. */
export const openNewestPayable = (phone: Phone) => openNewest(phone, '应付账款', PAYABLE_PAGE)

/** From a payable's page to a filled form; without an amount, it pays all that is open. */
export async function fillPayment(phone: Phone, amount?: string) {
  await phone.tap('付款')
  await phone.type('付款时间：', today())
  if (amount) await phone.type('请输入付款金额', amount)
  await phone.attach()
}

/** From a filled form back to the payable's page. */
export async function confirmPayment(phone: Phone) {
  await phone.tap('确定付款')
  await phone.isAt(PAYMENT_LIST)
  await phone.back()
  await phone.isAt(PAYABLE_PAGE)
}

/** From a payable's page and back to it. */
export async function pay(phone: Phone, amount?: string) {
  await fillPayment(phone, amount)
  await confirmPayment(phone)
}
