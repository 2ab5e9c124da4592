/** Finds the records that a user has made, for personal lists such as invoices and reports. */
import type { Viewer } from './people'

interface Made {
  by: number
}

export const isBy = (me: Viewer, record: Made | undefined): boolean => !!me && record?.by === me.id

export const ownOf = <T extends Made>(me: Viewer, records: readonly T[]): T[] =>
  records.filter((record) => isBy(me, record))
