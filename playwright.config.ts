import { defineConfig } from '@playwright/test'
import { findChromium } from './tests/chromium'

const port = Number(process.env.TEST_PORT ?? 8090)

export default defineConfig({
  testDir: 'tests',
  testMatch: '*.e2e.ts',
  fullyParallel: true,
  workers: 6,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 1 : 0,
  timeout: 60_000,
  reporter: [['list']],
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 375, height: 812 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    launchOptions: { executablePath: findChromium() },
  },
  webServer: {
    command: 'node --import tsx server/index.ts',
    port,
    env: {
      PORT: String(port),
      QUORVI_TEST: '1',
      QUORVI_SMS_CODE: '123456',
      QUORVI_DIST: process.env.QUORVI_DIST ?? 'dist',
    },
  },
})
