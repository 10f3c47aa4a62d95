import { resolve } from 'node:path'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vite'
import { compress } from './tools/compress-plugin.ts'
import { icons } from './tools/icon-plugin.ts'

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
  build: { reportCompressedSize: false },
})
