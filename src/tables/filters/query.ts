import type { FilterMenu, FilterOption, GroupResult, Selection } from '../types'

type Value = string | number | null
type Report = Selection['indexs'][number] | undefined

/** A range is sent as "100_150". If one of its ends is missing, the whole range is ignored. */
function queryValue(value: GroupResult['value'] | undefined): Value {
  if (!Array.isArray(value)) return value ?? null
  return value.every((end) => end !== null && end !== '') ? value.join('_') : null
}

export const noChoice = (): GroupResult => ({ min: null, max: null, indexs: [null], value: null })

/** What the user has confirmed in a sheet: one result for each group of options. */
export const groupResults = (report: Report): GroupResult[] =>
  (report ?? []).filter((entry) => typeof entry === 'object' && entry !== null && 'indexs' in entry)

function menuValue(menu: FilterMenu | undefined, report: Report): Value {
  const chosen = report?.[0]
  const path = Array.isArray(chosen) ? chosen : [chosen]
  if (menu?.type === 'grade' && path.length < 3) return null
  let options = menu?.submenu as FilterOption[] | undefined
  let option: FilterOption | undefined
  for (const position of path) {
    option = typeof position === 'number' ? options?.[position] : undefined
    options = option?.submenu
  }
  return queryValue(option?.value)
}

/** The query of a list for buyers and tenants. The `fliterName` of a menu or group is its request parameter. */
export function consumerQuery({ indexs, vlaue }: Selection): Record<string, string | number> {
  const query: Record<string, string | number> = {}
  const put = (name: string | undefined, value: Value) => {
    if (name && value !== null) query[name] = value
  }
  vlaue.forEach((menu, index) => {
    if (menu.type !== 'radio') return put(menu.fliterName, menuValue(menu, indexs[index]))
    groupResults(indexs[index]).forEach((result, position) => {
      const group = menu.submenu[position]
      // The first option of a group means "no limit", whatever its value.
      if (result.indexs[0] && 'fliterName' in group) put(group.fliterName, queryValue(result.value))
    })
  })
  return query
}

/** Where the user chooses the value of each request parameter. `menus`: the position of its menu in the filter bar.
 *  `groups`: the position of its group in the sheet "更多". */
interface Positions {
  menus: Record<string, number>
  groups?: Record<string, number>
}

/** A parameter without a choice is null: the request leaves it out. */
function byPosition({ menus, groups = {} }: Positions, { indexs, vlaue }: Selection): Record<string, Value> {
  const results = groupResults(indexs[vlaue.findIndex(({ type }) => type === 'radio')])
  return Object.fromEntries([
    ...Object.entries(menus).map(([name, index]) => [name, menuValue(vlaue[index], indexs[index])]),
    ...Object.entries(groups).map(([name, index]) => [name, queryValue(results[index]?.value)]),
  ])
}

/** The positions of the filters in `allData`, `roomTrade`, `roomLease` and `shangbanLease` in `workbench.ts`. If the
 *  order of the filters changes there, these numbers must change, too. */
export const poolPositions = {
  all: {
    menus: { status: 0, region: 1, bedroom: 2, sort_type: 3 },
    groups: {
      room_area: 1,
      property_type: 2,
      business_type: 3,
      direction: 4,
      house_age: 7,
      fit_out: 8,
      room_use_type: 9,
      furniture: 12,
      can_register_company: 13,
      open_time: 15,
    },
  },
  sale: {
    menus: { status: 0, region: 1, room_price: 2, sort_type: 3 },
    groups: { room_area: 1, bedroom: 2, direction: 3, house_age: 6, fit_out: 7, room_use_type: 8, open_time: 10 },
  },
  lease: {
    menus: { status: 0, region: 1, room_price: 2, sort_type: 3 },
    groups: { room_area: 1, direction: 3, house_age: 6, fit_out: 7, room_use_type: 8, open_time: 12 },
  },
  commercial: {
    menus: { status: 0, sort_room_use_type: 1, region: 2, room_price: 3, sort_type: 4 },
    groups: { room_area: 0, property_type: 1, business_type: 2, direction: 3, fit_out: 5, can_register_company: 7 },
  },
} satisfies Record<string, Positions>
export type PoolTab = keyof typeof poolPositions

export const listingPoolQuery = (tab: PoolTab, selection: Selection) => byPosition(poolPositions[tab], selection)

/** The positions must fit the menus of `filterCustomer`. */
export const customerPoolQuery = (selection: Selection) =>
  byPosition({ menus: { score: 0, flag: 1, sort_type: 2 }, groups: { user_levele: 0, cooperate: 1 } }, selection)

/** The positions must fit the menus of `propertiesList`. */
export const propertiesQuery = (selection: Selection) =>
  byPosition({ menus: { project_type: 0, SSCQ: 1, status: 2 } }, selection)
