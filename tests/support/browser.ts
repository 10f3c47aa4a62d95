import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

export const PHONE = {
  viewport: { width: 390, height: 844 },
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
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
