import { copyTable } from '../copy'
import { changingFilter } from './changing'
import { workbenchDrop } from './query'
import { price, rent } from './workbench'

/** Creates the filter of the tab "商办" in a listing pool: it turns each `select` into the `drop` fields and the next
 *  menus. */
export const officeFilter = () =>
  changingFilter(
    (selection) => {
      const type = workbenchDrop(3, selection).sort_room_use_type
      const prices = copyTable(type === 5 || type === 7 ? price : rent)
      return selection.vlaue.map((menu, index) => (index === 3 ? prices : menu))
    },
    (selection) => workbenchDrop(3, selection),
  )
