import { deepFreeze } from '../copy'
import type { AreaCity, AreaProvince } from '../types'
import { type Division, divisions } from './divisions'

const cityNames: Partial<Record<string, string>> = { 重庆城区: '重庆市', 重庆郊县: '省直辖县' }

const area = ({ code, name }: Division) => ({ id: Number(code) * 1000, name: cityNames[name] ?? name })
const city = (unit: Division): AreaCity => ({ ...area(unit), districts: unit.units.map(area) })
const isDirect = ({ code }: Division) => code.slice(2, 4) === '90'

function cities({ code, name, units }: Division): AreaCity[] {
  // 北京, 天津 and 上海 have a single city each, which gets the province's code and name.
  if (units.length === 1) return [city({ ...units[0], code, name })]
  const direct = units.filter(isDirect)
  if (direct.length < 2) return units.map(city)
  const grouping = { code: `${code.slice(0, 2)}9000`, name: name.endsWith('自治区') ? '自治区直辖县' : '省直辖县' }
  return [...units.filter((unit) => !isDirect(unit)), { ...grouping, units: direct }].map(city)
}

const mainland = divisions.filter(({ code }) => code < '710000')
const first = mainland.filter(({ name }) => name === '湖北省')

/** The ids aren't unique: 北京市 as a province and as a city has the same. */
export const areaList = deepFreeze<AreaProvince[]>(
  [...new Set([...first, ...mainland])].map((province) => ({ ...area(province), cities: cities(province) })),
)
