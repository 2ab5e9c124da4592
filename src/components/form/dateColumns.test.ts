/*
 * Checks that the wheels stay within the two bounds and that a wanted number off its wheel moves
 * to the nearest one.
 */
import { expect, it } from 'vitest'
import { dateColumns } from './dateColumns'

// [2030, 12] becomes [2025, 3]: the year is cut to 2025, so the months end at 3.
it.each([
  ['a short month', [2024, 2, 31], [2024, 2, 29], '2023-2025 1-12 1-29'],
  ['the lower bound', [2023, 1, 1, 0, 0], [2023, 11, 20, 9, 30], '2023-2025 11-12 20-30 9-23 30-59'],
  ['the hour after it', [2023, 11, 20, 10, 0], [2023, 11, 20, 10, 0], '2023-2025 11-12 20-30 9-23 0-59'],
  ['the upper bound', [2030, 12], [2025, 3], '2023-2025 1-3'],
])('offers only real moments within the bounds: %s', (_, wanted, parts, ranges) => {
  const found = dateColumns(wanted, '2023-11-20 09:30', '2025-03-05 18:00')
  expect(found.parts).toEqual(parts)
  expect(found.columns.map((wheel) => `${wheel[0]}-${wheel.at(-1)}`).join(' ')).toBe(ranges)
})
