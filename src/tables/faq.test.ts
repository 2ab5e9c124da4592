/*
 * Tests the similarity score, the choice of a help category by that score's module neighbour
 * `categoryFor`, and the wording of the help and agreements against the app's sources. The last
 * test reads files by relative paths, so it must run from the project's root.
 */
import { readdirSync, readFileSync } from 'node:fs'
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

it('finds the best category, and the first one if none fits', () => {
  const found = ['怎么加入圈子', '支付费用', 'zzz'].map((text) => tabList[categoryFor(text)]!.name)
  expect(found).toEqual(['关于圈子', '关于费用', '关于平台'])
})

it('mentions only things that exist in the app, in the help and in the agreements', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))
  // Paths containing "faq" are left out, since otherwise the help texts would confirm their own
  // names.
  const shown = files.filter((file) => !file.includes('faq')).map((file) => readFileSync(`src/${file}`, 'utf8'))
  const app = shown.join('')
  const texts = tabList.flatMap(({ problem }) => problem.map(({ value }) => value))
  texts.push(readFileSync('server/samples/agreements.txt', 'utf8').replace(/避免使用.+/, ''))
  // Takes the names between “ ” or 《 》 and splits them at hyphens, so each step of a path through
  // the app is looked up by itself.
  const names = texts.flatMap((text) => [...text.matchAll(/[“《](.+?)[”》]/g)].flatMap(([, name]) => name!.split('-')))
  expect(names.filter((name) => !app.includes(name) && !['看房费', '诚意金'].includes(name))).toEqual([])
})
