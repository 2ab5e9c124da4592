/*
 * Layers test options over the Vite config, whose changes therefore reach tests.
 */
import { mergeConfig } from 'vitest/config'
import vite from './vite.config'

/**
 * Arrays are concatenated in the merge, not replaced.
 */
export default mergeConfig(vite, {
  test: { environment: 'node', include: ['src/**/*.test.ts', 'server/**/*.test.ts'], restoreMocks: true },
})
