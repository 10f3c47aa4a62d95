import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from '@playwright/test'

/** The app takes two taps at one place for one double tap, unless so much time lies between them. */
const DOUBLE_TAP_MS = 400
const SAME_PLACE_PX = 30

const lastTaps = new WeakMap<Page, number>()

const notePlaces = () =>
  window.addEventListener(
    'pointerdown',
    ({ x, y }) => Object.assign(window, { tapped: { x, y } }),
    true,
  )

/** Whether the middle of the target, which is at rest, is where the finger was last. */
async function isWhereTapped(target: Locator) {
  const { x, y, width, height } = (await target.boundingBox())!
  const tapped = await target.page().evaluate(() => (window as { tapped?: DOMPoint }).tapped)
  const [across, down] = [x + width / 2, y + height / 2]
  return !tapped || Math.hypot(across - tapped.x, down - tapped.y) < SAME_PLACE_PX
}

let taught = false

/** Makes every locator tap as people do, who look before they tap again at the same place. */
export function tapLikePeople(page: Page) {
  page.addInitScript(notePlaces)
  if (taught) return
  taught = true
  const allLocators: Locator = Object.getPrototypeOf(page.locator('body'))
  const { tap } = allLocators
  allLocators.tap = async function (this: Locator, options) {
    const due = (lastTaps.get(this.page()) ?? 0) + DOUBLE_TAP_MS
    if (due > Date.now()) {
      // Scrolls to the target, and waits until it is at rest.
      await tap.call(this, { ...options, trial: true })
      if (await isWhereTapped(this)) await pause(due - Date.now())
    }
    await tap.call(this, options)
    lastTaps.set(this.page(), Date.now())
  }
}
