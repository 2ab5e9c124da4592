import type { FilterMenu, OptionGroup, Selection } from '../types'
import { groupResults, noChoice } from './query'

type Table = FilterMenu | OptionGroup

/** The options of a menu or group, without the marks of chosen ones. */
const content = (table: Table) => JSON.stringify(table, ['name', 'type', 'fliterName', 'value', 'submenu'])
export const isSame = (one: Table, other: Table) => one === other || content(one) === content(other)

/**
 * For a filter bar whose menus depend on the choices in it. A replaced menu still reports its last choice, so the query
 * leaves out choices whose menu or group is no longer shown.
 *
 * Returns a function that turns each `select` into its query and the next menus. Unchanged menus are returned as the
 * same records, which keeps their marks; new ones are fresh copies.
 */
export function changingFilter<Query>(
  menusFor: (selection: Selection) => FilterMenu[],
  toQuery: (selection: Selection) => Query,
) {
  /** For each menu its last report, and the menu as it was then. */
  const made: { report: string; menu: FilterMenu }[] = []

  return (selection: Selection): { menus: FilterMenu[]; query: Query } => {
    const { indexs, vlaue } = selection
    const menus = menusFor(selection).map((menu, index) => (isSame(menu, vlaue[index]) ? vlaue[index] : menu))

    const live = vlaue.map((shown, index) => {
      const [position] = indexs[index]
      const report = JSON.stringify(indexs[index])
      const isNew = report !== made[index]?.report
      const option = typeof position === 'number' ? shown.submenu[position] : undefined
      // An unchanged report can be a new choice in a replaced menu: the bar has then marked an option there.
      if (isNew || (option && 'isSubmenu' in option && option.isSubmenu)) made[index] = { report, menu: shown }

      const { menu } = made[index]
      if (isNew || isSame(menu, menus[index])) return indexs[index]
      // A replaced list loses its choice. A replaced sheet keeps the choices in those groups that the new sheet has,
      // too.
      return groupResults(indexs[index]).map((result, group) =>
        menus[index].submenu.some((other) => isSame(other as OptionGroup, menu.submenu[group] as OptionGroup))
          ? result
          : noChoice(),
      )
    })

    return { menus, query: toQuery({ indexs: live, vlaue: made.map(({ menu }) => menu) }) }
  }
}
