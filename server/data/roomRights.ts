/** Who may read, know and change a listing. */
import type { Viewer } from '../samples/cast'
import { isHead, isOwn, memberOf } from './agencies'
import { rowOf } from './rooms'
import type { Room, Row } from './roomTypes'

/** The listing's agency, or the owner who entered it, see what others may not. */
export const mayManage = (room: Room, me: Viewer) =>
  room.with_mechanism ? !!memberOf(me, room.with_mechanism) : me?.id === room.with_user

/** On the shelf, off it again or sold: these have a page for everybody. */
export function mayRead(room: Room, me: Viewer): boolean {
  const { status } = rowOf(room)
  return status !== 8 && ([5, 6, 7].includes(status) || mayManage(room, me))
}

/** The agent or owner who looks after it. */
export const isKeeper = (me: Viewer, { keeper, agency, status }: Row) => status !== 8 && isOwn(me, keeper, agency)

/** Who looks after it: its owner, or an agent who is still with the agency. 0 when nobody does. */
export const keeperOf = ({ keeper, agency }: Row) => (!agency || memberOf({ id: keeper }, agency) ? keeper : 0)
export const isKept = (row: Row) => !!keeperOf(row)

/** The one who keeps the listing, and the heads of the agency: they change it. */
export const keeps = (me: Viewer, entry: Row) => isOwn(me, entry.keeper, entry.agency) || isHead(me, entry.agency)

/** The owner's data and the door are for those who keep the listing, and for the one who entered it. */
export const knowsOwner = (room: Room, me: Viewer) =>
  mayManage(room, me) && (room.with_user === me?.id || keeps(me, rowOf(room)))
