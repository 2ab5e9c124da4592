import { deepFreeze } from '../copy'
import type { RegionRow } from '../types'
import { type Division, divisions } from './divisions'

let id = 0
const rows = (pcode: string, units: Division[]): RegionRow[] =>
  units.map(({ code, name }) => ({ id: ++id, pcode, code, name }))

const cities: Record<string, RegionRow[]> = {}
const districts: Record<string, RegionRow[]> = {}

export const province = deepFreeze(rows('100000', divisions))

for (const { code, units } of divisions) {
  // This table is older than the area tree and lacks 新星市.
  const listed = units.filter(({ name }) => name !== '新星市')
  cities[code] = rows(code, listed)
  for (const unit of listed) if (unit.units.length) districts[unit.code] = rows(unit.code, unit.units)
}

/** The cities of a province, by its code. */
export const city = deepFreeze(cities)
/** The districts of a city, by its code; a city without districts has no entry. */
export const district = deepFreeze(districts)
