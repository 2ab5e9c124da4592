import { expect, it } from 'vitest'
import { changesOf, changesToSend, listToSend } from './changesOf'

it('takes what a form makes of a stored value for no change', () => {
  const stored: Record<string, unknown> = { area: 90, floor: 2 }
  expect(changesOf({ area: '90', reason: '', tags: [], floor: '' }, stored)).toEqual({ floor: '' })
})

it('sends a field again that was sent without an answer and is put back', () => {
  const before = { name: '', score: 2 }
  expect(changesToSend({ name: '黄太太', score: 2 }, before)).toEqual({ name: '黄太太' })
  expect(changesToSend({ name: '', score: 3 }, before)).toEqual({ name: '', score: 3 })
})

it('keeps what others have added to a list and removed from it', () => {
  expect(listToSend(['a', 'own'], ['a', 'b', 'c'], ['b', 'c', 'new'])).toEqual(['new', 'own'])
  expect(listToSend(['a', 'own'], ['a'], ['a', 'own', 'new'])).toEqual(['a', 'own', 'new'])
})
