// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { settings } from '@/settings'
import { asList, asRecord, fromJson, mediaOf, textOf } from './untrustedRecord'

it('reads records from pages and addresses, and drops harmful values', () => {
  const record = asRecord(fromJson('{"title":"讨论","size":3,"more":{"a":1},"video":"javascript:alert(1)"}'))
  expect(['title', 'size', 'more', 'none'].map((name) => textOf(record, name))).toEqual(['讨论', '3', '', ''])
  expect(mediaOf(record, 'video')).toBe('')
  expect(mediaOf({ video: 'https://v.example/a.mp4' }, 'video')).toBe('https://v.example/a.mp4')
  for (const broken of ['{broken', '[object Object]', undefined, null, '1', '[1]'])
    expect(asRecord(fromJson(broken))).toEqual({})
  expect(asList(fromJson('{"no":"list"}'))).toEqual([])
})

it('shows pictures from the image host, wherever that is', () => {
  settings.httpImage = 'https://api.example.com/oss/'
  expect(mediaOf({ cover: '/oss/a.svg' }, 'cover')).toBe('https://api.example.com/oss/a.svg')
})
