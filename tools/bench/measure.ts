import type { Browser, Locator, Page } from '@playwright/test'
import { PEOPLE } from '@server/service/account/seed'
import { AS_SHIPPED } from '../../tests/support/browser'
import { Phone } from '../../tests/support/phone'
import type { TestServer } from '../../tests/support/server'

export interface Figure {
  name: string
  value: number
  unit: string
  atMost?: number
}

interface Bench {
  browser: Browser
  server: TestServer
}

/** What a file in measures/ exports. Each gets a freshly seeded server of its own. */
export type Measure = (bench: Bench) => Promise<Figure[]>

export const middleOf = (readings: number[]) =>
  [...readings].sort((a, b) => a - b)[Math.floor(readings.length / 2)]

/** The middle one of several readings, taken one after another. */
export async function median(runs: number, read: () => Promise<number>) {
  const readings: number[] = []
  while (readings.length < runs) readings.push(await read())
  return middleOf(readings)
}

export async function millisecondsOf(work: () => Promise<unknown>) {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** Makes the page's processor that of a modest phone. */
export async function slowDown(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

/** Milliseconds from a tap on `target` to the first painted frame that holds each of `selectors`. */
export const tapToFrames = (target: Locator, ...selectors: string[]) =>
  target.evaluate(async (element: HTMLElement, selectors) => {
    const start = performance.now()
    element.click()
    const times = []
    for (const selector of selectors) {
      do await new Promise(requestAnimationFrame)
      while (!document.querySelector(selector))
      // The frame is laid out and painted before the next task runs.
      await new Promise((resolve) => setTimeout(resolve))
      times.push(performance.now() - start)
    }
    return times
  }, selectors)

/** The trader's phone, started afresh and at rest on a tab; on the home page where none is named. */
export async function phoneAtRest({ browser, server }: Bench, tab?: string) {
  const phone = await Phone.start(browser, server, PEOPLE.trader, '/', AS_SHIPPED)
  if (tab) await phone.tab(tab)
  // The service worker is installed last, when all the code has been fetched.
  await phone.page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  return phone
}
