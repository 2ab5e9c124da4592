import { expect, it } from 'vitest'
import { formatContractType, formatStatus } from './status'

it('labels codes in the form of numbers and texts, and nothing else', () => {
  expect([5, '5', 0, 8].map(formatStatus)).toEqual(['已上架', '已上架', '提交', '已删除'])
  expect([2, null, undefined, '', 'constructor'].map(formatStatus)).toEqual(['', '', '', '', ''])
  expect([1, '2', 3].map(formatContractType)).toEqual(['买卖', '租赁', ''])
})
