import { expect } from '@playwright/test'
import type { Phone } from '../phone'
import { approveTodo, fillIn, openFromWorkbench } from '../steps'

// The steps of a deal from delivered purchase orders to an approved sales order.

const SALE_FORM = '/pages/purchaseplan/salesOrder'
export const SALES_ORDER_LIST = '/pages/sales/sales-list/sales-list'
export const SALES_ORDER_PAGE = '/pages/sales/sales-detail/sales-detail'

export type Price = [net: string, adjustment: string, freight: string]

/** On a list that is choosing: ticks the cards that hold these texts. */
export async function tick(phone: Phone, ...texts: string[]) {
  for (const hasText of texts) {
    await phone.screen.locator('.tick-row', { hasText }).getByRole('checkbox').tap()
  }
}

/** From anywhere to the form that sells these purchase orders. */
export async function startSale(phone: Phone, ...purchaseOrderIds: number[]) {
  await openFromWorkbench(phone, '采购订单')
  await phone.tap('选择采购单')
  await tick(phone, ...purchaseOrderIds.map((id) => `采购单号：${id}`))
  await phone.tap('立即销售')
  await phone.isAt(SALE_FORM)
}

/** Types into the lines on offer in their order, from the one at `first` on. */
export async function priceLines(phone: Phone, prices: Price[], first = 0) {
  for (const [at, [net, adjustment, freight]] of prices.entries()) {
    const fields = { 请输入网价: net, 请输入调整幅度: adjustment, 请输入运费: freight }
    await fillIn(phone, fields, phone.screen.locator('.offered-line').nth(first + at))
  }
}

/** From the filled form to the list; answers the heading of the new order's card. */
export async function saveSale(phone: Phone) {
  await phone.tap('保存提交')
  await phone.isAt(SALES_ORDER_LIST)
  const card = phone.screen.locator('.list-card').first()
  await expect(card).toContainText('待提交')
  return (await card.getByRole('heading').innerText()).trim()
}

/** From the sales order list. */
export async function openSalesOrder(phone: Phone, text: string) {
  await phone.card(text).first().tap()
  await phone.isAt(SALES_ORDER_PAGE)
}

/** On an approver's phone, from wherever it is. */
export const approveSalesOrder = (phone: Phone, opinion: string) =>
  approveTodo(phone, '销售订单审批', opinion)
