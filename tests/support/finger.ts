import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from '@playwright/test'

/** The app takes two taps at one place for one double tap, unless so much time lies between them. */
const DOUBLE_TAP_MS = 400

const lastTaps = new WeakMap<Page, number>()

const notePlaces = () =>
  window.addEventListener(
    'pointerdown',
    ({ x, y }) => Object.assign(window, { tapped: { x, y } }),
    true,
  )

/** Whether an element is where the finger was last, or may yet come there. */
function isUnderFinger(element: Element) {
  const SAME_PLACE_PX = 30
  const { tapped } = window as { tapped?: DOMPoint }
  // A page that opened before it could be told to note its taps may have been tapped anywhere.
  if (!tapped) return true
  const { x, y, width, height } = element.getBoundingClientRect()
  const [across, down] = [x + width / 2, y + height / 2]
  const isInSight = across > 0 && across < innerWidth && down > 0 && down < innerHeight
  const moves = document
    .getAnimations()
    .some(({ effect }) => (effect as KeyframeEffect).target?.contains(element))
  return !isInSight || moves || Math.hypot(across - tapped.x, down - tapped.y) < SAME_PLACE_PX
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
    if (due > performance.now() && (await this.evaluate(isUnderFinger))) {
      await pause(due - performance.now())
    }
    await tap.call(this, options)
    lastTaps.set(this.page(), performance.now())
  }
}
