import { copyFileSync, existsSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** The server looks here for code that `dist` no longer has (server/cloud/web-app.ts). */
const FORMER = '.cache/former-builds/assets'

/** The code of ten builds or more, some 50 MB. */
const FILES_KEPT = 3000

/** Puts a build's code aside, and drops the oldest. */
export function keepAssets(dir = 'dist') {
  const assets = join(dir, 'assets')
  if (!existsSync(assets)) return
  // The copies are dated now, however long ago the build was made.
  mkdirSync(FORMER, { recursive: true })
  // One by one: on Windows, `cpSync` ends the process where the path holds Chinese characters.
  for (const name of readdirSync(assets)) copyFileSync(join(assets, name), join(FORMER, name))
  const copies = readdirSync(FORMER).map((name) => {
    const file = join(FORMER, name)
    return { file, time: statSync(file).mtimeMs }
  })
  copies.sort((a, b) => b.time - a.time)
  for (const { file } of copies.slice(FILES_KEPT)) rmSync(file)
}

/**
 * Keeps the last build's code before Vite empties `dist`. An app that is still open fetches more of
 * its own version later, as when it shows its first PDF.
 */
export const formerAssets = (): Plugin => ({
  name: 'kestrine:former-assets',
  apply: 'build',
  buildStart() {
    try {
      keepAssets()
    } catch (error) {
      // As where `.cache` belongs to another user: the new version is built all the same.
      this.warn(`The last build's code cannot be kept: ${String(error)}`)
    }
  },
})
