import { defineConfig, mergeConfig } from 'vitest/config'
import './server/time-zone.ts'
import app from './vite.config.ts'

const knowsWebStorage = process.allowedNodeEnvironmentFlags.has('--webstorage')

export default mergeConfig(
  app,
  defineConfig({
    // Vant as one file loads faster than as its hundreds of modules.
    resolve: { alias: [{ find: /^vant(\/es)?$/, replacement: 'vant/lib/vant.cjs.js' }] },
    test: {
      testTimeout: 20_000,
      projects: [
        {
          extends: true,
          test: {
            name: 'app',
            include: ['{src,common}/**/*.test.ts'],
            environment: 'happy-dom',
            // From version 25 on, Node has an empty `localStorage` that would hide the browser's.
            execArgv: knowsWebStorage ? ['--no-webstorage'] : [],
            // Vant's styles import CSS, which Node can't load.
            server: { deps: { inline: [/vant\/es\/[\w-]+\/style/] } },
          },
        },
        {
          extends: true,
          test: {
            name: 'server',
            include: ['{server,tests}/**/*.test.ts'],
            // They mock no modules, so one load of the service does for many files.
            isolate: false,
            globalSetup: 'tests/support/global-setup.ts',
          },
        },
      ],
    },
  }),
)
