import { resolve } from 'node:path'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { compress } from './tools/compress-plugin.ts'
import { icons } from './tools/icon-plugin.ts'

/**
 * Left alone, a page would arrive as dozens of tiny files. So: one file for the first screen, one
 * for the machines that all other pages share, and one for each page. The HTML cleaner
 * is heavy and rarely needed, so it stays with the pages that use it.
 */
const groups = [
  { name: 'first-screen', test: /src\/(main\.ts|pages\/index\/new_index\.vue)/, priority: 2 },
  {
    name: 'machines',
    test: /(src\/(components|composables|api|utils)|common|vant\/es)\/(?!files\/RichText|html)/,
    priority: 1,
  },
]

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    components({ resolvers: [VantResolver()], dts: 'src/components.d.ts', syncMode: 'overwrite' }),
    icons(),
    compress(),
  ],
  resolve: {
    alias: { '@': resolve('src'), '@common': resolve('common'), '@server': resolve('server') },
  },
  cacheDir: '.cache/vite',
  build: {
    reportCompressedSize: false,
    rolldownOptions: { output: { codeSplitting: { groups } }, checks: { bundlerTimings: false } },
  },
})
