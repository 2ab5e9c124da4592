import { expect, test } from 'vitest'
import { cut, lengthOf, numberOf, phoneIn, phoneOf } from './written'

test.each([
  ['138 0013 8000', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['0086 13800138000', '13800138000'],
  ['８６１３８００１３８０００', '13800138000'],
  ['\u202d138\u00a00013\u20118000\u202c', '13800138000'],
  ['138.0013.8000', '13800138000'],
  ['0592-555 1234', '0592-555 1234'],
  ['8613-1234', '8613-1234'],
  ['1380013800', '1380013800'],
])('the phone number in "%s" is "%s"', (typed, phone) => expect(phoneOf(typed)).toBe(phone))

test.each([
  ['3栋1502 138 0013 8000', '13800138000'],
  ['业主 138 0013 8000 租客 139 1234 5678', '13800138000'],
  ['+86138-00138000转2', '13800138000'],
  ['张先生1380013 8000', '13800138000'],
  ['订单202613800138000', undefined],
  ['0755 8888 8888', undefined],
])('the mobile number in "%s" is "%s"', (typed, phone) => expect(phoneIn(typed)).toBe(phone))

test.each<[unknown, number]>([
  ['１２．５', 12.5],
  ['12。5', 12.5],
  [' 300 ', 300],
  [7, 7],
  ['', NaN],
  ['abc', NaN],
  ['1234567890123456789012', NaN],
])('%o is the number %d', (typed, number) => expect(numberOf(typed)).toBe(number))

test('counts an emoji once, and never cuts one in two', () => {
  expect(lengthOf('好😀')).toBe(2)
  expect(cut('好😀👨‍👩‍👧吧', 2)).toBe('好😀')
  expect(cut('好😀👨‍👩‍👧吧', 5)).toBe('好😀')
  expect(cut('好😀👨‍👩‍👧吧', 7)).toBe('好😀👨‍👩‍👧')
  expect(cut('好👍🏽吧', 2)).toBe('好')
  expect(cut('🇨🇳🇫🇷好', 3)).toBe('🇨🇳')
})
