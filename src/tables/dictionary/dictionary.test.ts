/*
 * Checks the dictionary as pages import it: the number of lists, unique values, the lookup of
 * labels, the room lists and what may be changed. The tests share one dictionary object, and the
 * last one replaces its `projectList` without restoring it, so a test that needs the empty list
 * must run before.
 */
import { expect, it } from 'vitest'
import dictionary, { getRoomDicts, selectDictLabel } from '.'
import { roomLists } from './room'

it('has 43 customer lists and 33 room lists without repeated values', () => {
  // The default export also holds two functions, which the filter drops. The 43 include the empty
  // `projectList`.
  const lists = Object.values(dictionary).filter((list) => Array.isArray(list))
  expect([lists.length, Object.keys(roomLists).length]).toEqual([43, 33])
  for (const list of [...lists, ...Object.values(roomLists)]) {
    // Compares the first column only. Entries in `children` may repeat, as the second column of a
    // nested list does.
    expect(new Set(list.map(({ value }) => value)).size).toBe(list.length)
  }
})

// The lookup is case-sensitive, turns the number 2000 into "2000", and ignores `children`: 老客户
// lies in the second column of `entrustList`, so its label is empty.
it.each([
  ['QX', 'G', '管理员'],
  ['QX', 'g', ''],
  ['QX', undefined, ''],
  ['entrustList', '老客户', ''],
  ['totalPriceList', 2000, '2000万以上'],
  ['rentListXZL', '20000-30000', '20000-30000元/月'],
  ['monovalentListSP', '1-90', '1-90元/㎡/月'],
] as const)('finds in %s for %s the label "%s"', (key, value, label) => {
  expect(selectDictLabel(dictionary[key], value)).toBe(label)
})

it('answers room lists from their own group', async () => {
  // The customers' list begins with 不限, which the room list lacks. The remaining eight directions
  // must agree.
  expect((await getRoomDicts('towardList')).map(({ name }) => name)).toEqual(
    dictionary.towardList.slice(1).map(({ name }) => name),
  )
  // Both groups have an `entrustList`, but only the customers' one has 网络端口. The lengths 3 and 4
  // show which one was read.
  expect(await getRoomDicts('entrustList')).toHaveLength(3)
  expect(dictionary.entrustList).toHaveLength(4)

  const layouts = await getRoomDicts('unitTypeList')
  const leaves = layouts.flatMap(({ children = [] }) => children).flatMap(({ children = [] }) => children)
  // Seven numbers of 室, each with eight of 厅 and eight of 卫 (0 to 7): 7 × 8 × 8 = 448.
  expect([layouts.length, leaves.length]).toEqual([7, 448])
  // Every object inherits `constructor`, so a plain lookup would return a function instead of an
  // empty list.
  expect(await getRoomDicts('constructor' as 'towardList')).toEqual([])
})

it('lets only the list of communities be replaced', () => {
  expect(dictionary.projectList).toEqual([])
  dictionary.projectList = [{ name: '阳光花园', value: '阳光花园' }]
  expect(dictionary.projectList).toHaveLength(1)
  // Adding to a frozen array throws a TypeError.
  expect(() => (dictionary.sex as object[]).push({})).toThrow()
})
