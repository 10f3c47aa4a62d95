/*
 * Drives the app with a keyboard alone, with a mouse and on small screens, and checks what people
 * with such devices depend on. The keyboard test reaches its controls through two helpers: one
 * tabs to an element, the other also demands a visible outline before it presses a key. The tour
 * walks a table of routes and taps and gathers the accessibility faults at each stop; the last
 * test shrinks the room around a focused field.
 */
import type { Locator } from '@playwright/test'
import { BUYING_FIRM } from '@server/service/account/seed'
import { faultsOf } from './support/accessibility'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { DEMO_CODE, DEMO_PASSWORD } from './support/server'

/**
 * Ends the loop, so an element outside the tab order fails with its name instead of hanging the
 * test.
 */
const MOST_TABS = 40

/** Presses Tab until the focus is on this element. */
async function tabTo({ page }: Phone, element: Locator) {
  await element.waitFor()
  for (let presses = 0; presses < MOST_TABS; presses++) {
    // Checked before each press, so an element that has the focus already costs no Tab; the last
    // check follows the 39th press.
    if (await element.evaluate((it) => it === document.activeElement)) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`Tab does not reach ${element}`)
}

async function press(phone: Phone, element: Locator, key = 'Enter') {
  await tabTo(phone, element)
  // Whoever has no mouse must see where the focus is, so the outline is checked before the key is
  // pressed.
  await expect(element).toHaveCSS('outline-style', 'solid')
  await phone.page.keyboard.press(key)
}

test('with a keyboard alone: log in, open a record and a sheet, and come back', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(undefined, '/pages/login/login')
  const { screen } = phone
  const { keyboard } = phone.page
  const button = (name: string) => screen.getByRole('button', { name }).first()

  const login = { 手机号: PEOPLE.trader, 密码: DEMO_PASSWORD, 验证码: DEMO_CODE }
  for (const [field, text] of Object.entries(login)) {
    await tabTo(phone, screen.getByPlaceholder(`请输入${field}`))
    await keyboard.type(text)
  }
  await press(phone, screen.getByRole('checkbox'), 'Space')
  await press(phone, button('登录'))
  await press(phone, button(BUYING_FIRM.entName))
  await press(phone, button('采购订单'))
  const card = screen.locator('.list-card').nth(1)
  await press(phone, card)
  await phone.isAt('/pages/purchase/purchase-detail/purchase-detail')

  const entries = screen.getByRole('menuitem')
  await press(phone, button('操作'))
  await expect(entries.first()).toBeFocused()
  await keyboard.press('ArrowUp')
  await expect(entries.last()).toBeFocused()
  await keyboard.press('Escape')
  await expect(entries).toHaveCount(0)
  await expect(button('操作')).toBeFocused()

  await keyboard.press('Enter')
  await press(phone, entries.getByText('修改状态'))
  const sheet = screen.getByRole('dialog')
  await expect(sheet).toBeFocused()
  // Back, forward, back: after each press one focused element must lie inside the sheet, so the
  // focus cannot have slipped to the page behind it.
  for (const key of ['Shift+Tab', 'Tab', 'Shift+Tab']) {
    await keyboard.press(key)
    await expect(sheet.locator(':focus')).toHaveCount(1)
  }
  await keyboard.press('Escape')
  await expect(sheet).toHaveCount(0)
  await expect(button('操作')).toBeFocused()

  await press(phone, button('返回'))
  await expect(card).toBeFocused()
})

test('with a mouse, a picture is zoomed, moved and closed as by finger', async ({ phoneOf }) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/payapproval/index')
  const { mouse } = phone.page
  await phone.attach()
  await phone.settle()
  await phone.screen.locator('.file-tile').tap()
  const picture = phone.page.locator('.van-image-preview__image')
  await expect(picture.locator('img')).toBeVisible()

  // The double click scales the picture to 2, still centred. Dragging from 195 to 255 then moves
  // it by 60, the fifth number of the matrix.
  await mouse.dblclick(195, 422)
  await expect(picture).toHaveCSS('transform', /^matrix\(2, 0, 0, 2, 0,/)
  await mouse.down()
  await mouse.move(255, 422, { steps: 4 })
  await mouse.up()
  await expect(picture).toHaveCSS('transform', /^matrix\(2, 0, 0, 2, 60,/)
  await mouse.click(195, 422)
  await expect(picture).toBeHidden()
})

const RECORD = '.list-card h2'

/** A page, and what is tapped on it, one after another. Each stop is looked at. */
const TOURS: [route: string, ...taps: string[]][] = [
  ['index/new_index'],
  ['login/login'],
  ['works/works'],
  ['my/my'],
  ['msg/conversation', '.message-row'],
  ['purchase/purchase-add/purchase-add', 'text=请选择供应商'],
  ['purchase/purchase-list/purchase-list', RECORD, 'button:has-text("操作")'],
  ['purchaseplan/purchaseplan-list', 'button:text-is("筛选")'],
  ['contract/contract-list/contract-sales-list', RECORD],
  ['express/express-list/express-list', RECORD],
  ['salesstatement/statement-list', RECORD],
  ['expense/index'],
  ['my/settings/settings/settings', 'text=账户注销'],
]

test('on a narrow phone, pages have contrast, sound roles and room for a finger', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/', { viewport: { width: 320, height: 640 } })
  const { page, screen } = phone
  // Signs of a page still on its way: the loading layer, a paged list with neither rows nor its
  // empty notice, and an entering transition, whose passing colours would spoil the contrast
  // check.
  const unsettled = page.locator(
    '.full-loading, .paged-list:not(:has(.paged-row, .no-data)), [class*="-enter-"]',
  )

  async function look(stop: string) {
    await expect(screen.locator('main > *').first()).toBeAttached()
    await expect(unsettled).toHaveCount(0)
    // Soft, so a stop with faults is reported under its name and the tour goes on.
    expect.soft(await faultsOf(page), stop).toEqual([])
  }

  for (const [route, ...taps] of TOURS) {
    await page.goto(`/pages/${route}`)
    await look(route)
    for (const target of taps) {
      // The tap must change this text before the next look, or the old page could be examined
      // twice.
      const front = await phone.front.textContent()
      await screen.locator(target).first().tap()
      await expect(phone.front).not.toHaveText(front!)
      await look(`${route} after ${target}`)
    }
  }
})

test('the field that one types into stays in sight above the keyboard of a small phone', async ({
  phoneOf,
}) => {
  const viewport = { width: 320, height: 460 }
  const phone = await phoneOf(PEOPLE.trader, '/pages/goods/goodssku/goodssku', { viewport })
  await phone.tap('螺纹钢')
  const field = phone.front.getByPlaceholder('Q253')
  await field.tap()
  // Android's keyboard takes its room from the page, which is held across here.
  await phone.page.setViewportSize({ width: 568, height: 120 })
  await expect(field).toBeInViewport({ ratio: 1 })

  await phone.page.setViewportSize(viewport)
  for (const left of [200, 120]) {
    // An iPhone's covers the page, and leaves its size alone.
    await phone.page.evaluate((height) => {
      // The height is read-only, so an own property hides it; `configurable` lets the second round
      // define it again. No real resize happens, hence the event sent by hand.
      Object.defineProperty(visualViewport, 'height', { value: height, configurable: true })
      visualViewport!.dispatchEvent(new Event('resize'))
    }, left)
    await expect(field).toBeInViewport({ ratio: 1 })
  }
})
