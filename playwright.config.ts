import { defineConfig } from '@playwright/test'
import { PHONE, browserOptions } from './tests/support/browser'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.road.ts',
  globalSetup: './tests/support/demo-database.ts',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  timeout: 120_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    ...PHONE,
    launchOptions: browserOptions(),
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
  },
})
