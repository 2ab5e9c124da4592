import type { FilterMenu, OptionGroup, Selection } from '../types'
import { groupResults, noChoice } from './query'

type Table = FilterMenu | OptionGroup

/** A menu or group as text, without the marks of chosen options. */
const content = (table: Table) => JSON.stringify(table, ['name', 'type', 'fliterName', 'value', 'submenu'])
export const isSame = (one: Table, other: Table) => one === other || content(one) === content(other)

/** Makes a function for a filter bar whose menus depend on its choices, such as prices for sales and rents for leases.
 *  The function returns the new menus, and a query with only those choices that the new menus still have. */
export function changingFilter<Query>(
  menusFor: (selection: Selection) => FilterMenu[],
  toQuery: (selection: Selection) => Query,
) {
  /** The last choice in each menu, with the menu as it was then: a choice consists of positions in that menu. */
  const made: { choice: string; menu: FilterMenu }[] = []

  return (selection: Selection): { menus: FilterMenu[]; query: Query } => {
    const { indexs, vlaue } = selection
    // An unchanged menu stays the same object, with its chosen options marked.
    const menus = menusFor(selection).map((menu, index) => (isSame(menu, vlaue[index]) ? vlaue[index] : menu))

    const live = vlaue.map((shown, index) => {
      const [position] = indexs[index]
      const choice = JSON.stringify(indexs[index])
      const isNew = choice !== made[index]?.choice
      const option = typeof position === 'number' ? shown.submenu[position] : undefined
      // After a menu has been replaced, the user may choose the same position in the new menu as in the old one. This
      // doesn't change `choice`, but it marks the option with `isSubmenu`. Before, no option of the new menu is marked.
      if (isNew || (option && 'isSubmenu' in option && option.isSubmenu)) made[index] = { choice, menu: shown }

      const { menu } = made[index]
      if (isNew || isSame(menu, menus[index])) return indexs[index]
      // A replaced menu loses its choice. If it has several groups of options, such as "更多", the choices stay in those
      // groups that the new menu also has.
      return groupResults(indexs[index]).map((result, group) =>
        menus[index].submenu.some((other) => isSame(other as OptionGroup, menu.submenu[group] as OptionGroup))
          ? result
          : noChoice(),
      )
    })

    return { menus, query: toQuery({ indexs: live, vlaue: made.map(({ menu }) => menu) }) }
  }
}
