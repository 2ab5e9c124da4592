import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pages } from '../src/pages'
import { areas, visitsOf } from './visit'

test('every page has a file and a visit in tests/visits', async () => {
  const visited = new Set((await Promise.all(areas.map(visitsOf))).flat().map(({ path }) => path))
  const missing = pages.filter(({ path }) => !existsSync(`src/${path}.vue`) || !visited.has(path))
  expect(missing.map(({ path }) => path)).toEqual([])
})
