/** Entering a listing and changing it, and the drafts of the entry form. */
import type { Bag } from '../../../src/api/endpoint'
import * as room from '../../../src/api/room'
import { flatListing } from '../../../src/model/houseDetails'
import { isHome } from '../../../src/model/houseFacts'
import {
  entryFields,
  formatUnitPrice,
  FLOOR_TOO_HIGH,
  infoFields,
  isAboveTop,
  isAmount,
  isSale,
  recordFields,
  LONGEST_TITLE,
  mayPublish,
  ownerFields,
  priceLabel,
  priceField,
  rentFields,
  WRONG_AGENCY,
  type ListingKind,
} from '../../../src/model/listingEntry'
import { listingStatus, type Listing } from '../../../src/model/room'
import { changesOf } from '../../../src/utils/changesOf'
import { lengthOf } from '../../../src/utils/written'
import { roomLists } from '../../../src/tables/dictionary/room'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, membersOf } from '../../data/agencies'
import { replaceKeeper } from '../../data/endings'
import { runningService } from '../../data/services'
import { findEstate } from '../../data/projects'
import { mayRead } from '../../data/projectRights'
import { draftsOf, dropDraft, saveDraft } from '../../data/roomRecords'
import { enterRoom, rowOf } from '../../data/rooms'
import { roomKinds, JOINT, type Room, type Row } from '../../data/roomTypes'
import { same } from '../../data/seed'
import { each, list, nameText, number, record, text, textOrNumber, textUpTo } from '../../fields'
import { actingAgency, demandStillMember } from '../../identity'
import { recordOf } from '../../json'
import { done, ok } from '../../lists'
import '../../samples/entrySamples'
import { askForReview, reviewAgain } from '../agency/access'
import { needsListingCode } from '../house/regions'
import { priceOf } from '../house/roomFilter'
import { announcePrice, needRoom } from '../house/rooms'
import { changeableRow } from './listings'

const only = (names: string[], sent: unknown): Bag => record(each(textOrNumber, ...names))(sent ?? {})
const isBlank = (value: unknown) => !String(value ?? '').trim()

/** An edit may send only some of the fields. */
function fieldsOf(ask: Ask, kind: ListingKind, sent: unknown): Bag {
  const fields: Bag = record({
    ...each(text, ...entryFields(kind)),
    // Up to 100 pictures, and further contacts as JSON.
    ...each(textUpTo(10_000), 'SNT', ownerFields(kind).contacts),
    name: nameText,
  })(sent ?? {})
  if ('with_room' in fields) {
    const community = findEstate(fields.with_room)
    fields.with_room = community && mayRead(community, ask.me) ? community.id : refuse(422, '请选择楼盘')
  }
  if ('name' in fields && isBlank(fields.name)) refuse(422, '请输入房源亮点')
  if (lengthOf(String(fields.name ?? '')) > LONGEST_TITLE) refuse(422, `房源标题不能超过${LONGEST_TITLE}个字`)
  if (isAboveTop(String(fields.XXDZ ?? '').split('-')[1], fields.ZLC)) refuse(422, FLOOR_TOO_HIGH)
  for (const [name, label] of Object.entries({ [priceField(kind)]: priceLabel(kind), MJ: '面积' }))
    if (name in fields) fields[name] = isAmount(fields[name]) ? number(fields[name]) : refuse(422, `请输入${label}`)
  delete fields[priceField({ ...kind, JYLX: isSale(kind) ? '出租' : '出售' })]
  return fields
}

function demandCode(listing: ListingKind & Bag, agency: number) {
  const city = findEstate(listing.with_room)?.SSCQ?.split('-')[1]
  if (agency && isHome(listing) && isSale(listing) && needsListingCode(city) && isBlank(listing.YFYM))
    refuse(422, '请输入房源编码')
}

/** Shops and offices have most of their values in `business_info`. */
function store(listing: ListingKind & Partial<Listing>, fields: Bag) {
  if (isHome(listing)) {
    // Pages read a home's decoration under either name.
    if ('ZX' in fields) listing.info = { ...listing.info, ZXQK: fields.ZX }
    return Object.assign(listing, fields)
  }
  const { business_info } = (listing.business ??= { business_info: {}, business_rent: {} })
  for (const [name, value] of Object.entries(fields)) {
    if (recordFields.includes(name)) listing[name] = value
    if (!recordFields.includes(name) || name === 'BQ') business_info[name] = value
  }
  business_info.DJ_price = Number(formatUnitPrice(business_info))
  return listing
}

function newListing(ask: Ask, kind: ListingKind, sent: Bag) {
  ask.user()
  demandStillMember(ask)
  const agency = actingAgency(ask)
  if (agency && !mayPublish(agencyOf(agency))) refuse(403, WRONG_AGENCY)
  return store(
    { ...kind },
    fieldsOf(ask, kind, { with_room: '', name: '', [priceField(kind)]: '', MJ: '', ...filled(sent) }),
  )
}
const filled = (sent: Bag) => Object.fromEntries(Object.entries(sent).filter(([, value]) => (value ?? null) !== null))

