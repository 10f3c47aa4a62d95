import { setTimeout as pause } from 'node:timers/promises'
import {
  expect,
  type Browser,
  type BrowserContextOptions,
  type Locator,
  type Page,
  type Request,
} from '@playwright/test'
import { PHONE } from './browser'
import { tapLikePeople } from './finger'
import { SAMPLES, type Sample } from './samples'
import type { TestServer } from './server'

/** What a page waits for before it opens or fills: code, styles and the service's replies. */
const AWAITED = ['script', 'stylesheet', 'fetch', 'xhr']

/** A road may hold a reply or the clock on purpose, so the wait for a page at rest has an end. */
const PATIENCE_MS = 3000

/** The last is told of foreign HTML while it is cleaned; nothing of it runs. */
const EXPECTED_ERRORS = /Failed to load resource|WebSocket|inline event handler/

/** One person's phone, used as they would use it: by what they see on the page on top. */
export class Phone {
  /** Script errors; a road that leaves any fails. */
  readonly errors: string[] = []
  private readonly running = new Set<Request>()

  private constructor(readonly page: Page) {
    tapLikePeople(page)
    page.on('pageerror', (error) => this.errors.push(error.stack ?? error.message))
    page.on('console', (line) => {
      const isOurs = line.type() === 'error' && !EXPECTED_ERRORS.test(line.text())
      if (isOurs) this.errors.push(line.text())
    })
    page.on('request', (call) => {
      // What a reload cuts off is never reported as ended.
      if (call.isNavigationRequest() && !call.frame().parentFrame()) this.running.clear()
      if (AWAITED.includes(call.resourceType())) this.running.add(call)
    })
    page.on('requestfinished', (call) => this.running.delete(call))
    page.on('requestfailed', (call) => this.running.delete(call))
  }

  /** A phone with the app open at `route`; logged in where a demo person is named. */
  static async start(
    browser: Browser,
    server: Pick<TestServer, 'url' | 'tokenOf'>,
    person?: string,
    route = '/',
    options?: BrowserContextOptions,
  ) {
    const localStorage = person
      ? [{ name: 'Dozor-Token', value: await server.tokenOf(person) }]
      : []
    const context = await browser.newContext({
      ...PHONE,
      ...options,
      baseURL: server.url,
      storageState: { cookies: [], origins: [{ origin: server.url, localStorage }] },
    })
    const phone = new Phone(await context.newPage())
    await phone.page.goto(route)
    return phone
  }

  /** Another window of the same browser, which shares the stored login. */
  async openWindow(route: string) {
    const other = new Phone(await this.page.context().newPage())
    await other.page.goto(route)
    return other
  }

  /** The page on top, with its sheets. */
  get screen(): Locator {
    return this.page.locator('.page:not(.covered)')
  }

  /** What a finger can reach: the open dialog or sheet, or else the page on top. */
  get front(): Locator {
    const popups = '.van-popup:not(.van-toast, .van-notify, [class*="-leave-"]):visible'
    return this.screen.or(this.page.locator(popups)).last()
  }

  /** The cards of the list on top that hold this text. */
  card(text: string): Locator {
    return this.screen.locator('.list-card', { hasText: text })
  }

  /**
   * Lets the last step have its effect, as a person would. Without that, a busy machine finds the
   * next thing to tap on the page that is just being covered, or in rows that are being replaced.
   */
  async settle() {
    const until = Date.now() + PATIENCE_MS
    const nextFrame = () => this.page.evaluate(() => new Promise(requestAnimationFrame))
    // The second quiet frame shows that what arrived has asked for nothing further.
    for (let quietFrames = 0; quietFrames < 2 && Date.now() < until;) {
      await Promise.race([nextFrame().catch(() => {}), pause(PATIENCE_MS, 0, { ref: false })])
      quietFrames = this.running.size ? 0 : quietFrames + 1
    }
  }

  /** Taps the thing with exactly this text. */
  async tap(text: string | RegExp, within = this.front) {
    await this.settle()
    await within.getByText(text, { exact: true }).filter({ visible: true }).first().tap()
  }

  /** Types into the field with this placeholder or label. */
  async type(field: string, text: string, within = this.front) {
    await this.settle()
    const exact = { exact: true }
    await within
      .getByPlaceholder(field, exact)
      .or(within.getByLabel(field, exact))
      .first()
      .fill(text)
  }

  /** Taps the region field with this label, and chooses province, city and district. */
  async chooseRegion(label: string, ...names: string[]) {
    await this.tap(label, this.screen)
    for (const name of names) await this.tap(name, this.screen.locator('.sheet-body'))
    await this.sees(names.join('-'))
  }

  /** Taps what opens the phone's file chooser, and chooses these files there. */
  async choose(opener: Locator, ...files: Sample[]) {
    const [chooser] = await Promise.all([this.page.waitForEvent('filechooser'), opener.tap()])
    await chooser.setFiles(files)
  }

  /** Adds a file to the first attachment field in reach, and waits until it is uploaded. */
  async attach(file = SAMPLES.picture, within = this.front) {
    await this.settle()
    const tiles = this.screen.locator('.file-tile')
    const before = await tiles.count()
    await within.getByRole('button', { name: '添加附件' }).first().tap()
    await this.choose(this.screen.getByRole('button', { name: /^选择文件/ }), file)
    await expect(tiles).toHaveCount(before + 1)
  }

  /** `leaving` also what was typed on the page, where there is anything. */
  async back({ leaving = false } = {}) {
    await this.settle()
    const route = await this.screen.getAttribute('data-route')
    await this.screen.getByRole('button', { name: '返回' }).tap()
    if (leaving) {
      const leave = this.page.getByRole('dialog').getByText('离开', { exact: true })
      await leave.or(this.page.locator(`.page:not(.covered, [data-route="${route}"])`)).waitFor()
      if (await leave.isVisible()) await leave.tap()
    }
    await expect(this.screen).not.toHaveAttribute('data-route', route!)
  }

  async tab(label: string) {
    await this.settle()
    await this.screen.locator('.tab-bar').getByText(label).tap()
  }

  /** Sends the app to the background, or brings it back. */
  async setHidden(hidden: boolean) {
    await this.page.evaluate((value) => {
      Object.defineProperty(document, 'hidden', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  }

  async whileOffline(steps: () => Promise<void>) {
    await this.page.context().setOffline(true)
    await steps()
    await this.page.context().setOffline(false)
  }

  async isAt(route: string) {
    await expect(this.screen).toHaveAttribute('data-route', route)
  }

  async sees(...texts: (string | RegExp)[]) {
    for (const text of texts) await expect(this.screen).toContainText(text)
  }

  /** Waits for a toast or the message bar, which a screen reader must read aloud. */
  async isTold(text: string | RegExp) {
    const notices = this.page.getByRole('alert')
    await expect(notices.filter({ hasText: text, visible: true }).first()).toBeVisible()
  }
}
