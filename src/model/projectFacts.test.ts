import { expect, it } from 'vitest'
import {
  entriesOf,
  formatDay,
  formatHX,
  formatUnitPrice,
  getDistance,
  heightClass,
  liftsText,
  parkingRatio,
  periodText,
  priceRange,
  withoutQuestionMark,
  yesOrNo,
} from './projectFacts'

const STILL = '?x-oss-process=video/snapshot,t_1000,f_jpg,w_200,m_fast,ar_auto'

it.each([
  [
    ['a', '', 'b'],
    ['a', 'b'],
  ],
  ['地铁、学区,公园', ['地铁', '学区', '公园']],
  ['["会所","食堂"]', ['会所', '食堂']],
  ['[broken', []],
  [`1/a.mp4${STILL},1/b.mp4${STILL}`, [`1/a.mp4${STILL}`, `1/b.mp4${STILL}`]],
  [undefined, []],
])('reads the entries of %j', (stored, entries) => expect(entriesOf(stored)).toEqual(entries))

it('reads yes and no in the values of both forms', () => {
  const read = [1, '1', '是', 0, '0', '否', '', null, '待定'].map((stored) => yesOrNo(stored, 'y', 'n'))
  expect(read).toEqual(['y', 'y', 'y', 'n', 'n', 'n', '', '', ''])
})

it.each([
  ['2024-03-01 00:00:00', '2024-03-16 04:00:00', 5],
  ['2024-03-01 00:00:00', '2024-03-10 15:00:00', 1],
  ['2024-03-11 00:00:00', '2024-03-16 00:00:00', -1],
  ['2024-03-01 00:00:00', '2024-03-10 11:59:00', -2],
])('counts the days of an activity from %s to %s', (active_start, active_end, days) =>
  expect(formatDay({ active_start, active_end }, new Date(2024, 2, 10, 12).getTime())).toBe(days),
)

it('calculates a project’s figures', () => {
  expect(getDistance({ lat: '24', lng: 118 }, { lat: 25, lng: '118' })).toBe(111.3195)
  expect([formatUnitPrice(300, 100), formatUnitPrice(250.5, 89)]).toEqual(['30000元/㎡', '28146.07元/㎡'])
  expect(formatHX([{ HXMC: '3-2-2' }, { HXMC: '10-1-1' }, { HXMC: '3-1-1' }, {}])).toBe('3室/10室')
  expect(periodText('2024-03-01 09~2024-03-31 18')).toBe('03.01至03.31')
  expect([priceRange([180, undefined, '320', '']), priceRange([undefined])]).toEqual(['320-180', ''])
  expect([parkingRatio({ DSCWS: 0, DXCWS: '50' }, 100), parkingRatio({ DSCWS: 5 }, 0)]).toEqual(['1:0.50', ''])
  expect([3, 9, 10].map(heightClass)).toEqual(['低层', '中层', '高层'])
  expect(['能贷款吗？?', '几楼？有电梯。', '？？'].map(withoutQuestionMark)).toEqual(['能贷款吗', '几楼？有电梯', ''])
  expect(['2-4', '二梯四户'].map(liftsText)).toEqual(['2梯4户', '二梯四户'])
})
