import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { BrowserContextOptions } from '@playwright/test'

export const PHONE = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  // Both cost every road time; `AS_SHIPPED` turns them on for those that are about them.
  reducedMotion: 'reduce',
  serviceWorkers: 'block',
} satisfies BrowserContextOptions

export const AS_SHIPPED: BrowserContextOptions = {
  reducedMotion: 'no-preference',
  serviceWorkers: 'allow',
}

/** The Chromium named by CHROMIUM_PATH, or the first on the PATH. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const candidates = ['chromium', 'chromium-browser', 'google-chrome'].flatMap((name) =>
    folders.map((folder) => join(folder, name)),
  )
  return process.env.CHROMIUM_PATH || candidates.find(existsSync)
}

/** Without a Chromium of the machine's own, Playwright takes the one that it downloaded. */
export const browserOptions = () => ({ executablePath: findChromium(), args: ['--disable-quic'] })
