/** Listings as buyers and tenants see them. */
import { getRoom } from '../../../src/api/roomTheme'
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import { listingStatus, offerType, visitPlace, type Maintainer } from '../../../src/model/room'
import { pages } from '../../../src/pages'
import { lightRow } from '../../../src/utils/lightRow'
import { answer, refuse, type Ask } from '../../answers'
import { demandNoBlock } from '../../apart'
import { agencies, isOpen, memberOf } from '../../data/agencies'
import { entryOf } from '../../json'
import { contactById, personById, businessCard, showMember } from '../../data/agencyViews'
import { recordLead } from '../../data/customers'
import { publicFeedback } from '../../data/customerViews'
import { notify } from '../../data/events'
import { mayRead as mayReadEstate } from '../../data/projectRights'
import { findEstate } from '../../data/projects'
import {
  averagePrice,
  collectedRows,
  findRoom,
  findRow,
  isOnSale,
  onShelf,
  recordVisit,
  roomCollections,
  roomHeat,
  roomLikes,
  rooms,
  rowOf,
  rows,
} from '../../data/rooms'
import { isKept, keeperOf, mayChangeRow, mayRead } from '../../data/roomRights'
import type { Room, Row } from '../../data/roomTypes'
import { roomCard, showRoom, showRow } from '../../data/roomViews'
import { agentReviews } from '../../data/roomRecords'
import { same, stamp } from '../../data/seed'
import { done, ok, paged } from '../../lists'
import { fitsFilter, fitsList, fitsSale, offerOf, priceOf, sortedRooms } from './roomFilter'

export function needRoom({ me }: Pick<Ask, 'me'>, key: unknown): Room {
  const one = findRoom(key) ?? refuse(404, '房源不存在或已删除')
  if (mayRead(one, me)) return one
  return refuse(404, rowOf(one).status === listingStatus.deleted ? '该房源已下架' : '该房源暂未上架')
}
const cards = (ask: Ask, list: Room[]) => paged(ask, list, (one) => lightRow(roomCard(one, ask.me)))

function listings(ask: Ask) {
  const agency = ask.text('mechanism') || ask.text('with_mechanism')
  const inside = !!memberOf(ask.me, agency)
  const list = rooms.filter(
    (one) =>
      (inside ? rowOf(one).status !== listingStatus.deleted : onShelf(one)) &&
      (!agency || same(one.with_mechanism, agency)) &&
      fitsList(ask, one),
  )
  return cards(
    { ...ask, limit: ask.limitOr(15) },
    sortedRooms(ask, list, (one) => one),
  )
}
/** `roomList` in `src/api/broker.ts` leads here, too. */
answer(
  [
    room.SecondRoomList,
    broker.newRoomErshoufangList,
    broker.newRoomList,
    room.SecondBusinessList,
    room.getRoomList,
    room.roomErshoufangList,
    room.shangbanList,
  ],
  listings,
)
answer(room.privatelyOwnedList, listings)
answer(broker.newRoomShangBanList, (ask) =>
  listings({ ...ask, text: (name, other) => (name === 'LRLX' ? 'shangban' : ask.text(name, other)) }),
)

/** The filters that some values of `type` in the path `/room/{type}` stand for. */
const typeFilters: Record<string, Record<string, string>> = {
  sell: { LRLX: 'ershoufang', JYLX: '出售' },
  lease: { LRLX: 'ershoufang', JYLX: '出租' },
  business: { LRLX: 'shangban' },
}
answer(room.getHouseCommonList, (ask) => {
  const filters = entryOf(typeFilters, ask.text('type')) ?? {}
  return listings({ ...ask, text: (name, other) => filters[name] ?? ask.text(name, other) })
})

let batches = 0
/** Returns listings in the order of their uuids. This looks random, but stays the same from page to page, so that no
 *  listing comes twice. Each call without a page number gets the next batch in this order. */
answer(room.RoomListRandom, (ask) => {
  const list = rooms.filter((one) => onShelf(one) && fitsFilter(ask, one)).sort((a, b) => (a.uuid < b.uuid ? -1 : 1))
  const from = ask.text('page') ? 0 : (batches++ * ask.limit) % (list.length || 1)
  return cards(ask, [...list.slice(from), ...list.slice(0, from)])
})

