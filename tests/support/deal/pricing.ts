import { expect, type Locator } from '@playwright/test'
import type { Phone } from '../phone'
import { openTodo, pick, tapAndConfirm, writeOpinion } from '../steps'
import { PLAN_LIST } from './plan'

export const PRICING_FORM = '/pages/purchaseplan/hejia'
export const LINE_EDITOR = '/pages/purchaseplan/purchase-addproduct'
const CHECK_LIST = '/pages/purchaseplan/checkList/checkList'
export const CHECK_DETAIL = '/pages/purchaseplan/checkList/checkList-detail'

/** A supplier's card, on the form or on the detail page. */
export const supplierCard = (phone: Phone, supplier: string) =>
  phone.screen.locator('.supplier-block', { hasText: supplier })

/** What is typed into the line editor, by the labels of its fields: `{ 自提价格: '3700' }`. */
type Prices = Record<string, string>

/** From the form and back to it: prices one line. */
async function priceLine(phone: Phone, panel: Locator, prices: Prices) {
  await phone.tap('编辑', panel)
  await phone.isAt(LINE_EDITOR)
  for (const [label, text] of Object.entries(prices)) await phone.type(`请输入${label}`, text)
  await phone.tap('保存')
  await phone.isAt(PRICING_FORM)
}

export interface Offer {
  /** One of the firm's ten newest suppliers. */
  supplier: string
  /** For each line of the plan. */
  lines: Prices[]
}

/** From the plan list and back to it. Each further supplier starts from the prices of the last. */
export async function pricePlan(phone: Phone, plan: string, offers: Offer[]) {
  await phone.tap('新增核价单', phone.card(plan))
  await phone.isAt(PRICING_FORM)
  for (const [at, { supplier, lines }] of offers.entries()) {
    if (at) await phone.tap('复制上级核价')
    const card = phone.screen.locator('.supplier-block').nth(at)
    await pick(phone, '请选择供应商', [supplier], card)
    for (const [row, prices] of lines.entries()) {
      await priceLine(phone, card.locator('.line-panel').nth(row), prices)
    }
  }
  await phone.tap('保存提交')
  await phone.isTold('新增核价成功')
  await phone.isAt(PLAN_LIST)
}

/** From the plan list: opens a plan's price checks, and answers the card of the newest. */
export async function openPriceChecks(phone: Phone, plan: string) {
  await phone.tap('核价单', phone.card(plan))
  await phone.isAt(CHECK_LIST)
  return phone.screen.locator('.list-card').first()
}

/** From the plan list and back to it: submits the plan's newest price check. */
export async function submitPriceCheck(phone: Phone, plan: string) {
  await phone.tap('提交审核', await openPriceChecks(phone, plan))
  await phone.isAt('/pages/examinewait/examinewait-add')
  await phone.tap('提交')
  await phone.isTold('提交成功')
  await phone.isAt(PLAN_LIST)
}

/** An approver adopts the newest price check of their to-do list. */
export async function approvePriceCheck(phone: Phone, opinion: string) {
  await openTodo(phone, '核价单审批')
  await phone.tap('审核通过')
  await writeOpinion(phone, opinion)
}

/** From the plan list: opens the detail page of the plan's newest price check. */
export async function openPriceCheck(phone: Phone, plan: string) {
  await phone.tap(/^核价单号：/, await openPriceChecks(phone, plan))
  await phone.isAt(CHECK_DETAIL)
}

/** On the detail page: takes into use all of a supplier's lines that no other one has won. */
export async function takeIntoUse(phone: Phone, supplier: string) {
  const card = supplierCard(phone, supplier)
  await tapAndConfirm(phone, '全部使用', card)
  await expect(card).toContainText('全部取消使用')
}

/** On the detail page of an approved price check: the prepared order's form takes its place. */
export async function buyFrom(phone: Phone, supplier: string) {
  const card = supplierCard(phone, supplier)
  await phone.tap('全选', card)
  await phone.tap('采购', card)
  await phone.isAt('/pages/purchase/purchase-add/purchase-add')
}
