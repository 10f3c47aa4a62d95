import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { BrowserContextOptions } from '@playwright/test'
import '../../server/time-zone'

export const PHONE = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  // That of the server, or "today" would differ between the two.
  timezoneId: Intl.DateTimeFormat().resolvedOptions().timeZone,
  // Both cost every road time; `AS_SHIPPED` turns them on for those that are about them.
  reducedMotion: 'reduce',
  serviceWorkers: 'block',
} satisfies BrowserContextOptions

export const AS_SHIPPED: BrowserContextOptions = {
  reducedMotion: 'no-preference',
  serviceWorkers: 'allow',
}

function onPath(...names: string[]) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync)
}

/** The Chromium named by CHROMIUM_PATH, or the first on the PATH. */
export const findChromium = () =>
  process.env.CHROMIUM_PATH || onPath('chromium', 'chromium-browser', 'google-chrome')

/** Chromium without its own windows and bars: it opens a page with a quarter of the work. */
export const findShell = () => process.env.CHROMIUM_PATH || onPath('chromium-headless-shell')

/**
 * Only the `whole` browser installs apps and shows notifications. Without a Chromium of the
 * machine's own, Playwright takes the one that it downloaded.
 */
export const browserOptions = ({ whole = false } = {}) => ({
  executablePath: (!whole && findShell()) || findChromium(),
  channel: whole ? 'chromium' : undefined,
  args: ['--disable-quic'],
})
