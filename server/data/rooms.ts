/** Listings and their entries in the sales centre. */
import { projectStatus } from '../../src/model/project'
import type { RoomKind } from '../../src/model/property'
import { listingStatus, type Listing, type ListingStatus } from '../../src/model/room'
import { membersOf } from './agencies'
import { Marks } from './reactions'
import { estateCollections, findEstate } from './projects'
import type { Estate } from './projectTypes'
import { find, latestFirst, same, stamp, uuidOf } from './seed'
import { makeRow, nextRoomId, type Room, type Row } from './roomTypes'
import { sampleRooms, sampleRows } from '../samples/roomSamples'

/** Latest first. */
export const rooms: Room[] = [...sampleRooms]
/** Latest first. */
export const rows: Row[] = [...sampleRows]

export const roomLikes = new Marks()
export const roomCollections = new Marks()
export const roomVisits = new Marks()
export const roomHeat = new Map<number, number>()

/** Where each visit took place, one of `visitPlace`. */
export const visitPages = new Map<number, number>()
export function recordVisit(by: { id: number }, room: Room, from_page: number, at?: string): void {
  roomVisits.set(by, room.id, true, at)
  visitPages.set(roomVisits.of(by)[0]!.id, from_page)
}

export const findRoom = (key: unknown) => find(rooms, key)
export const findRow = (key: unknown) => find(rows, key)
export const rowOf = (room: Room) => rows.find((one) => one.room === room)!
/** `with_building` is the id of a building, or its number: 8 for 8号楼. If no building has a number, as with A座 and B座,
 *  it is the position: 2 for B座. */
export function buildingOf({ with_room, with_building }: Room) {
  const buildings = findEstate(with_room)?.building ?? []
  const areNumbered = buildings.some(({ LDH }) => Number(LDH))
  return buildings.find(({ id, LDH }, at) => same(id, with_building) || same(areNumbered ? LDH : at + 1, with_building))
}
export const onShelf = (room: Room) => rowOf(room).status === listingStatus.onShelf
/** Whether the project's own agency has taken the project off the shelf. The feeds and the lists of new homes then
 *  leave it out, even if other agencies still offer it. */
const isOffShelf = (project: Estate) =>
  rows.some(
    (row) => row.project === project && row.agency === project.with_mechanism && row.status === listingStatus.offShelf,
  )
export const isOnSale = (project: Estate) =>
  project.fresh && project.status === projectStatus.published && !isOffShelf(project)

export function setStatus(row: Row, status: ListingStatus): void {
  row.before_status = row.status
  row.status = status
}

export function enterRoom(values: Partial<Listing> & Record<string, unknown>, by: { id: number }, agency: number): Row {
  const id = nextRoomId()
  const room = {
    BQ: '',
    ...values,
    id,
    uuid: uuidOf('room', id),
    with_room: Number(values.with_room),
    with_user: by.id,
    with_mechanism: agency,
    hots: 0,
    like_count: 0,
    collection_number: 0,
    share_count: 0,
    notes: [],
    created_at: stamp(),
  } as unknown as Room
  rooms.unshift(room)
  const entry = makeRow({
    status: agency ? listingStatus.inReview : listingStatus.toShelve,
    room,
    keeper: by.id,
    agency,
    economic_man: membersOf({ id: agency })
      .filter(({ uid }) => uid === by.id)
      .map(({ uuid }) => uuid),
  })
  rows.unshift(entry)
  return entry
}

/** A project that several agencies sell has several rows, but is listed once. */
export function collectedRows(me: { id: number }): Row[] {
  const [homes, projects] = [roomCollections.of(me), estateCollections.of(me)]
  const listed = new Set<object>()
  const collected = rows.flatMap((entry) => {
    const mark = (entry.room ? homes : projects).find(({ on }) => on === (entry.room ?? entry.project)!.id)
    if (!mark || entry.status === listingStatus.deleted || listed.has(mark)) return []
    listed.add(mark)
    return [{ entry, created_at: mark.at }]
  })
  return latestFirst(collected).map(({ entry }) => entry)
}

/** The average price of a m² in a community, in 元. For rentals: the average monthly rent of a m² in the community's
 *  published listings. */
export function averagePrice(community: Estate | undefined, trade: string): number {
  if (trade !== '出租') return Number(community?.DJ ?? 0)
  const rents = rooms
    .filter((one) => one.with_room === community?.id && one.JYLX === trade && onShelf(one))
    .map(
      ({ business, ZJ, MJ }) =>
        Number(business?.business_info.ZJ_price ?? ZJ) / Number(business?.business_info.MJ ?? MJ),
    )
    .filter(Number.isFinite)
  return Number((rents.reduce((sum, rent) => sum + rent, 0) / (rents.length || 1)).toFixed(2))
}

export const isOfFamily = (family: string, room: { LRLX: RoomKind }) =>
  (family === 'shangban') === (room.LRLX !== '住宅')
