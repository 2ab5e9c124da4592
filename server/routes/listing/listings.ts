/** The agent's side of listings, rewards for agents, and the promotion of listings and projects. */
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import { cooperationStatus } from '../../../src/model/customer'
import { listingStatus, commentWriters, type ListingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, memberOf } from '../../data/agencies'
import { isParty } from '../../data/customerRights'
import { invitations } from '../../data/customers'
import { cooperationRows } from '../../data/customerViews'
import { endListing } from '../../data/endings'
import { wareFor } from '../../data/wares'
import type { OrderKind } from '../../../src/tables/money'
import { lightRow } from '../../../src/utils/lightRow'
import { runningService } from '../../data/services'
import { userOf, type User } from '../../data/people'
import { sellWhile } from '../../data/orders'
import { whenPaid } from '../../data/payments'
import { mayRead as mayReadEstate } from '../../data/projectRights'
import { findEstate } from '../../data/projects'
import { promote } from '../../data/promotions'
import { findRoom, findRow, isOnSale, rooms, roomVisits, rowOf, rows, setStatus, visitPages } from '../../data/rooms'
import { hasAskedFor, isKeeper, keeperOf, mayChangeRow, mayManage, mayRead } from '../../data/roomRights'
import type { Room, Row } from '../../data/roomTypes'
import { roomCard, showRow } from '../../data/roomViews'
import { agentReviews, commentRules, saveAgentReview } from '../../data/roomRecords'
import { DAY, same, stamp } from '../../data/seed'
import { each, text } from '../../fields'
import { listOf } from '../../json'
import '../../samples/listingSamples'
import { done, ok, paged } from '../../lists'
import { actingAgency } from '../../identity'
import { askForReview, reviewAgain } from '../agency/access'
import { announcePrice, needRoom } from '../house/rooms'
import { fitsList, fitsPool, sortedRooms } from '../house/roomFilter'

export function needRow(key: unknown): Row {
  const row = findRow(key)
  return row && row.status !== listingStatus.deleted ? row : refuse(404, '房源不存在或已删除')
}

// Pools

const pool = (ask: Ask, list: Row[]) =>
  paged(
    ask,
    sortedRooms(
      ask,
      list.filter((row) => fitsPool(ask, row)),
      (row) => row.room,
    ),
    (row) => lightRow(showRow(row, ask.me)),
  )

/** A search also covers the customers' names. */
function cooperations(ask: Ask, agency: number) {
  const me = ask.user()
  const words = ask.text('name') || ask.text('search')
  const wordless: Ask = {
    ...ask,
    text: (name, other) => (['name', 'search'].includes(name) ? '' : ask.text(name, other)),
  }
  const list = cooperationRows(agency, me).filter(({ room_id, cooperate_user }) => {
    const pair = { row: Number(room_id), client: Number(cooperate_user?.id) }
    const asked = cooperate_user?.name?.includes(words) ? wordless : ask
    return isParty(me, pair) && fitsPool(asked, needRow(room_id))
  })
  return sortedRooms(ask, list, ({ room_id }) => needRow(room_id).room)
}

answer(room.adminAllHouse, (ask) => {
  const agency = agencyOf(ask.text('with_mechanism') || actingAgency(ask))
  const inside = !!agency && !!memberOf(ask.me, agency.id)
  // Private owners can also work with agents.
  if (ask.text('cooperate') === '1')
    return paged(ask, ask.me && (inside || !agency) ? cooperations(ask, agency?.id ?? 0) : [])
  if (!agency) return pool(ask, [])
  const keeper = ask.text('with_user')
  return pool(
    ask,
    rows.filter(
      (row) =>
        row.agency === agency.id &&
        (inside || row.status === listingStatus.onShelf) &&
        (!keeper || same(row.keeper, keeper)),
    ),
  )
})

const keptBy = (ask: Ask) => {
  const [{ id }, acting] = [ask.user(), actingAgency(ask)]
  return ({ keeper, agency }: Row) => keeper === id && agency === acting
}
answer([room.adminMyHouse, broker.examineMechanismApi.salesCenterMyList], (ask) => pool(ask, rows.filter(keptBy(ask))))

const listed = (ask: Ask, wanted: (one: Room) => boolean) =>
  paged(
    ask,
    sortedRooms(
      ask,
      rooms.filter((one) => mayRead(one, ask.me) && wanted(one) && fitsList(ask, one)),
      (one) => one,
    ),
    (one) => lightRow(roomCard(one, ask.me)),
  )
answer(broker.newMyRoomErshoufangList, (ask) => {
  const isOwn = keptBy(ask)
  return listed(ask, (one) => isOwn(rowOf(one)))
})
answer(broker.newMyShangbanList, (ask) => {
  const isOwn = keptBy(ask)
  return listed(ask, (one) => one.LRLX !== '住宅' && isOwn(rowOf(one)))
})
const recent = (one: Room) => Date.parse(one.created_at) > Date.now() - 2 * DAY
const lately = (ask: Ask, business = false) => {
  ask.user()
  const agency = actingAgency(ask)
  const wanted = (one: Room) => (agency ? one.with_mechanism === agency : rowOf(one).status === listingStatus.onShelf)
  return listed(ask, (one) => recent(one) && wanted(one) && (!business || one.LRLX !== '住宅'))
}
answer(broker.newRoomFortyEightList, (ask) => lately(ask))
answer(broker.newRoomFortyEightShangBanList, (ask) => lately(ask, true))

