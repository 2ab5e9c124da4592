import { expect, test } from 'vitest'
import { placesAround } from './places'

test('a search by word finds landmarks of the whole city, but small places only nearby', () => {
  const search = (keywords: string) =>
    placesAround({ lng: 118.0932, lat: 24.4768 }, { radius: 50_000, keywords }).map(({ distance }) => distance)
  expect(Math.max(...search('地铁站'))).toBeGreaterThan(10_000)
  expect(Math.max(...search('医院'))).toBeLessThan(10_000)
})
