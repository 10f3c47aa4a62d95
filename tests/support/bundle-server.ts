// Bundles the server with its packages into the one file that its argument names.
import { basename, dirname } from 'node:path'
import { build } from 'vite'

const file = process.argv[2]

await build({
  configFile: false,
  publicDir: false,
  logLevel: 'warn',
  resolve: { tsconfigPaths: true },
  ssr: { noExternal: true, external: ['better-sqlite3'] },
  build: {
    ssr: 'server/main.ts',
    outDir: dirname(file),
    rolldownOptions: { output: { entryFileNames: basename(file) } },
  },
})
