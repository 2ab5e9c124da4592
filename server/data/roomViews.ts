/** Listings and their entries in the sales centre, without the fields that the viewer may not see. */
import { listingStatus, type Listing, type SalesRow } from '../../src/model/room'
import type { Viewer } from './people'
import { surroundings } from '../samples/estates'
import { agencyOf } from './agencies'
import { publicAgency, contactById, personById } from './agencyViews'
import { findEstate } from './projects'
import type { Estate } from './projectTypes'
import { estateCard, placeOf, legacyNames } from './projectViews'
import { buildingOf, roomCollections, roomHeat, roomLikes, rowOf } from './rooms'
import { commentsFor } from './roomRecords'
import { isKeeper, isKept, knowsOwner, mayManage } from './roomRights'
import { roomKinds, type Room, type Row } from './roomTypes'

const without = (record: Record<string, unknown>, names: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)))
const secrets = ['YZXM', 'YZSJ', 'YZSFZ', 'QTLXR', 'WYDZ']
// What the owner has told the agent in confidence, for example the reasons for selling. Viewers see it only if
// `knowsOwner` is true for them.
const confidences = ['SFYY', 'CZYY', 'QWCSZQ', 'LXRSFWYZ', 'HYZK', 'YZDJ']
// The owner's personal data in the `business_info` of a shop or office: `XM` is the name, `SJ` the mobile number and
// `ZJ` the landline.
const businessSecrets = ['XM', 'SJ', 'ZJ', 'YZSFZ', 'QTYZ', 'WYDZ']
/** For the agency's work, for example how the commission is shared. */
const internal = ['YGJG', 'YCJJ', 'YZCDYJ', 'ZLYJ', 'WTLY', 'BZ', 'YSQK', 'FWXZ']
const hiddenFrom = (me: Viewer, room: Room): string[] =>
  knowsOwner(room, me) ? [] : mayManage(room, me) ? confidences : [...confidences, ...internal]

/** Removes the door number from an address, and leaves unit and floor. */
function withoutDoor<T extends { XXDZ?: unknown }>(record: T): T {
  return record.XXDZ ? { ...record, XXDZ: String(record.XXDZ).split('-').slice(0, 2).join('-') } : record
}

export function roomCard(room: Room, me: Viewer): Listing {
  const { notes: _notes, cut_at: _cut, info: _info, rent: _rent, ...record } = room
  const open = knowsOwner(room, me)
  const hidden = hiddenFrom(me, room)
  const community = findEstate(room.with_room)
  const entry = rowOf(room)
  const card = (open ? record : withoutDoor(without(record, [...secrets, ...hidden]))) as Listing
  return {
    ...card,
    status: entry.status,
    business: room.business && {
      ...room.business,
      ...(!open && {
        business_info: withoutDoor(without(room.business.business_info, [...businessSecrets, ...hidden])),
        business_rent: without(room.business.business_rent ?? {}, hidden),
      }),
    },
    hots: (room.hots ?? 0) + (roomHeat.get(room.id) ?? 0),
    is_like: roomLikes.has(me, room.id),
    is_flow: roomCollections.has(me, room.id),
    like_count: (room.like_count ?? 0) + roomLikes.count(room.id),
    collection_number: (room.collection_number ?? 0) + roomCollections.count(room.id),
    room: community && placeOf(community),
    // A private owner's phone number isn't public.
    user: isKept(entry) ? (room.with_mechanism || open ? contactById(entry.keeper) : personById(entry.keeper)) : {},
    // Pages read a missing agency as a private owner's listing.
    mechanism: (room.with_mechanism ? publicAgency(room.with_mechanism) : null) as Listing['mechanism'],
  }
}

const legacyPlace = (community: Estate) => ({
  ...legacyNames(community),
  info: community.info && { JZMJ: community.info.JJMJ ?? community.info.ZJZMJ, ...community.info },
  life: community.life,
})

export function showRoom(room: Room, me: Viewer): Listing {
  const community = findEstate(room.with_room)
  const hidden = hiddenFrom(me, room)
  return {
    ...roomCard(room, me),
    info: without(room.info ?? {}, hidden),
    rent: without(room.rent ?? {}, hidden),
    LPMC: community?.LPMC,
    // The older detail pages have names of their own.
    room: community && { ...placeOf(community), ...legacyPlace(community), building: community.building },
    project: community && legacyNames(community),
    room_type: roomKinds.indexOf(room.LRLX),
    DT: buildingOf(room)?.SFYDT ?? '',
    room_building: [buildingOf(room) ?? []].flat(),
    room_house_type: community?.house_type,
    room_info: community?.info,
    room_life: community?.life,
    room_matching: community?.matching.map(({ type, ...place }) => ({
      ...place,
      type: surroundings.find(([kind]) => kind === type)?.[1] ?? type,
    })),
    comment_count: commentsFor(room, me).length,
    follow: mayManage(room, me)
      ? room.notes.map(({ by, created_at, info }) => ({
          user: { nickname: personById(by).nickname },
          created_at,
          info,
        }))
      : [],
  }
}

function projectFor(me: Viewer, entry: Row) {
  const card = estateCard(entry.project!)
  if (!isKeeper(me, entry)) return card
  const { operator_phone } = agencyOf(entry.project!.with_mechanism) ?? {}
  return { ...card, mechanism: card.mechanism && { ...card.mechanism, operator_phone } }
}

export function showRow(entry: Row, me: Viewer): SalesRow {
  const { id, uuid, status, before_status, economic_man, end_date, created_at, room, project, keeper, agency } = entry
  return {
    id,
    uuid,
    status: keeper ? status : listingStatus.inPool,
    with_user: keeper,
    before_status,
    economic_man,
    end_date,
    created_at,
    room_ershoufang_id: room?.id ?? 0,
    room_new_project_id: project?.id ?? 0,
    ...(room && { hand_house: roomCard(room, me) }),
    ...(project && { project: projectFor(me, entry) }),
    user: isKept(entry) ? personById(keeper) : {},
    mechanism: publicAgency(agency),
  }
}
