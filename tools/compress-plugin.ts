/*
 * Once a build is written, puts a gzip and a Brotli copy beside each script, stylesheet and SVG,
 * in subfolders too, and leaves the originals.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { brotliCompressSync, constants, gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }

/** Compresses the built files once, so that the server never has to. */
export function compress(): Plugin {
  return {
    name: 'kestrine:compress',
    writeBundle({ dir = 'dist' }) {
      const names = readdirSync(dir, { recursive: true, encoding: 'utf8' })
      // The pattern is tied to the name's end, so `app.js.gz` from an earlier run isn't compressed
      // again.
      for (const name of names.filter((name) => /\.(m?js|css|svg)$/.test(name))) {
        const file = join(dir, name)
        const content = readFileSync(file)
        writeFileSync(`${file}.gz`, gzipSync(content, { level: 9 }))
        writeFileSync(`${file}.br`, brotliCompressSync(content, BROTLI))
      }
    },
  }
}
