import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const INPUTS = ['src', 'common', 'public', 'tools', 'index.html', 'vite.config.ts']
const MARK = '.built-from'

/** Tests, guides and generated types never change what is built. */
const LEFT_OUT = /\.(test|road|d)\.ts$|\.md$/

const filesAt = (path: string) =>
  statSync(path).isFile()
    ? [path]
    : readdirSync(path, { recursive: true, withFileTypes: true })
        .filter((entry) => entry.isFile() && !LEFT_OUT.test(entry.name))
        .map((entry) => join(entry.parentPath, entry.name))
        .sort()

/** A hash of all that goes into what is built from these files and folders. */
export function hashSources(paths: string[]) {
  const hash = createHash('sha256')
  for (const file of [...paths, 'package-lock.json'].flatMap(filesAt)) {
    hash.update(file).update(readFileSync(file))
  }
  return hash.digest('hex')
}

/** Whether `dist` holds what a build would make now. */
export function isBuilt(dir = 'dist') {
  const mark = join(dir, MARK)
  return existsSync(mark) && readFileSync(mark, 'utf8') === hashSources(INPUTS)
}

/** Notes in a finished build what it was made from. */
export function buildMark(): Plugin {
  let sources: string
  return {
    name: 'kestrine:build-mark',
    apply: 'build',
    buildStart: () => void (sources = hashSources(INPUTS)),
    writeBundle: {
      order: 'post',
      sequential: true,
      handler: ({ dir = 'dist' }) => writeFileSync(join(dir, MARK), sources),
    },
  }
}
