/*
 * Checks both tables that are derived from the division text, and the joining of names. The
 * expected counts and ids depend on that text, so a change to the divisions has to be followed
 * here.
 */
import { expect, it } from 'vitest'
import { areaList } from './areaTree'
import { city, district, province } from './codeTable'
import { regionText } from './text'

it('builds the area tree', () => {
  const cities = areaList.flatMap((node) => node.cities)
  const named = (name: string) => cities.filter((node) => node.name === name)
  // 31 provinces here against 34 in the code table, because the area tree leaves out codes from
  // 710000 on.
  expect([areaList.length, cities.length, cities.flatMap((node) => node.districts).length]).toEqual([31, 342, 2847])

  expect(areaList[0]).toMatchObject({ id: 420000000, name: '湖北省' })
  expect(areaList[0].cities[0]).toMatchObject({ id: 420100000, name: '武汉市' })
  expect(areaList[0].cities[0].districts).toHaveLength(13)
  expect(areaList[0].cities[0].districts[0].name).toBe('江岸区')
  // 湖北省 is moved to the front, so only the rest is in order. `toSorted` compares as text, which
  // works because all these ids have nine digits.
  expect(areaList.slice(1).map(({ id }) => id)).toEqual(
    areaList
      .slice(1)
      .map(({ id }) => id)
      .toSorted(),
  )

  expect(named('北京市')).toEqual([expect.objectContaining({ id: 110000000 })])
  expect(named('北京市')[0].districts).toHaveLength(16)
  expect(named('重庆市')[0].districts).toHaveLength(26)
  expect(named('省直辖县').map(({ id, districts }) => [id, districts.length])).toEqual([
    [429000000, 4],
    [469000000, 15],
    [500200000, 12],
  ])
  expect(named('自治区直辖县')[0].districts.at(-1)).toEqual({ id: 659011000, name: '新星市' })
  expect(cities.filter((node) => !node.districts.length).map(({ name }) => name)).toEqual([
    '济源市',
    '东莞市',
    '中山市',
    '儋州市',
    '嘉峪关市',
  ])
  // An id is the code times 1000, so dividing by 1e7 leaves the two digits of the province:
  // 420100000 gives 42.
  for (const { id, cities: under } of areaList) {
    for (const node of under.flatMap((unit) => [unit, ...unit.districts])) {
      expect(Math.floor(node.id / 1e7)).toBe(Math.floor(id / 1e7))
    }
  }
})

it('builds the code table', () => {
  const cities = Object.values(city).flat()
  expect([province.length, Object.keys(city).length, cities.length]).toEqual([34, 34, 370])
  expect(city['110000']).toEqual([{ id: 35, pcode: '110000', code: '110100', name: '北京城区' }])
  // Ids follow creation order: 1 to 34 are the provinces, 35 is 北京城区, and its 16 districts get 36
  // to 51. The next province's city and districts take 52 to 68, so the cities of 130000 start at
  // 69.
  expect(district['110100'].map(({ id }) => id)).toEqual(Array.from({ length: 16 }, (_, index) => 36 + index))
  expect(city['130000'].map(({ id }) => id)).toEqual(Array.from({ length: 11 }, (_, index) => 69 + index))
  // 新星市 (659011) would come last, but the code table leaves it out.
  expect(city['650000'].at(-1)).toMatchObject({ code: '659010', name: '胡杨河市' })
  expect(city['710000']).toEqual([])
  expect(city['810000']).toEqual([expect.objectContaining({ code: '810100', name: '香港城区' })])
  const ids = [...province, ...cities, ...Object.values(district).flat()].map(({ id }) => id)
  expect(new Set(ids).size).toBe(ids.length)
})

it('joins the names of a choice', () => {
  expect(regionText(['湖北省', '武汉市', '江岸区'])).toBe('湖北省-武汉市-江岸区')
  expect(regionText(['广东省', '东莞市', undefined])).toBe('广东省-东莞市')
})
