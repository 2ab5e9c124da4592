import { expect, it } from 'vitest'
import { lightRow } from './lightRow'

const keys = (count: number) => Array.from({ length: count }, (_, at) => `1000002/room/${1_800_000_000_000 + at}.jpeg`)

it('keeps a row of ordinary size as it is', () => {
  const row = { answer: { content: '长'.repeat(10_000), cover: keys(20) }, SNT: keys(100).join('|-=-|') }
  expect(lightRow(row)).toBe(row)
})

it('shortens the texts and lists of a large row, but keeps addresses whole and polls complete', () => {
  const address = `https://example.com/a.jpg?signature=${'a'.repeat(400)}`
  const option = Array.from({ length: 50 }, (_, count) => ({ title: '选'.repeat(300), count }))
  const large = {
    id: 7,
    title: `https://example.com/ ${'长'.repeat(20_000)}`,
    cover: [address, ...keys(99)],
    files: keys(99).join('|-=-|'),
  }
  const { vote_info, files, ...row } = lightRow({ ...large, vote_info: { option }, circle: null })
  expect(row).toEqual({
    id: 7,
    title: `https://example.com/ ${'长'.repeat(179)}`,
    cover: [address, ...keys(9)],
    circle: null,
  })
  expect(files).toBe(keys(files.split('|-=-|').length).join('|-=-|'))
  expect(vote_info.option.map(({ count }) => count)).toEqual(option.map(({ count }) => count))
})
