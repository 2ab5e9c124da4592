import type { FilterMenu, OptionGroup, Selection } from '../types'
import { groupResults, noChoice } from './query'

type Table = FilterMenu | OptionGroup

/** A menu or group as text, without the marks of chosen options. */
const content = (table: Table) => JSON.stringify(table, ['name', 'type', 'fliterName', 'value', 'submenu'])
export const isSame = (one: Table, other: Table) => one === other || content(one) === content(other)

/** For a filter bar whose menus depend on the user's choices, such as a menu of prices for sales, and of rents for
 *  leases. The returned function takes the current choices. It returns the menus that fit them, and a query without the
 *  choices that these menus no longer offer. */
export function changingFilter<Query>(
  menusFor: (selection: Selection) => FilterMenu[],
  toQuery: (selection: Selection) => Query,
) {
  /** For each place in the filter bar: the last choice, and the menu that stood there at the time. A choice consists of
   *  positions, which mean other options once the menu is replaced. */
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
      // After a menu was replaced, the user may choose the same position in the new menu. `choice` is then unchanged.
      // But the filter bar marks each chosen option with `isSubmenu`, which shows that the choice is from the new menu.
      if (isNew || (option && 'isSubmenu' in option && option.isSubmenu)) made[index] = { choice, menu: shown }

      const { menu } = made[index]
      if (isNew || isSame(menu, menus[index])) return indexs[index]
      // The menu was replaced, so its choice no longer counts. In a menu with several groups of options, such as
      // "更多", a group keeps its choice if the new menu has the same group.
      return groupResults(indexs[index]).map((result, group) =>
        menus[index].submenu.some((other) => isSame(other as OptionGroup, menu.submenu[group] as OptionGroup))
          ? result
          : noChoice(),
      )
    })

    return { menus, query: toQuery({ indexs: live, vlaue: made.map(({ menu }) => menu) }) }
  }
}
