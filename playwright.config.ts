import { defineConfig } from '@playwright/test'
import { PHONE, browserOptions } from './tests/support/browser'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.road.ts',
  globalSetup: ['./tests/support/check-build.ts', './tests/support/global-setup.ts'],
  fullyParallel: true,
  workers: '75%',
  forbidOnly: !!process.env.CI,
  // A road that fails on a busy machine and then passes is listed as flaky.
  retries: process.env.CI ? 1 : 0,
  timeout: 240_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    ...PHONE,
    launchOptions: browserOptions(),
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
  },
})
