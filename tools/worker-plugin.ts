import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join, sep } from 'node:path'
import { build, type BuildOptions, type Plugin } from 'vite'

/** The entry page, all code, and the app's own pictures. */
const KEPT = /^(index\.html|assets\/.+\.(m?js|css)|static\/(?!demo\/).+\.svg)$/

function appFiles(dir: string) {
  const hashOf = (name: string) =>
    createHash('sha1')
      .update(readFileSync(join(dir, name)))
      .digest('hex')
      .slice(0, 8)
  const entryPage = readFileSync(join(dir, 'index.html'), 'utf8')
  return (
    readdirSync(dir, { recursive: true, encoding: 'utf8' })
      .map((name) => name.replaceAll(sep, '/'))
      .filter((name) => KEPT.test(name))
      .sort()
      // They are kept in this order. Where the first screen's code is, all is (`codeIsKept`).
      .sort((a, b) => Number(entryPage.includes(a)) - Number(entryPage.includes(b)))
      // A built asset has its content's hash in its name.
      .map((name) => ({
        url: `/${name}`,
        revision: name.startsWith('assets/') ? null : hashOf(name),
      }))
  )
}

/** Builds the service worker after the app, with the list of the files that it keeps. */
export function serviceWorker(): Plugin {
  let target: BuildOptions['target']
  return {
    name: 'kestrine:service-worker',
    configResolved: ({ build }) => void (target = build.target),
    async writeBundle({ dir = 'dist' }) {
      await build({
        configFile: false,
        publicDir: false,
        logLevel: 'warn',
        define: { APP_FILES: JSON.stringify(appFiles(dir)) },
        build: {
          target,
          outDir: dir,
          emptyOutDir: false,
          license: { fileName: 'service-worker-licenses.md' },
          rolldownOptions: {
            input: 'src/kit/service-worker.ts',
            output: { format: 'iife', entryFileNames: 'service-worker.js' },
          },
        },
      })
    },
  }
}