function maintainer(row: Row, me: Ask['me']): Maintainer | undefined {
  if (!isKept(row)) return undefined
  const { keeper, agency } = row
  const member = memberOf({ id: keeper }, agency)
  return { ...contactById(keeper), mechanism: member && showMember(member, me) }
}

function detail(ask: Ask, one: Room) {
  const entry = rowOf(one)
  // Only calls with `from_page` count as visits: forms and pickers load listings, too.
  const from_page = ask.number('from_page')
  if (from_page && ask.me) recordVisit(ask.me, one, from_page)
  if (from_page === visitPlace.publicPage && ask.me) recordLead(ask.me, one, 'view')
  if (from_page) roomHeat.set(one.id, (roomHeat.get(one.id) ?? 0) + 1)
  const { hand_house: _, ...sales } = showRow(entry, ask.me)
  const average = averagePrice(findEstate(one.with_room), one.JYLX) / (one.JYLX === '出售' ? 10_000 : 1)
  return {
    message: 'success',
    data: showRoom(one, ask.me),
    sales: {
      ...sales,
      editable: mayChangeRow(ask.me, entry),
      ProjectAvgPrice: Number(average.toFixed(2)) || undefined,
    },
    user: one.with_mechanism ? maintainer(entry, ask.me) : undefined,
  }
}
answer(
  [room.getroomErshoufang, broker.ershoufangRoom, room.SecondBusinessDetail, room.SecondRoomDetail, getRoom],
  (ask) => detail(ask, needRoom(ask, ask.text('id'))),
)
answer([broker.shangbanRoom, broker.newRoomShangbanInfo], (ask) => detail(ask, needRoom(ask, ask.text('shangban'))))
answer(room.roomDetail2, (ask) => detail(ask, needRoom(ask, ask.text('room'))))

const operations: Record<string, (ask: Ask, one: Room) => void> = {
  like: (ask, one) => {
    roomLikes.set(ask.user(), one.id, true)
    recordLead(ask.user(), one, 'like')
  },
  unlike: (ask, one) => roomLikes.set(ask.user(), one.id, false),
  collect: (ask, one) => {
    roomCollections.set(ask.user(), one.id, true)
    recordLead(ask.user(), one, 'collect')
  },
  uncollect: (ask, one) => roomCollections.set(ask.user(), one.id, false),
  zhuanfa: (ask, one) => {
    one.share_count = Number(one.share_count ?? 0) + 1
    if (ask.me) recordLead(ask.me, one, 'zhuanfa')
  },
  zixun: (ask, one) => recordLead(ask.user(), one, 'zixun'),
}
answer(room.secondRoomOperate, (ask) => {
  const operate = entryOf(operations, ask.text('type')) ?? refuse(404, '没有这个操作')
  operate(ask, needRoom(ask, ask.text('id')))
  return done
})

const mayOpen = (ask: Ask, row: string) => {
  const one = findRow(row)?.room
  return !!one && mayRead(one, ask.me)
}
answer(room.roomWatchList, (ask) => {
  const row = ask.text('with_room')
  return paged(ask, mayOpen(ask, row) ? publicFeedback(row, ask.me) : [])
})

answer([room.roomCollectList, broker.roomSalesCenterCollect], (ask) => {
  const me = ask.user()
  const type = ask.number('room_type')
  // `room_type` is a code of `offerType`, except that offices to let have 8.
  const wanted = type === 8 ? offerType.officeRent : type
  const list = collectedRows(me).filter(({ room: home, project }) =>
    home
      ? mayRead(home, me) && (!wanted || offerOf(home) === wanted)
      : mayReadEstate(project!, me) && (!wanted || wanted === offerType.project),
  )
  return paged({ ...ask, limit: ask.limitOr(100) }, list, (entry) => showRow(entry, ask.me))
})

