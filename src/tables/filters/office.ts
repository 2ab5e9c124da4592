import { copyTable } from '../copy'
import { changingFilter } from './changing'
import { listingPoolQuery } from './query'
import { price, rent } from './workbench'
import { isBusinessSale } from '@/model/room'

/** Creates the filter of the tab "商办" in a listing pool: it turns each choice in the filter bar into the `drop` fields
 *  and the next menus. Only its test calls it; the app's pools have the same rule in `usePoolMenus`. */
export const officeFilter = () =>
  changingFilter(
    (selection) => {
      const prices = copyTable(isBusinessSale(listingPoolQuery(3, selection).sort_room_use_type) ? price : rent)
      return selection.vlaue.map((menu, index) => (index === 3 ? prices : menu))
    },
    (selection) => listingPoolQuery(3, selection),
  )
