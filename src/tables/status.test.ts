/*
 * Checks that the formatters give labels for known codes and an empty text for others.
 */
import { expect, it } from 'vitest'
import { formatContractStatus, formatContractType, formatStatus, offMarket } from './status'

it('labels codes in the form of numbers and texts, and nothing else', () => {
  expect([5, '5', 0, 8].map(formatStatus)).toEqual(['已上架', '已上架', '提交', '已删除'])
  // 'constructor' exists on every plain object, so a lookup without the own-key check would find
  // it.
  expect([2, null, undefined, '', 'constructor'].map(formatStatus)).toEqual(['', '', '', '', ''])
  expect([1, '2', 3].map(formatContractType)).toEqual(['买卖', '租赁', ''])
  expect([1, '2', 3, 4].map(formatContractStatus)).toEqual(['已签约', '已成交', '已失效', ''])
  expect([5, 6, 7, 8].map(offMarket)).toEqual(['', '已下架', '已成交', ''])
})
