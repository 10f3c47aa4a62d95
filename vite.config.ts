import { resolve } from 'node:path'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { buildMark } from './tools/build-mark-plugin.ts'
import { compress } from './tools/compress-plugin.ts'
import { formerAssets } from './tools/former-assets-plugin.ts'
import { icons } from './tools/icon-plugin.ts'
import { serviceWorker } from './tools/worker-plugin.ts'

/** Names a file after the folder below `parent` that its modules come from. */
const perFolder = (parent: string, priority: number) => ({
  name: (id: string) => new RegExp(`src/(${parent}/[^/]+)/`).exec(id)?.[1].replace('/', '-'),
  priority,
})

/**
 * Left alone, the app would arrive as a thousand tiny files. So: one file for the first screen, one
 * for the machines that all other pages share, and one for each feature and each area of pages.
 * All of these are fetched while the app is idle, so a heavy library is imported only at its use.
 */
const groups = [
  { name: 'first-screen', test: /src\/(main\.ts|pages\/index\/new_index\.vue)/, priority: 4 },
  {
    name: 'machines',
    test: /(src\/(components|composables|api|utils)|(?<!pages\/)common|vant\/es)\/(?!files\/RichText|html)/,
    priority: 3,
  },
  perFolder('features', 2),
  perFolder('pages', 1),
]

/**
 * The oldest browsers that run the app; README.md promises them. What is newer is refused: by `lib`
 * of tsconfig.json in the language, and by eslint.config.js in the browser.
 */
const OLDEST_ENGINES = ['chrome98', 'safari16']

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    components({ resolvers: [VantResolver()], dts: 'src/components.d.ts', syncMode: 'overwrite' }),
    icons(),
    formerAssets(),
    compress(),
    serviceWorker(),
    buildMark(),
  ],
  resolve: {
    alias: { '@': resolve('src'), '@common': resolve('common'), '@server': resolve('server') },
  },
  cacheDir: '.cache/vite',
  build: {
    target: OLDEST_ENGINES,
    // MIT and Apache ask for their texts wherever the code goes.
    license: { fileName: 'licenses.md' },
    reportCompressedSize: false,
    rolldownOptions: { output: { codeSplitting: { groups } }, checks: { bundlerTimings: false } },
  },
})
