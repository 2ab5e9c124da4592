import { expect, it } from 'vitest'
import { toggled } from './ticks'

it.each([
  ['南 东', ['南', '东']],
  ['东 南 不限', ['不限']],
  ['不限 东', ['东']],
  ['东 东', []],
])('ticks %s', (taps, ticked) => {
  expect(taps.split(' ').reduce<string[]>((all, tap) => toggled(all, tap, '不限'), [])).toEqual(ticked)
})
