/** Who may read and change a listing, and who sees its owner's data. */
import { listingStatus } from '../../src/model/room'
import { isHead, isOwn, memberOf } from './agencies'
import { userOf, type Viewer } from './people'
import { blocks } from './relations'
import type { Estate } from './projectTypes'
import { rowOf, rows } from './rooms'
import type { Room, Row } from './roomTypes'

export const mayManage = (room: Room, me: Viewer) =>
  room.with_mechanism ? !!memberOf(me, room.with_mechanism) : me?.id === room.with_user

/** Everybody may read a listing that is on the shelf, off the shelf again, sold or let. Nobody may read a deleted
 *  listing. Any other listing is open only to users who may manage it. */
export function mayRead(room: Room, me: Viewer): boolean {
  const { status } = rowOf(room)
  return status !== listingStatus.deleted && (status >= listingStatus.onShelf || mayManage(room, me))
}

/** Whether an agent has asked for this listing of the public pool, and the agency hasn't agreed yet. */
const isAskedFor = ({ status, before_status }: Row) =>
  status === listingStatus.inReview && before_status === listingStatus.inPool
export const hasAskedFor = (me: Viewer, row: Row) => isAskedFor(row) && isOwn(me, row.keeper, row.agency)
const looksAfter = (me: Viewer, row: Row) => !isAskedFor(row) && isOwn(me, row.keeper, row.agency)

export const isKeeper = (me: Viewer, row: Row) => row.status !== listingStatus.deleted && looksAfter(me, row)

export const mayAnswer = (me: Viewer, project: Estate) =>
  !!memberOf(me, project.with_mechanism) || rows.some((row) => row.project === project && isKeeper(me, row))

/** Unlike `keeper`, this is 0 for an agent who has left the agency. */
export const keeperOf = ({ keeper, agency }: Row) => (!agency || memberOf({ id: keeper }, agency) ? keeper : 0)
export const isKept = (row: Row) => !!keeperOf(row)

export const isShutOut = (room: Room, by: number) =>
  blocks.has({ id: keeperOf(rowOf(room)) }, by) && !mayManage(room, userOf(by))

export const mayChangeRow = (me: Viewer, entry: Row) => looksAfter(me, entry) || isHead(me, entry.agency)

/** Whether the viewer sees the owner's name, phone number and documents, and the door number. */
export const knowsOwner = (room: Room, me: Viewer) =>
  mayManage(room, me) && (room.with_user === me?.id || mayChangeRow(me, rowOf(room)))
