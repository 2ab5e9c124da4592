import type { PagedList } from '@/composables/pagedList'
import type { Id } from '@/model/answer'
import { onBlocked } from './blockAuthor'

/** A news item or a circle post, as lists of them alone have it. */
interface Written {
  uuid?: string
  uid?: Id
  writer?: { id?: Id }
}

/** What a blocked author wrote leaves a list whose rows are no feed entries. */
export const dropBlockedFrom = <T>(list: Pick<PagedList<T>, 'remove'>, itemOf: (row: T) => Written): void =>
  onBlocked((isTheirs) =>
    list.remove((row) => {
      const { uuid, uid, writer } = itemOf(row)
      return isTheirs({ uuid, uid, user: writer })
    }),
  )
