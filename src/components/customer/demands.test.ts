import { expect, it } from 'vitest'
import type { Demand } from '@/model/customer'
import { demandFields, newDemand, offeredFields } from '@/tables/demandFields'
import { completionRate } from './completion'
import { demandSummary } from '@/model/demandSummary'

const filled = (GMLX: Demand['GMLX'], FWLX: Demand['FWLX'], keys: string): Demand => ({
  ...newDemand(GMLX, FWLX),
  ...Object.fromEntries(keys.split(' ').map((key) => [key, '1'])),
})
const buying = filled('买二手', '住宅', 'XLZJ_ZONG MJ JS SQ XQ')

it('rates how complete the demands are', () => {
  expect(completionRate([])).toBe(0)
  expect(completionRate([buying])).toBe(19)
  expect(completionRate([buying, filled('租赁', '住宅', 'XLZJ_ZU MJ JS QTXQ')])).toBe(21)
})

it.each([
  ['买二手', [20, 20, 12]],
  ['租赁', [20, 21, 13]],
  ['买新房', [19, 20, 12]],
] as const)('stays below 100 with everything filled: %s', (GMLX, counted) => {
  const all = demandFields.map(({ key }) => key).join(' ')
  const rates = (['住宅', '商铺', '写字楼'] as const).map((FWLX) => completionRate([filled(GMLX, FWLX, all)]))
  expect(rates).toEqual(counted.map((count) => Math.round((count * 100) / (count + 7))))
})

it.each([
  ['买二手', '住宅', false, 'GFMD XLZJ_ZONG MJ JS SQ XQ GZDD'],
  ['买二手', '住宅', true, 'GFMD XLZJ_ZONG SF YG FKFS MJ JS ZX CX LC LL SQ XQ GZDD YT GFZZ'],
  ['租赁', '住宅', true, 'XLZJ_ZU MJ JS ZX CX LC LL SQ XQ GZDD RZSJ ZQ QTXQ'],
  ['租赁', '写字楼', false, 'XLZJ_ZU XLDJ MJ SQ XQ GZDD'],
  ['买新房', '商铺', true, 'XLZJ_ZONG SF YG FKFS MJ ZX CX LC LL SQ XQ GZDD SPLX SPYT FSSS QTXQ'],
] as const)('offers the fields of %s %s, saved: %s', (GMLX, FWLX, saved, keys) => {
  expect(offeredFields(newDemand(GMLX, FWLX), saved).map(({ key }) => key)).toEqual(keys.split(' '))
})

it("keeps a home's empty parts on the older cards, not a shop's", () => {
  const bare = { units: false, keepEmpty: true }
  expect(demandSummary(filled('买二手', '住宅', 'XLZJ_ZONG MJ'), bare)).toBe('1·1·')
  expect(demandSummary(filled('租赁', '商铺', 'XLZJ_ZU MJ'), bare)).toBe('1·1')
})
