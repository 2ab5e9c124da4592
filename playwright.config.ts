import { defineConfig } from '@playwright/test'
import { findChromium, phone } from './tests/chromium'

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.e2e.ts',
  globalSetup: './tests/globalSetup.ts',
  fullyParallel: true,
  workers: 6,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 1 : 0,
  timeout: 120_000,
  expect: { timeout: 15_000 },
  reporter: [['list']],
  use: {
    ...phone,
    actionTimeout: 20_000,
    launchOptions: { executablePath: findChromium() },
  },
})
