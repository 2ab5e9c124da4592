import type { FilterMenu, OptionGroup, Selection } from '../types'
import { groupResults, noChoice } from './query'

type Table = FilterMenu | OptionGroup

/** What a menu or group offers, whatever is marked in it. */
const content = (table: Table) => JSON.stringify(table, ['name', 'type', 'fliterName', 'value', 'submenu'])
export const isSame = (one: Table, other: Table) => one === other || content(one) === content(other)

/**
 * For a bar whose menus depend on what is chosen in it. The `select` that replaces a menu still reports the choice made
 * in the old one; only choices in menus and groups that are still shown reach the query.
 *
 * Gives a function from each `select` to its query and the menus to show next. A menu that need not change is the
 * bar's own record, with its marks; any other is fresh.
 */
export function changingFilter<Query>(
  menusFor: (selection: Selection) => FilterMenu[],
  toQuery: (selection: Selection) => Query,
) {
  /** What each menu last reported, and the menu it was chosen in. */
  const made: { report: string; menu: FilterMenu }[] = []

  return (selection: Selection): { menus: FilterMenu[]; query: Query } => {
    const { indexs, vlaue } = selection
    const menus = menusFor(selection).map((menu, index) => (isSame(menu, vlaue[index]) ? vlaue[index] : menu))

    const live = vlaue.map((shown, index) => {
      const [position] = indexs[index]
      const report = JSON.stringify(indexs[index])
      const isNew = report !== made[index]?.report
      const option = typeof position === 'number' ? shown.submenu[position] : undefined
      // An equal report is a new choice, too, when the bar has marked the option in the menu it shows now.
      if (isNew || (option && 'isSubmenu' in option && option.isSubmenu)) made[index] = { report, menu: shown }

      const { menu } = made[index]
      if (isNew || isSame(menu, menus[index])) return indexs[index]
      // Of a replaced list nothing is left, of a replaced sheet the groups that the new one has, too.
      return groupResults(indexs[index]).map((result, group) =>
        menus[index].submenu.some((other) => isSame(other as OptionGroup, menu.submenu[group] as OptionGroup))
          ? result
          : noChoice(),
      )
    })

    return { menus, query: toQuery({ indexs: live, vlaue: made.map(({ menu }) => menu) }) }
  }
}
