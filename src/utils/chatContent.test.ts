import { expect, it } from 'vitest'
import { chatFileAddress, shortName, sizeText, withEmoji, withLinks } from './chatContent'

it.each([
  ['看 https://a.cn/x?y=1&copy=1.', ['https://a.cn/x?y=1&copy=1']],
  ['www.a.cn/http, 或 http://b.cn', ['http://www.a.cn/http', 'http://b.cn']],
  ['<b> https://a.cn', []],
  ['javascript:alert(1)', []],
])('finds the links in %s, and loses no character', (text, links) => {
  const parts = withLinks(text)
  expect(parts.flatMap(({ link }) => link ?? [])).toEqual(links)
  expect(parts.map((part) => part.text).join('')).toBe(text)
})

it('shows only known codes as pictures', () =>
  expect(withEmoji('[[偷笑]好[别的]', { '[偷笑]': 'a.png' })).toEqual([
    { text: '[' },
    { text: '[偷笑]', emoji: 'a.png' },
    { text: '好' },
    { text: '[别的]' },
  ]))

it('describes a file, and loads it only from the image host', () => {
  expect([1023, 1024, 1536, 1048575, 1024 ** 3].map(sizeText)).toEqual(['1023B', '1KB', '1.5KB', '1023.9KB', 'err'])
  expect([29, 30].map((length) => shortName('x'.repeat(length)).length)).toEqual([29, 33])
  expect(chatFileAddress('https://evil.example/a.png')).toMatch(/^\/oss\//)
})
