import { expect, test } from 'vitest'
import { readTime, timeLeft } from './dates'

test.each([
  ['2024-03-03 11:35:00', '2天 3小时'],
  ['2024-03-01 10:35:59', '2小时 5分钟 '],
  ['2024-03-01 08:31:59', '1分钟 '],
  ['2024-03-01 08:30:59', '59秒 '],
  ['2024-03-01 08:30:00', ''],
  ['2023-03-01 08:30:00', ''],
  ['', ''],
])('the time left until %s', (deadline, text) => expect(timeLeft(deadline, readTime('2024-03-01 08:30:00'))).toBe(text))
