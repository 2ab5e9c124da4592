import { defineConfig } from '@playwright/test'
import './server/clock'
import './tests/sameDay'
import type { Fixtures } from './tests/app'
import { findChromium, phone, launchArguments } from './tests/chromium'
import { stayOnOneProcessor, usableProcessors } from './tests/processor'

const workers = Math.min(8, usableProcessors())
stayOnOneProcessor(workers)

export default defineConfig<Fixtures>({
  testDir: 'tests',
  testMatch: '[!.]*.e2e.ts',
  globalSetup: './tests/globalSetup.ts',
  fullyParallel: true,
  workers,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 1 : 0,
  // The limits are generous, since other programs may take half of the processors.
  timeout: 300_000,
  expect: { timeout: 30_000 },
  reporter: [['list']],
  projects: [
    { name: 'local' },
    // Some journeys also with a back end that knows the interface alone.
    { name: 'plain', grep: /@plain/, use: { program: 'tests/plainBackEnd.ts' } },
  ],
  use: {
    ...phone,
    actionTimeout: 30_000,
    launchOptions: { ...findChromium(), args: launchArguments },
  },
})