/** Several agencies may sell a project: lists of all agencies' offers show it only once. */
const isMainRow = ({ project }: Row, at: number, shelf: Row[]) =>
  !project || (isOnSale(project) && shelf.findIndex((other) => other.project === project) === at)

answer([room.findHouseList, broker.ershoufangAllRoom, room.roomSalesCenterlist], (ask) => {
  const shelf = rows.filter(({ status }) => status === listingStatus.onShelf)
  const ofSomebody = ask.text('with_user') || ask.text('with_mechanism')
  const list = (ofSomebody ? shelf : shelf.filter(isMainRow)).filter(
    (entry) =>
      (!ask.text('with_user') || same(entry.keeper, ask.text('with_user'))) &&
      (!ask.text('with_mechanism') || same(entry.agency, ask.text('with_mechanism'))) &&
      fitsSale(ask, entry),
  )
  return paged(
    ask,
    sortedRooms(ask, list, (entry) => entry.room),
    (entry) => lightRow(showRow(entry, ask.me)),
  )
})

answer(room.houseService, () =>
  ok(
    agencies
      .filter(isOpen)
      .map(({ id, mechanism_name, mechanism_type, category = '', main_business, address = '', lat = '', lng = '' }) => {
        return { id, mechanism_name, mechanism_type, main_business: main_business || category, address, lat, lng }
      }),
  ),
)

/** The users who want to hear of a listing's new price, each with the page that the notice opens. */
const priceWatchers = new Map<Row, Map<number, string>>()
const hasPage = (path: string) => pages.some((page) => page.path === path.replace(/^\//, '').replace(/\?.*$/s, ''))
answer(room.getInfoNotice, (ask) => {
  const me = ask.user()
  const [row, path] = [findRow(ask.text('id')) ?? refuse(404, '房源不存在或已删除'), ask.text('path')]
  if (row.room) needRoom(ask, row.room.id)
  if (row.room) demandNoBlock(me, { id: keeperOf(row) }, '无法订阅该房源的变价提醒')
  if (!hasPage(path)) refuse(422, '页面地址不正确')
  priceWatchers.set(row, (priceWatchers.get(row) ?? new Map<number, string>()).set(me.id, path))
  return done
})
/** The price that readers saw last, for each listing whose price was changed while it was off the shelf. */
const lastPrices = new Map<Room, number>()
/** Notifies the users who asked for news of this price. If the listing is off the shelf, they are notified once it is
 *  back on the shelf. */
export function announcePrice(one: Room, before = lastPrices.get(one)): void {
  if (before === undefined || before === priceOf(one)) return
  if (!onShelf(one))
    return void (rowOf(one).status === listingStatus.offShelf && lastPrices.set(one, lastPrices.get(one) ?? before))
  lastPrices.delete(one)
  one.cut_at = priceOf(one) < before ? stamp() : undefined
  const content = `${one.name}，现价${priceOf(one)}${one.JYLX === '出售' ? '万元' : '元/月'}`
  for (const [to, path] of priceWatchers.get(rowOf(one)) ?? []) notify('newPrice', one, to, content, path)
}

answer(room.commentDetail, (ask) => {
  const review = agentReviews.get(ask.number('sales_center_comment_id'))
  if (!review || !mayOpen(ask, ask.text('sales_center_comment_id'))) return ok(null)
  // The page shows the agent who looks after the listing now, not the writer of the review.
  const row = findRow(review.sales_center_id)!
  const keeper = keeperOf(row)
  if (!keeper) return ok(review)
  const member = memberOf({ id: keeper }, row.agency)
  const user = { ...personById(keeper), user: personById(keeper).nickname }
  return ok({ ...review, userInfo: { user, mechanismWithUser: businessCard(member) } })
})

// Operations that no page calls any more

const shelved = (ask: Ask) => cards(ask, rooms.filter(onShelf))
for (const operation of [room.resellHouseList, room.hireHouseList, room.houseSale, room.highQuality])
  answer(operation, shelved)
answer(room.houseDetails, (ask) => detail(ask, needRoom(ask, ask.text('id') || ask.text('room_id'))))
answer(room.roomDetail, (ask) => detail(ask, needRoom(ask, ask.text('room_id'))))
