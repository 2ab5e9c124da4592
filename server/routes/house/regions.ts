import * as common from '../../../src/api/public'
import type { Region } from '../../../src/model/region'
import { divisions, type Division } from '../../../src/tables/regions/divisions'
import { answer } from '../../answers'
import { ok } from '../../lists'

/** Cities whose listings carry a listing code. */
export const needsListingCode = (city?: string) => city === '厦门市'

/** Puts the province and the city of the sample content first: region pickers without a value start there. */
const inOrder = (regions: Region[]) => {
  const isFirst = ({ title }: Region) => Number(['福建省', '厦门市'].includes(title))
  return regions.toSorted((a, b) => isFirst(b) - isFirst(a))
}

function region({ code, name, units }: Division, level: number): Region {
  // A city without districts gets one with the city's name: region pickers need a province, a city and a district.
  const below = level === 2 && !units.length ? [{ code: String(Number(code) + 1), name, units }] : units
  return {
    id: Number(code),
    title: name,
    short_title: name.replace(/(?<=..)(市|[城地]区)$/, ''),
    ...(level === 2 && { property_number: needsListingCode(name) ? 1 : 0 }),
    ...(level < 3 && { children: inOrder(below.map((unit) => region(unit, level + 1))) }),
  }
}

const tree = inOrder(divisions.map((division) => region(division, 1)))
const below = (regions: Region[]) => regions.flatMap(({ children }) => children ?? [])
const cities = below(tree)
const levels = [tree, cities, below(cities)]
const byId = new Map(levels.flat().map((one) => [String(one.id), one]))
const alone = ({ children: _, ...rest }: Region): Region => rest

answer(common.getProvince, (ask) => {
  const [id, level] = [ask.text('id'), ask.number('level')]
  if (id) return ok((byId.get(id)?.children ?? []).map(alone))
  return ok(level ? (levels[level - 1] ?? []).map(alone) : tree)
})
