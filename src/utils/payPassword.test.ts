import { expect, it } from 'vitest'
import { isSequence, maskButLast } from './payPassword'

it.each([
  ['123456', true],
  ['654321', true],
  ['789012', true],
  ['121212', true],
  ['112345', false],
  ['123457', false],
  ['135790', false],
])('calls %s a sequence: %s', (digits, sequence) => expect(isSequence(digits)).toBe(sequence))

it.each([
  ['林', '林'],
  ['林安', '*安'],
  ['欧阳安宁', '***宁'],
])('masks %s as %s', (name, masked) => expect(maskButLast(name)).toBe(masked))
