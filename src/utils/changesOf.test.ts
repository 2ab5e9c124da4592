import { expect, it } from 'vitest'
import { changesOf, mergedList, merged } from './changesOf'

it('finds no change if a form only converts a stored value', () => {
  const stored: Record<string, unknown> = { area: 90, floor: 2 }
  expect(changesOf({ area: '90', reason: '', tags: [], floor: '' }, stored)).toEqual({ floor: '' })
})

it.each([
  ['nothing is done here', 'abc', 'abc', 'cb', 'cb'],
  ['each takes one out', 'ab', 'abc', 'bc', 'b'],
  ['one is added at the end, another taken out', 'abd', 'ab', 'b', 'bd'],
  ['both add', 'abd', 'ab', 'abc', 'abcd'],
  ['both add the same', 'abd', 'ab', 'dab', 'dab'],
  ['moved here, taken out and added there', 'cab', 'abc', 'acd', 'cad'],
  ['what is added is moved up', 'dab', 'ab', 'ab', 'dab'],
  ['sent again without an answer', 'ba', 'abc', 'ba', 'ba'],
])('merges two changes of one list: %s', (_, form, loaded, stored, result) => {
  expect(mergedList([...form], [...loaded], [...stored]).join('')).toBe(result)
})

it('sends the whole record with the user’s changes and the current values of all other fields', () => {
  const loaded: Record<string, unknown> = { name: '黄太太', score: 2, tags: ['急'], photos: ['a', 'b'] }
  const form: typeof loaded = { ...loaded, score: '3', tags: ['不急'], photos: ['b', 'own'], level: '' }
  const stored = { ...loaded, name: '黄女士', score: 1, tags: ['贵'], photos: ['a', 'b', 'new'], id: 7 }
  expect(merged({ stored, loaded, form }, ['photos'])).toEqual({
    id: 7,
    name: '黄女士',
    score: '3',
    tags: ['不急'],
    photos: ['b', 'new', 'own'],
    level: '',
  })
})
