import type { Locator } from '@playwright/test'
import { PARTNERS } from '@server/service/partners/seed'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'

const FORM = '/pages/customer/customer-add/customer-add'
const DETAIL = '/pages/customer/customer-detail/customer-detail'

/**
 * Taps twice within 0.2 s by the phone's clock. The second tap reaches the app only once it has
 * followed the first, to the page `leadsTo` where one is named.
 */
async function doubleTap(phone: Phone, target: Locator, leadsTo?: string) {
  await phone.settle()
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await target.boundingBox())!
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
  const browser = await phone.page.context().newCDPSession(phone.page)
  const touch = (type: 'touchStart' | 'touchEnd', timestamp: number) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      timestamp,
      touchPoints: type === 'touchStart' ? touchPoints : [],
    })

  const start = Date.now() / 1000
  for (const time of [start, start + 0.2]) {
    await touch('touchStart', time)
    await touch('touchEnd', time)
    if (leadsTo) await phone.isAt(leadsTo)
    await phone.settle()
  }
}

test('of a double tap only the first tap counts where it has changed what lies under the finger', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/maillist/customer-list')
  const button = (name: string) => phone.screen.getByRole('button', { name, exact: true })
  const back = button('返回')

  await doubleTap(phone, phone.screen.getByText(PARTNERS.customerWithChoices), DETAIL)
  await doubleTap(phone, phone.screen.getByText('修改信息'), FORM)
  await doubleTap(phone, back, DETAIL)
  await phone.tap('修改信息')
  await phone.isAt(FORM)

  // The next row takes the place of one that is deleted, and its button that of the former.
  const accounts = phone.screen.getByLabel('删除银行信息')
  await doubleTap(phone, accounts.first())
  await expect(accounts).toHaveCount(1)
  // What stays what it was takes every tap.
  await doubleTap(phone, button('银行信息'))
  await expect(accounts).toHaveCount(3)

  await phone.tap('公司地址', phone.screen)
  for (const [region, next] of [
    ['江苏省', '请选择城市'],
    ['苏州市', '请选择区县'],
  ]) {
    await doubleTap(phone, phone.screen.locator('.sheet-body').getByText(region))
    await phone.sees(next)
  }
})