const shared = (ask: Ask, business = false) => {
  ask.user()
  const agency = actingAgency(ask)
  const together = new Set(
    invitations.filter(({ status }) => status === cooperationStatus.accepted).flatMap(({ rooms: ids }) => ids),
  )
  const wanted = (one: Room) => one.with_mechanism === agency && together.has(rowOf(one).id)
  return listed(ask, (one) => wanted(one) && (!business || one.LRLX !== '住宅'))
}
answer(broker.newRoomCooperateList, (ask) => shared(ask))
answer(broker.newShangbanCooperateList, (ask) => shared(ask, true))

answer(broker.roomHistoryList, (ask) => {
  const me = ask.user()
  const visits = roomVisits.of(me).filter(({ on }) => mayRead(findRoom(on)!, me))
  return paged(ask, visits, ({ id, on, at }) => {
    const card = roomCard(findRoom(on)!, me)
    return { id, room: card, business: card.business, hots: card.hots, from_page: visitPages.get(id), created_at: at }
  })
})

// Status changes

/** Only listings with a paid find-house service (找房服务) can be put on the shelf. An agency's service covers all its
 *  listings. A private person needs one for each listing. */
function demandService({ agency, room: one }: Row) {
  if (!one) return
  if (agency && !runningService('MECHANISM_PUBLISH', agency)) refuse(500, '请先开通机构找房服务', { code: 500111 })
  if (!agency && !runningService('PERSON_PUBLISH', one.id)) refuse(500, '请先开通找房服务', { code: 500112 })
}

/** Puts a private person's new listing on the shelf once its service is paid. A listing that the owner has taken off
 *  the shelf stays off. */
whenPaid(['PERSON_PUBLISH'], ({ about }) => {
  const row = rowOf(findRoom(about)!)
  if (row.status === listingStatus.toShelve) setStatus(row, listingStatus.onShelf)
})

const demandKept = (me: User, row: Row, message: string) =>
  mayChangeRow(me, row) || refuse(403, hasAskedFor(me, row) ? '房源获取申请通过后才能操作' : message)

export function demandOnShelf({ status }: Row) {
  if (status !== listingStatus.onShelf) refuse(422, status === listingStatus.sold ? '该房源已成交' : '该房源还未上架')
}

const statusChanges: Record<string, (me: User, row: Row) => void> = {
  [listingStatus.inReview](me, row) {
    if (row.project && isKeeper(me, row) && row.status === listingStatus.toSubmit) return reviewAgain(row)
    // The user may tap again after a lost answer.
    if (hasAskedFor(me, row)) return
    if (row.keeper || !memberOf(me, row.agency)) refuse(403, '该房源不在公共池中')
    Object.assign(row, {
      keeper: me.id,
      status: listingStatus.inReview,
      before_status: listingStatus.inPool,
      economic_man: [memberOf(me, row.agency)!.uuid],
    })
    askForReview(row)
  },
  [listingStatus.onShelf](me, row) {
    demandKept(me, row, '只有维护人可以上架该房源')
    // A page may still show the button after the payment.
    if (row.status === listingStatus.onShelf) return
    if (row.status === listingStatus.inReview) refuse(422, '该房源待审核，机构管理员在“审批管理”中通过后才能上架')
    if (row.keeper && row.status === listingStatus.toSubmit)
      refuse(422, '该房源未通过审批，点“编辑”并保存后会再次提交审批')
    if (row.status !== listingStatus.toShelve && row.status !== listingStatus.offShelf)
      refuse(422, '该房源当前不能上架')
    demandService(row)
    setStatus(row, listingStatus.onShelf)
    if (row.room) announcePrice(row.room)
  },
  [listingStatus.offShelf](me, row) {
    demandKept(me, row, '只有维护人可以下架该房源')
    demandOnShelf(row)
    setStatus(row, listingStatus.offShelf)
  },
  [listingStatus.deleted](me, row) {
    demandKept(me, row, '只能删除自己的房源')
    if (row.status === listingStatus.sold) refuse(422, '该房源已成交')
    endListing(row, listingStatus.deleted)
  },
}

function change(ask: Ask, row: Row, status: string | ListingStatus) {
  const me = ask.user()
  const step = Object.hasOwn(statusChanges, status) ? statusChanges[status]! : refuse(422, '不支持的状态')
  step(me, row)
  return done
}
answer(broker.updateStatusByStatus, (ask) => change(ask, needRow(ask.text('id')), ask.text('room_status')))
answer(broker.ershoufangUp, (ask) => change(ask, rowOf(needRoom(ask, ask.text('ershoufang'))), listingStatus.onShelf))
answer(broker.ershoufangDown, (ask) =>
  change(ask, rowOf(needRoom(ask, ask.text('ershoufang'))), listingStatus.offShelf),
)
answer([room.deleteRoom, room.deleteShangban], (ask) =>
  change(ask, rowOf(needRoom(ask, ask.text('id'))), listingStatus.deleted),
)
answer(broker.claimErshoufang, (ask) => change(ask, rowOf(needRoom(ask, ask.text('id'))), listingStatus.inReview))
answer(broker.claimShangban, (ask) => change(ask, rowOf(needRoom(ask, ask.text('id'))), listingStatus.inReview))

