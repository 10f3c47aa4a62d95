import { expect, type Locator } from '@playwright/test'
import type { Phone } from './phone'

// The stretches that many roads share.

const tabBarOf = (phone: Phone) => phone.screen.locator('.tab-bar')

/** Goes back from wherever the phone is, until it can tap this tab. */
export async function goToTab(phone: Phone, label: string) {
  await phone.screen.waitFor()
  await phone.settle()
  while (!(await tabBarOf(phone).count())) await phone.back({ leaving: true })
  await phone.tab(label)
}

export async function openFromWorkbench(phone: Phone, entry: string) {
  await goToTab(phone, '工作台')
  await phone.isAt('/pages/works/works')
  await phone.tap(entry)
  await expect(tabBarOf(phone)).toHaveCount(0)
  await phone.settle()
}

/** Opens the first card of the list behind this entry, and waits for its page. */
export async function openNewest(phone: Phone, entry: string, page: string) {
  await openFromWorkbench(phone, entry)
  await phone.screen.locator('.list-card').first().tap()
  await phone.isAt(page)
}

/** The figure under this label in a grid. */
export const figure = (phone: Phone, label: string) =>
  phone.screen.locator(`dt:text-is("${label}") + dd`)

export const readFigure = async (phone: Phone, label: string) =>
  Number(await figure(phone, label).innerText())

export const goodsLine = (phone: Phone, at: number) => phone.screen.locator('.goods-line').nth(at)

/** Chooses an entry of one of the menus at the foot of a detail page. */
export async function chooseAction(phone: Phone, menu: string, entry: string) {
  await phone.settle()
  await phone.screen
    .getByRole('button', { name: menu })
    .and(phone.screen.locator('[aria-haspopup]'))
    .tap()
  await phone.screen.getByRole('menuitem', { name: entry, exact: true }).tap()
}

/** The same for an entry that asks first, and agrees. */
export async function confirmAction(phone: Phone, menu: string, entry: string) {
  await chooseAction(phone, menu, entry)
  await phone.tap('确定', phone.page.getByRole('dialog'))
}

/** Waits until the last sheet or dialog is gone, so that the next tap reaches the page. */
export const sheetCloses = (phone: Phone) =>
  expect(phone.page.locator('.van-overlay:visible')).toHaveCount(0)

/** Taps something that asks first, and agrees. */
export async function tapAndConfirm(phone: Phone, text: string, within?: Locator) {
  await phone.tap(text, within)
  await phone.tap(/^确[定认]$/, phone.page.getByRole('dialog'))
  await sheetCloses(phone)
}

export async function isRefused(phone: Phone, text: string | RegExp, button = '保存提交') {
  await phone.tap(button)
  await phone.isTold(text)
}

/** Types into several fields, by their placeholders or labels. */
export async function fillIn(phone: Phone, fields: Record<string, string>, within?: Locator) {
  for (const [field, text] of Object.entries(fields)) await phone.type(field, text, within)
}

/** Taps the row that opens a sheet, then one thing after another in it. */
export async function pick(
  phone: Phone,
  opener: string,
  choices: (string | RegExp)[],
  within?: Locator,
) {
  await phone.tap(opener, within)
  const sheet = phone.screen.locator('.bottom-sheet:visible')
  for (const choice of choices) await phone.tap(choice, sheet)
  await sheetCloses(phone)
}

/** `entries`: its account and its contact, where it has several of either. */
export const pickPartner = (
  phone: Phone,
  opener: string,
  name: string,
  ...entries: (string | RegExp)[]
) => pick(phone, opener, [name, ...entries])

/** Adds a goods line by name, material and model, and answers its card. */
export async function pickGoods(phone: Phone, name: string, material: string, model: string) {
  const item = `${name}-${material}-${model}`
  await pick(phone, '添加产品', ['品名', name, '材质', material, '规格', model, item])
  return phone.screen.locator('.goods-line').last()
}

/** From a detail page and back to it. `template`: where the firm has several. */
export async function submitForApproval(phone: Phone, template?: string) {
  await chooseAction(phone, '审批', '提交审核')
  await phone.isAt('/pages/examinewait/examinewait-add')
  if (template) await pick(phone, '请选择审批模板', [template])
  await phone.tap('提交')
  await phone.isTold('提交成功')
  await phone.sees('等待审批')
}

/** In the open dialog that asks for it. */
export async function writeOpinion(phone: Phone, opinion: string) {
  const dialog = phone.screen.getByRole('dialog')
  await dialog.getByRole('textbox').fill(opinion)
  await phone.tap('确定', dialog)
  await phone.sees(opinion)
}

/** Takes an action of the menu "审批" that asks for an opinion or a reason. */
export async function giveOpinion(phone: Phone, entry: string, opinion: string) {
  await chooseAction(phone, '审批', entry)
  await writeOpinion(phone, opinion)
}

/** Opens the newest entry of the to-do list for such an approval, such as "合同审批". */
export async function openTodo(phone: Phone, title: string) {
  await openFromWorkbench(phone, '待办事项')
  // The counterparty's name follows in brackets.
  await phone.tap(new RegExp(`^${title}(（|$)`))
  await phone.sees('等待审批')
}

export async function approveTodo(phone: Phone, title: string, opinion: string) {
  await openTodo(phone, title)
  await giveOpinion(phone, '审核通过', opinion)
}

export async function withdrawApproval(phone: Phone) {
  await confirmAction(phone, '审批', '撤回审批')
  await phone.sees('审批撤回）')
}

/** The latest round of the timeline holds these texts, in this order. */
export async function latestRound(phone: Phone, ...texts: string[]) {
  const escaped = texts.map((text) => text.replace(/[()]/g, '\\$&'))
  await expect(phone.screen.locator('.examine').last()).toContainText(
    new RegExp(escaped.join('.*'), 's'),
  )
}

/** Has one call of the service answered with this reply. */
export const answer = (phone: Phone, call: RegExp, json: object) =>
  phone.page.route('**/cloud/ksn-request', (route) =>
    call.test(route.request().postDataJSON().url) ? route.fulfill({ json }) : route.fallback(),
  )
