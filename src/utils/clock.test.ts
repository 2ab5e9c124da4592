import { afterEach, expect, test, vi } from 'vitest'
import { clock } from './clock'
import { readTime } from './dates'
import { yearAfter } from './formatDate'

afterEach(() => vi.unstubAllEnvs())

test.each(['UTC', 'Asia/Shanghai', 'America/New_York', 'Pacific/Auckland'])(
  'times are in China’s time zone on a phone in %s',
  (zone) => {
    vi.stubEnv('TZ', zone)
    const eight = Date.UTC(2026, 2, 1, 0)
    for (const text of ['2026-03-01 08:00:00', '2026-03-01 08:00', '2026-03-01T00:00:00Z', '2026-02-28T19:00:00-05:00'])
      expect(readTime(text)).toBe(eight)
    for (const text of ['2026-03-01', '2026-03']) expect(readTime(text)).toBe(eight - 8 * 3_600_000)
    for (const text of ['', 'soon', '2026-13-01 08:00:00']) expect(readTime(text)).toBeNaN()

    expect(clock(eight).format('YYYY-MM-DD HH:mm')).toBe('2026-03-01 08:00')
    expect(clock('2026-07-31 23:30:00').add(1, 'month').format('MM-DD HH:mm')).toBe('08-31 23:30')
    expect(clock('2026-07-01 07:59:00').startOf('month').valueOf()).toBe(readTime('2026-07-01'))
    expect(clock('2026-07-02 00:10:00').isSame(clock('2026-07-01 23:50:00'), 'day')).toBe(false)
    expect(clock(yearAfter('2024-02-29 10:00:00')).format('YYYY-MM-DD HH:mm')).toBe('2025-03-01 10:00')
  },
)
