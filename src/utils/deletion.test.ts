import { expect, test } from 'vitest'
import { deletionDays, isDeletionDue } from './deletion'

const asked = '2024-03-01 08:30:00'
const HOUR = 3600000
const at = (hours: number) => new Date(2024, 2, 1, 8, 30).getTime() + hours * HOUR

test.each([
  [3, 6, false],
  [30, 5, false],
  [6 * 24 + 1, 0, false],
  [7 * 24, 0, true],
  // A phone whose clock is behind must not delete anything.
  [-400, 6, false],
])('%i hours after the request %i days are left', (hours, days, due) => {
  expect(deletionDays(asked, at(hours))).toBe(days)
  expect(isDeletionDue(asked, at(hours))).toBe(due)
})

test('an invalid time never deletes an account', () => {
  expect(deletionDays('soon', at(0))).toBeUndefined()
  expect(isDeletionDue('soon', at(9999))).toBe(false)
  expect(isDeletionDue(asked, NaN)).toBe(false)
})
