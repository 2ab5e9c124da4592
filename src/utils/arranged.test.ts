import { expect, it } from 'vitest'
import { arranged } from './arranged'

it.each([
  ['nothing is done here', 'abc', 'abc', 'cb', 'cb'],
  ['each takes one out', 'ab', 'abc', 'bc', 'b'],
  ['one is added at the end, another taken out', 'abd', 'ab', 'b', 'bd'],
  ['both add', 'abd', 'ab', 'abc', 'abcd'],
  ['both add the same', 'abd', 'ab', 'dab', 'dab'],
  ['moved here, taken out and added there', 'cab', 'abc', 'acd', 'cad'],
  ['what is added is moved up', 'dab', 'ab', 'ab', 'dab'],
  ['sent again without an answer', 'ba', 'abc', 'ba', 'ba'],
])('%s', (_, mine, before, now, result) => {
  expect(arranged([...mine], [...before], [...now]).join('')).toBe(result)
})
