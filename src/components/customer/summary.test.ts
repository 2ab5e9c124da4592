import { expect, it } from 'vitest'
import type { Customer, Demand } from '@/model/customer'
import { followFact } from './summary'
import { demandSummary } from '@/model/demandSummary'

it.each([
  [{ FWLX: '住宅', XLZJ_ZONG: '500-800', MJ: '110-130', JS: '3居' }, '500-800万·110-130㎡·3居'],
  [{ FWLX: '住宅', XLZJ_ZU: '3000-5000', MJ: '50-70', JS: '2居' }, '3000-5000元/月·50-70㎡·2居'],
  [{ FWLX: '商铺', XLZJ_ZU: 10000, MJ: 50, SPLX: '' }, '10000元/月·50㎡'],
  [{ FWLX: '写字楼', XLZJ_ZONG: 900, LDXQ: '甲级' }, '900万·甲级'],
  [{ FWLX: '车位', XLZJ_ZONG: 20 }, ''],
])('sums up a demand: %j', (demand, text) => {
  expect(demandSummary(demand as unknown as Demand)).toBe(text)
})

it('tells the latest follow-up and whether there was a viewing', () => {
  const follow = [{ content: '首次沟通' }, { content: '想再看一套高层' }] as Customer['follow']
  expect(followFact({ follow })).toMatchObject({ value: '想再看一套高层', end: ' | 未带看' })
  expect(followFact({ follow: [], watch: [{}] })).toMatchObject({ value: '暂无跟进', end: ' | 已带看' })
})
