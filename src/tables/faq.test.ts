import { expect, it } from 'vitest'
import { getSimilarity } from '@/utils/similarity'
import { categoryFor, tabList } from './faq'

it.each([
  ['abcd', 'bd', 50],
  ['ab', 'abcd', 50],
  ['aab', 'ab', 100],
  ['xy', 'ab', 0],
  ['', '', 0],
])('scores %s against %s', (name, query, score) => expect(getSimilarity(name, query)).toBe(score))

it('finds the category that fits, and the first one when none does', () => {
  const found = ['怎么加入圈子', '支付费用', 'zzz'].map((text) => tabList[categoryFor(text)]!.name)
  expect(found).toEqual(['关于圈子', '关于费用', '关于平台'])
})
