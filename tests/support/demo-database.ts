import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { join } from 'node:path'

const CACHE = '.cache/demo-databases'
const KEPT_MS = 3_600_000

/** Differs as soon as seeding would give another result: with the code, the hour or the zone. */
function fingerprint() {
  const hash = createHash('sha256').update(new Date().toString().replace(/:\d\d:\d\d/, ''))
  const sources = ['server', 'common'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => join(folder, name)),
  )
  for (const file of sources.filter((name) => /(?<!\.test)\.ts$/.test(name)).sort()) {
    hash.update(file).update(readFileSync(file))
  }
  return hash.update(readFileSync('package-lock.json')).digest('hex')
}

function clearOld() {
  for (const name of readdirSync(CACHE)) {
    const madeAt = statSync(join(CACHE, name), { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (madeAt < Date.now() - KEPT_MS) rmSync(join(CACHE, name), { recursive: true, force: true })
  }
}

/** The file of a freshly seeded database. Its own process makes it, which no test has mocked. */
function demoDatabase() {
  const file = join(CACHE, `${fingerprint()}.db`)
  if (existsSync(file)) return file

  mkdirSync(CACHE, { recursive: true })
  clearOld()
  const folder = mkdtempSync(join(CACHE, 'making-'))
  const made = join(folder, 'kestrine.db')
  execFileSync(process.execPath, ['--import', 'tsx', 'tests/support/seed.ts', made])
  renameSync(made, file)
  rmSync(folder, { recursive: true })
  return file
}

/** The server as one script, which starts in a third of the time that its many sources take. */
export async function serverScript() {
  // Two folders deep, like the source that looks for the built app at "../../dist".
  const file = join(CACHE, `${fingerprint()}.js`)
  if (existsSync(file)) return file

  const { build } = await import('vite')
  mkdirSync(CACHE, { recursive: true })
  const outDir = mkdtempSync(join(CACHE, 'making-'))
  await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    resolve: { tsconfigPaths: true },
    build: { ssr: 'server/main.ts', outDir },
  })
  renameSync(join(outDir, 'main.js'), file)
  rmSync(outDir, { recursive: true })
  return file
}

/** Puts a copy of the demo database into a data folder, and answers its file. */
export function copyDemoDatabase(dataDir: string) {
  const file = join(dataDir, 'kestrine.db')
  copyFileSync(demoDatabase(), file)
  return file
}

/** The test runners' global set-up: seeds before their workers would all begin to. */
export default async function prepare() {
  demoDatabase()
  await serverScript()
}
