import { expect, it } from 'vitest'
import { isIdentityNumber, withCheckCharacter } from './identityNumber'

it.each([
  ['11010519491231002X', true],
  ['11010519491231002x', true],
  ['110105194912310021', false],
  ['11010519491231002', false],
  ['110105491231002', false],
  [withCheckCharacter('35020320000229001'), true],
  [withCheckCharacter('35020319000229001'), false],
  [withCheckCharacter('35020320991201001'), false],
])('takes %s: %s', (text, valid) => expect(isIdentityNumber(text)).toBe(valid))
