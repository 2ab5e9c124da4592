/*
 * Swaps the rent menu for the price menu when the chosen type is a sale, and leaves the other
 * menus as they are.
 */
import { copyTable } from '../copy'
import { changingFilter } from './changing'
import { listingPoolQuery, poolPositions } from './query'
import { price, rent } from './workbench'
import { isBusinessSale } from '@/model/room'

/** The filter of the tab "商办" in a listing pool. */
export const officeFilter = () =>
  changingFilter(
    (selection) => {
      // The type is read through the query, so its position stays defined in `poolPositions`
      // alone.
      const prices = copyTable(
        isBusinessSale(listingPoolQuery('commercial', selection).sort_room_use_type) ? price : rent,
      )
      return selection.vlaue.map((menu, index) => (index === poolPositions.commercial.menus.room_price ? prices : menu))
    },
    (selection) => listingPoolQuery('commercial', selection),
  )
