/*
 * Fills in the sales contract form on a phone, and finds contracts again through the list's
 * search. The form is built up in stages, from its heading fields to project, customer and one
 * goods line, and saving it is left to the caller. Opening a contract relies on the search leaving
 * a single card.
 */
import { expect } from '@playwright/test'
import { PROJECTS } from '@server/service/contracts/seed'
import { PARTNERS } from '@server/service/partners/seed'
import type { Phone } from '../phone'
import { openFromWorkbench, pick, pickGoods, pickPartner } from '../steps'

export const SALES_LIST = '/pages/contract/contract-list/contract-sales-list'
export const DETAIL = '/pages/contract/contract-detail/sales-detail'
export const YEAR = String(new Date().getFullYear())

export async function addLine(
  phone: Phone,
  goods: [string, string, string],
  weight: string,
  price: string,
  origin = '澜江钢铁',
) {
  // The later steps are confined to the line that was just picked, so a form with several lines
  // still gets each value in the right one.
  const line = await pickGoods(phone, ...goods)
  await pick(phone, '请选择产地', [origin], line)
  await phone.type('请填写重量', weight, line)
  await phone.type('请填写产品单价', price, line)
}

/** From anywhere to a contract form that lacks project, customer and goods. */
export async function startContract(phone: Phone, name: string, code: string) {
  await openFromWorkbench(phone, '创建合同')
  await phone.type('请输入合同名称', name)
  await phone.type('请输入合同编号', code)
  await phone.type('请输入签订地点', '南京')
  await phone.type('签订时间：', '2024-05-20')
}

export async function fillContract(phone: Phone, name: string, code = 'XS-ROAD') {
  await startContract(phone, name, code)
  await pick(phone, '请配置项目名称', [PROJECTS.homes, PROJECTS.bridge, '下一步', '南京江宁', YEAR])
  await pickPartner(phone, '请选择客户名称', PARTNERS.customerWithChoices, /城东支行/, /手机号.*1$/)
  await addLine(phone, ['螺纹钢', 'HRB500E', 'Φ25'], '2.5', '99.99')
}

export async function searchContract(phone: Phone, text: string) {
  await openFromWorkbench(phone, '销售合同')
  await phone.screen.getByRole('searchbox').fill(text)
  await phone.tap('搜索')
  const card = phone.screen.locator('.list-card')
  // Retries until the list has narrowed to one card; a text that several contracts share, or none,
  // fails here.
  await expect(card).toHaveCount(1)
  return card
}

export async function openContract(phone: Phone, text: string) {
  await (await searchContract(phone, text)).tap()
  await phone.isAt(DETAIL)
}

/**
 * Compares the first tag's whole text, not a part of it.
 */
export const isIn = (phone: Phone, state: string) =>
  expect(phone.screen.locator('.dict-tag').first()).toHaveText(state)
