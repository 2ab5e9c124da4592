import { copyTable } from '../copy'
import { changingFilter } from './changing'
import { listingPoolQuery } from './query'
import { price, rent } from './workbench'
import { isBusinessSale } from '@/model/room'

/** The filter of the tab "商办" in a listing pool. Its price menu shows prices for sales and rents for leases. */
export const officeFilter = () =>
  changingFilter(
    (selection) => {
      const prices = copyTable(isBusinessSale(listingPoolQuery(3, selection).sort_room_use_type) ? price : rent)
      return selection.vlaue.map((menu, index) => (index === 3 ? prices : menu))
    },
    (selection) => listingPoolQuery(3, selection),
  )