// Notes, comment rules and the agent's review

const managed = (ask: Ask, one: Room) => (mayManage(one, ask.user()) ? one : refuse(403, '只有房源所属机构可以操作'))

answer(broker.newRoomFollow, (ask) => {
  const one = managed(ask, needRoom(ask, ask.text('id')))
  const info = ask.text('info').trim()
  if (!info) refuse(422, '跟进信息不能为空')
  one.notes.push({ by: ask.user().id, created_at: stamp(), info })
  return done
})
answer(broker.updateHouseRecording, (ask) => {
  ask.user()
  return done
})

export function changeableRow(ask: Ask, row: Row): Row {
  demandKept(ask.user(), row, '只有维护人和机构管理员可以修改')
  return row
}
const keptRow = (ask: Ask, id: string) => changeableRow(ask, needRow(id))

const rulesFor = (ask: Ask) => {
  const { id } = keptRow(ask, ask.text('with_center'))
  return (
    commentRules.get(id) ?? {
      with_center: id,
      comment_people_flag: commentWriters.everybody,
      forbidden_flag: 0,
      forbidden_words: [],
    }
  )
}
answer(broker.roomForbiddenListWords, (ask) => ok(rulesFor(ask)))
answer(broker.roomForbiddenCreate, (ask) => {
  const rules = rulesFor(ask)
  const { forbidden_words: words = rules.forbidden_words } = ask.arg
  commentRules.set(Number(rules.with_center), {
    with_center: rules.with_center,
    comment_people_flag: ask.number('comment_people_flag', Number(rules.comment_people_flag)),
    forbidden_flag: ask.number('forbidden_flag', Number(rules.forbidden_flag)),
    forbidden_words: listOf(words)
      .map((word) => text(word).trim())
      .filter(Boolean),
  })
  return done
})

answer(room.commentCreate, (ask: Ask) => {
  const { id } = keptRow(ask, ask.text('sales_center_id'))
  const names = ['selling_points', 'unit_types_desc', 'community_introduction', 'surrounding_supporting', 'other_desc']
  const review = {
    selling_points: '',
    ...agentReviews.get(id),
    ...ask.fields(each(text, ...names)),
    sales_center_id: id,
  }
  if (!review.selling_points.trim()) refuse(422, '请输入该房源核心卖点')
  saveAgentReview(review)
  return done
})

// Rewards and promotions

const demandStatus = (first: ListingStatus, last: ListingStatus) => (by: number, about: string) => {
  const [buyer, room, estate] = [userOf(by), findRoom(about), findEstate(about)]
  const status = room && mayRead(room, buyer) ? rowOf(room).status : undefined
  if (status === undefined ? !estate || !mayReadEstate(estate, buyer) : status < first || status > last)
    refuse(
      422,
      status === listingStatus.offShelf
        ? '该房源已下架'
        : (status ?? listingStatus.deleted) < listingStatus.offShelf
          ? '该房源还未上架'
          : '该房源已成交或已删除',
    )
}
sellWhile(['HOUSE_TRAFFIC_PAY'], (by, about) => {
  demandStatus(listingStatus.onShelf, listingStatus.onShelf)(by, about)
  if (!findRoom(about) && !isOnSale(findEstate(about)!)) refuse(422, '该楼盘已下架')
})
whenPaid(['HOUSE_TRAFFIC_PAY'], ({ about }) => promote(findRoom(about) ?? findEstate(about)))

/** What a user buys to reward the agent or owner who now looks after the listing or project. */
function thanksFor(key: string) {
  const thank = (kind: OrderKind, about: number, seller: number) =>
    wareFor({ kind, name: '赞赏作者', about: String(about), seller })
  const home = findRoom(key)
  if (home) return thank('SECOND_HOUSE_REWARD', home.id, keeperOf(rowOf(home)))
  const { id, with_user } = findEstate(key) ?? refuse(404, '楼盘数据有误')
  return thank('NEW_HOUSE_REWARD', id, with_user)
}
answer(broker.rewardGroup, (ask) => {
  ask.user()
  const key = ask.text('reward_type_id')
  if (ask.text('group') !== 'NEW_HOUSE_REWARD') needRoom(ask, key)
  return ok({ commodity: thanksFor(key).id })
})
sellWhile(['SECOND_HOUSE_REWARD', 'NEW_HOUSE_REWARD'], (by, about) => {
  demandStatus(listingStatus.onShelf, listingStatus.sold)(by, about)
  // The agent of a sold listing may have left the agency. Then nobody would receive the reward.
  if (!thanksFor(about).seller) refuse(422, '该房源暂无维护人')
})
