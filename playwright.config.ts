import { defineConfig } from '@playwright/test'
import { availableParallelism } from 'node:os'
import './server/clock'
import type { Fixtures } from './tests/app'
import { findChromium, phone, launchArguments } from './tests/chromium'
import { stayOnOneProcessor } from './tests/processor'

const workers = Math.min(8, availableParallelism())
stayOnOneProcessor(workers)

export default defineConfig<Fixtures>({
  testDir: 'tests',
  testMatch: '[!.]*.e2e.ts',
  globalSetup: './tests/globalSetup.ts',
  fullyParallel: true,
  workers,
  forbidOnly: Boolean(process.env.CI),
  retries: process.env.CI ? 1 : 0,
  timeout: 120_000,
  expect: { timeout: 15_000 },
  reporter: [['list']],
  projects: [
    { name: 'local' },
    // Some journeys also with a back end that knows the interface alone.
    { name: 'plain', grep: /@plain/, use: { program: 'tests/plainBackEnd.ts' } },
  ],
  use: {
    ...phone,
    actionTimeout: 20_000,
    launchOptions: { ...findChromium(), args: launchArguments },
  },
})
