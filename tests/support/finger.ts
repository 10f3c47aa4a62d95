import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from '@playwright/test'

/** The app takes two taps at one place for one double tap, unless so much time lies between them. */
const DOUBLE_TAP_MS = 400
const SAME_PLACE_PX = 30

const lastTaps = new WeakMap<Page, { x: number; y: number; time: number }>()

/** Scrolls there, as the tap itself would, and answers where it will land. */
async function placeOf(target: Locator) {
  await target.evaluate((element) => element.scrollIntoView({ block: 'nearest' }))
  const { x, y, width, height } = (await target.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

let taught = false

/** Makes every locator tap as people do, who look before they tap again at the same place. */
export function tapLikePeople(page: Page) {
  if (taught) return
  taught = true
  const allLocators: Locator = Object.getPrototypeOf(page.locator('body'))
  const { tap } = allLocators
  allLocators.tap = async function (this: Locator, options) {
    const last = lastTaps.get(this.page())
    await this.waitFor()
    const { x, y } = await placeOf(this)
    const isThere = last && Math.hypot(x - last.x, y - last.y) < SAME_PLACE_PX
    if (isThere) await pause(last.time + DOUBLE_TAP_MS - Date.now())
    await tap.call(this, options)
    lastTaps.set(this.page(), { x, y, time: Date.now() })
  }
}
