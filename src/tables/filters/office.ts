import { copyTable } from '../copy'
import { changingFilter } from './changing'
import { workbenchDrop } from './query'
import { price, rent } from './workbench'

/** Turns each `select` on the pools' tab "商办" into its drop fields and its next menus. One for each bar. */
export const officeFilter = () =>
  changingFilter(
    (selection) => {
      const type = workbenchDrop(3, selection).sort_room_use_type
      const prices = copyTable(type === 5 || type === 7 ? price : rent)
      return selection.vlaue.map((menu, index) => (index === 3 ? prices : menu))
    },
    (selection) => workbenchDrop(3, selection),
  )