answer([room.uploadRoomErshoufang, room.SecondBusinessAdd, room.SecondRoomAdd], (ask) => {
  const [me, agency, sent] = [ask.user(), actingAgency(ask), recordOf(ask.arg.room)]
  const LRLX = roomKinds.find((one) => one === (ask.text('roomType') || sent.LRLX)) ?? refuse(422, '请选择房源类型')
  const listing = newListing(ask, { LRLX, JYLX: sent.JYLX === '出租' ? '出租' : '出售' }, sent)
  demandCode(listing, agency)
  const row = enterRoom(listing, me, agency)
  askForReview(row)
  const { id, uuid } = row.room!
  // With status 0 the form offers the paid service for publishing.
  return { ...ok({ id, uuid }), checkInfo: { status: agency && runningService('MECHANISM_PUBLISH', agency) ? 1 : 0 } }
})

/** Returns the agents to store with the listing. The caller may send only members of the listing's agency. Agents who
 *  are already on the listing but have left the agency are dropped without an error. */
function agentsOf(row: Row, sent: string[]): string[] {
  const isMember = (key: string) => membersOf({ id: row.agency }).some(({ uuid }) => uuid === key)
  if (sent.some((key) => !isMember(key) && !row.economic_man.includes(key))) refuse(422, '只能添加本机构的经纪人')
  return [...new Set(sent.filter(isMember))]
}

function storeDetails(one: Room, info: Bag, rent: Bag) {
  if (!one.business) return Object.assign(one, { info: { ...one.info, ...info }, rent: { ...one.rent, ...rent } })
  Object.assign(one.business.business_info, info)
  return Object.assign(one.business, { business_rent: { ...one.business.business_rent, ...rent } })
}

answer([room.SecondRoomEdit, room.SecondBusinessEdit], (ask) => {
  const one = needRoom(ask, ask.text('id'))
  const row = changeableRow(ask, rowOf(one))
  if (row.status === listingStatus.deleted) refuse(404, '房源已删除')
  // The form sends the whole record back. Only changed values need a check.
  const fields = fieldsOf(ask, one, changesOf(recordOf(ask.arg.room), flatListing(one)))
  if ('YFYM' in fields || 'with_room' in fields) demandCode({ ...one, ...fields }, row.agency)
  const [info, rent] = [only(infoFields, ask.arg.info), only(rentFields, ask.arg.rent)]
  const agents = agentsOf(row, ask.fields({ economic_man: list(text) }).economic_man ?? row.economic_man)

  const before = priceOf(one)
  storeDetails(one, info, rent)
  store(one, fields)
  row.economic_man = agents
  replaceKeeper(row, ask.user())
  announcePrice(one, before)
  // If the listing was refused in its review, it goes to review again. Listings in the agency's pool have the same
  // status, but no keeper.
  if (row.status === listingStatus.toSubmit && row.keeper) reviewAgain(row)
  return done
})

// The short form

answer(room.enterHouseFront, () => ok({ label: roomLists.labelSellList.map(({ name }) => name) }))

answer(room.enterHouse, (ask) => {
  const kind: ListingKind = {
    LRLX: roomKinds[ask.number('room_type')] ?? '写字楼',
    JYLX: ask.number('trade_type') ? '出售' : '出租',
  }
  const owner = ownerFields(kind)
  const type = findEstate(ask.text('with_project'))?.house_type.find(({ id }) => same(id, ask.text('with_house_type')))
  const pictures = ask.text('cover').split(',')
  const listing = newListing(ask, kind, {
    ...only(['name', 'YZSFZ', 'WYDZ', 'ZJ', 'with_building', 'XXDZ'], ask.arg),
    [owner.contacts]: ask.arg[owner.contacts],
    BQ: ask.text('labels').replaceAll(',', '、'),
    cover: pictures[0],
    SNT: pictures.join(JOINT),
    with_room: ask.text('with_project'),
    HX: type?.HX,
    HXT: type?.HXT,
    MJ: ask.text('area'),
    [priceField(kind)]: ask.text('price'),
    [owner.name]: ask.text('user_name'),
    [owner.phone]: ask.text('user_phone'),
  })
  askForReview(enterRoom(listing, ask.user(), actingAgency(ask)))
  return done
})

// Drafts

answer(room.commonSaveHouse, (ask) => {
  const data = recordOf(ask.arg.data)
  saveDraft(ask.user(), actingAgency(ask), data, record(each(text, 'writing'))(data).writing)
  return done
})
answer(room.commonEditHouse, (ask) => {
  saveDraft(ask.user(), actingAgency(ask), recordOf(ask.arg.data), ask.text('key'))
  return done
})
const ownDrafts = (ask: Ask) => draftsOf(ask.user(), actingAgency(ask))
answer(room.commonGetHouseList, (ask) =>
  ok(ownDrafts(ask).map(({ key, data, create_time }) => ({ key, name: String(data.name ?? ''), create_time }))),
)
answer(room.commonGetHouse, (ask) => {
  const { key, data } = ownDrafts(ask).find((one) => one.key === ask.text('key')) ?? refuse(404, '草稿已删除')
  return ok({ ...data, key })
})
answer(room.commonDelHouse, (ask) => {
  dropDraft(ask.user(), actingAgency(ask), ask.text('key'))
  return done
})
