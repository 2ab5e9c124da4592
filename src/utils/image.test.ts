import { afterEach, expect, it } from 'vitest'
import { settings } from '@/settings'
import { formatImage, formatImages } from './image'

const own = settings.httpImage
afterEach(() => void (settings.httpImage = own))

it('finds sample pictures if the back end is on another host', () => {
  settings.httpImage = 'https://api.example.com/oss/'
  expect(['seed/f2.svg', '/oss/seed/f2.svg', '/static/a.svg'].map(formatImage)).toEqual([
    'https://api.example.com/oss/seed/f2.svg',
    'https://api.example.com/oss/seed/f2.svg',
    '/static/a.svg',
  ])
  expect(formatImages('<p>/oss/<img loading="lazy" src="/oss/a.svg"></p>')).toBe(
    '<p>/oss/<img loading="lazy" src="https://api.example.com/oss/a.svg"></p>',
  )
})
