// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { flag, listOf, media, number, oneOf, optional, shape, text } from './query'

const read = shape({
  id: text,
  count: number,
  on: flag,
  tab: oneOf(1, 2),
  from: optional(text),
  ids: listOf(number),
  who: shape({ name: text, picture: media }),
})

it('reads a link and a passed record in the same way', () => {
  const expected = { id: '7', count: 3, on: true, tab: 2, from: 'a', ids: [1, 2], who: { name: '陈', picture: '' } }
  expect(read({ id: 7, count: 3, on: true, tab: 2, from: 'a', ids: [1, 2], who: { name: '陈' } })).toEqual(expected)
  expect(read({ id: '7', count: '3', on: '1', tab: '2', from: 'a', ids: '[1,2]', who: '{"name":"陈"}' })).toEqual(
    expected,
  )
})

it.each([{}, { id: {}, count: 'x', on: 'false', tab: 9, from: '', ids: '{', who: { picture: 'javascript:1' } }])(
  'gives harmless values for %o',
  (query) =>
    expect(read(query)).toEqual({ id: '', count: 0, on: false, tab: 1, ids: [], who: { name: '', picture: '' } }),
)
