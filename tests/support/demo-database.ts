import { copyFileSync } from 'node:fs'
import { join } from 'node:path'
import { cachedFile } from './build-cache'

/** The file of a freshly seeded database. */
export const demoDatabase = () => cachedFile('kestrine.db', 'tests/support/seed.ts')

/** Puts a copy of the demo database into a data folder, and returns its file. */
export function copyDemoDatabase(dataDir: string) {
  const file = join(dataDir, 'kestrine.db')
  copyFileSync(demoDatabase(), file)
  return file
}
