import { expect, it } from 'vitest'
import { changesToSend } from './changesOf'

it('sends a field again that was sent without an answer and is put back', () => {
  const stored = { name: '黄先生', score: 2 }
  const before = { ...stored }
  expect(changesToSend({ ...stored, name: '黄太太' }, before)).toEqual({ name: '黄太太' })
  expect(changesToSend({ name: '黄先生', score: 3 }, before)).toEqual({ name: '黄先生', score: 3 })
})
