// Files that take seconds to make from the server's sources, and that many tests need. Each is
// made once and kept under a name that changes whenever the file would.
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { join } from 'node:path'
import { hashSources } from '../../tools/build-mark-plugin'

/** Two folders deep, because the server's script looks for the built app at "../../dist". */
const CACHE = '.cache/test-builds'
const KEPT_MS = 3_600_000

let sourcesHash: string | undefined

/** The demo records are dated back from now, so the hour and the time zone count too. */
function fingerprint() {
  sourcesHash ??= hashSources(['server', 'common'])
  const hourAndZone = new Date().toString().replace(/:\d\d:\d\d/, '')
  return createHash('sha256').update(sourcesHash).update(hourAndZone).digest('hex')
}

function clearOld() {
  for (const name of readdirSync(CACHE)) {
    const madeAt = statSync(join(CACHE, name), { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (madeAt < Date.now() - KEPT_MS) rmSync(join(CACHE, name), { recursive: true, force: true })
  }
}

/**
 * The path of the cached file `name`. If it is missing, the script `maker` writes it to the path
 * that it is given, in a process of its own, where no test has mocked anything.
 */
export function cachedFile(name: string, maker: string) {
  const file = join(CACHE, `${fingerprint()}-${name}`)
  if (existsSync(file)) return file

  mkdirSync(CACHE, { recursive: true })
  clearOld()
  // Made aside and then moved, so that no other worker finds it half written.
  const folder = mkdtempSync(join(CACHE, 'making-'))
  execFileSync(process.execPath, ['--import', 'tsx', maker, join(folder, name)])
  renameSync(join(folder, name), file)
  rmSync(folder, { recursive: true })
  return file
}
