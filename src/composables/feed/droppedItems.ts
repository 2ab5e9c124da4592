import type { PagedList } from '@/composables/pagedList'
import type { Id } from '@/model/answer'
import { onDropped } from './blockAuthor'

interface Written {
  uuid?: string
  uid?: Id
  writer?: { id?: Id }
}

/** Removes items from the list when the user deletes them or blocks their author. `itemOf` gives the item of a row. */
export const removeDroppedFrom = <T>(list: Pick<PagedList<T>, 'remove'>, itemOf: (row: T) => Written): void =>
  onDropped((isDropped) =>
    list.remove((row) => {
      const { uuid, uid, writer } = itemOf(row)
      return isDropped({ uuid, uid, user: writer })
    }),
  )
