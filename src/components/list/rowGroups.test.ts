/*
 * Checks that groups keep their keys between calls, and that rows come out complete and in order.
 * The function from `rowGroups` remembers its last result, so the order of the calls within a test
 * matters.
 */
import { expect, test } from 'vitest'
import { rowGroups } from './rowGroups'

const numbers = (from: number, to: number) => Array.from({ length: to - from }, (_, at) => from + at)

test('rows keep their group when other rows are added or removed', () => {
  const part = rowGroups((row: number) => row)
  // Maps each row to the key of its group.
  const where = (rows: number[]) => new Map(part(rows).flatMap(({ key, rows }) => rows.map(({ row }) => [row, key])))

  const first = where(numbers(0, 20))
  const grown = where(numbers(0, 30))
  const thinned = where(numbers(0, 30).filter((row) => row !== 3))
  const led = where([99, ...numbers(0, 30)])
  for (const row of numbers(0, 20)) expect(grown.get(row)).toBe(first.get(row))
  // Starts at 4 because row 3 was removed.
  for (const row of numbers(4, 30)) expect([thinned.get(row), led.get(row)]).toEqual([grown.get(row), grown.get(row)])
})

test('every row appears once, in order, under a unique key', () => {
  const part = rowGroups((row: number) => row)
  // Fills the memory first, so that the reversed rows meet existing groups and 50 is new.
  part(numbers(0, 30))
  const turned = numbers(0, 30).toReversed()
  const groups = part([...turned, 50])
  expect(groups.flatMap(({ rows }) => rows.map(({ row }) => row))).toEqual([...turned, 50])
  expect(groups.flatMap(({ rows }) => rows.map(({ index }) => index))).toEqual(numbers(0, 31))
  expect(new Set(groups.map(({ key }) => key)).size).toBe(groups.length)
})
