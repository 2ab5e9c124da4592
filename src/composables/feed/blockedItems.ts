import type { PagedList } from '@/composables/pagedList'
import type { Id } from '@/model/answer'
import { onBlocked } from './blockAuthor'

interface Written {
  uuid?: string
  uid?: Id
  writer?: { id?: Id }
}

/** Removes a blocked author's items from a list whose rows aren't feed entries. */
export const dropBlockedFrom = <T>(list: Pick<PagedList<T>, 'remove'>, itemOf: (row: T) => Written): void =>
  onBlocked((isTheirs) =>
    list.remove((row) => {
      const { uuid, uid, writer } = itemOf(row)
      return isTheirs({ uuid, uid, user: writer })
    }),
  )
