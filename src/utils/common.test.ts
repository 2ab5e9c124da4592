import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { settings } from '@/settings'
import { aes_decrypt, aes_encrypt } from './aes_endecrypt'
import { chatTime } from './chatTime'
import { checkPhone, filterPhoneNumber, getDaysBetween, random, timeDiffDay, timediff } from './common'
import { formatImage } from './image'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 6, 17, 12, 0, 0) }))
afterEach(() => void vi.useRealTimers())

const ago = (minutes: number) => Date.now() - minutes * 60000

it('checks mobile numbers, and counts the days between dates', () => {
  expect(['13805926618', '1380592661', '12805926618', '138059266180'].map(checkPhone)).toEqual([
    true,
    false,
    false,
    false,
  ])
  expect([filterPhoneNumber(13805926618), filterPhoneNumber('12805926618')]).toEqual(['138****6618', ''])
  expect(getDaysBetween('2026-07-01 00:00:00', '2026-07-02 12:00:00')).toBe(1.5)
  expect([5 * 60, 49 * 60, -49 * 60].map((minutes) => timeDiffDay(ago(minutes)))).toEqual([1, 2, 2])
  expect([5, 120, 3 * 1440 + 7].map((minutes) => timediff(ago(minutes)))).toEqual(['5分', '2小时0分', '3天0小时7分'])
})

it('encrypts fields in the same form as the server', () => {
  settings.fieldKey = '1234567890123456'
  const hex = aes_encrypt({ t: 'organ_add', p: '邀请' })
  expect(hex).toMatch(/^([\da-f]{32})+$/)
  expect(hex).toBe(aes_encrypt('{"t":"organ_add","p":"邀请"}'))
  expect(aes_decrypt(hex.toUpperCase())).toBe('{"t":"organ_add","p":"邀请"}')
  expect(aes_encrypt('')).toHaveLength(32)
  for (const broken of ['zz', hex.slice(2), '00'.repeat(16)]) expect(() => aes_decrypt(broken)).toThrow()
})

it('writes message times for a conversation list', () => {
  const cases: [time: string, shown: string][] = [
    ['2026-07-17 09:05:00', '09:05'],
    ['2026-07-16 09:05:00', '昨天09:05'],
    ['2026-07-15 09:05:00', '前天09:05'],
    ['2026-07-13 21:30:00', '星期一21:30'],
    ['2026-07-01 08:00:00', '07-01 08:00'],
    ['2025-12-31 08:00:00', '2025-12-31 08:00'],
    ['2026-07-17 09:05', ''],
    ['2026-02-31 09:05:00', ''],
  ]
  for (const [time, shown] of cases) expect(chatTime.toFriendlyTime(time)).toBe(shown)
})

it('turns object keys into addresses, and leaves addresses unchanged', () => {
  for (const key of ['1/a.jpg', 'files/http-guide.png', 'http-guide.png'])
    expect(formatImage(key)).toBe(settings.httpImage + key)
  expect(['https://x/a.jpg', '/oss/1/a.jpg', undefined].map(formatImage)).toEqual([
    'https://x/a.jpg',
    '/oss/1/a.jpg',
    '',
  ])
})

it('draws random names, with a default only for what is left out', () => {
  expect(random()).toMatch(/^Qvo[\da-zA-Z]{7}$/)
  expect(random('', 0)).toBe('')
})
