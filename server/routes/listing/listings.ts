/** The agent's side of listings: pools, status changes, entry and drafts. */
import * as broker from '../../../src/api/broker'
import type { Bag } from '../../../src/api/endpoint'
import * as room from '../../../src/api/room'
import { roomLists } from '../../../src/tables/dictionary/room'
import type { AgentReview, Listing, ListingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, memberOf } from '../../data/agencies'
import { isParty } from '../../data/cooperations'
import { cooperationRows, findInvitation, invitations } from '../../data/customers'
import { runningService, wareFor } from '../../data/money'
import type { User } from '../../data/people'
import { findEstate } from '../../data/projects'
import {
  enterRoom,
  findRow,
  isHead,
  JOINT,
  keeps,
  mayManage,
  roomCard,
  rooms,
  roomVisits,
  rowOf,
  rows,
  showRow,
  visitPages,
  type Room,
  type Row,
} from '../../data/rooms'
import { agentReviews, commentRules, drafts, dropDraft, saveAgentReview, saveDraft } from '../../data/roomRecords'
import { DAY, same, stamp } from '../../data/seed'
import { each, form, list, number, text, textOrNumber } from '../../fields'
import { listOf, recordOf } from '../../json'
import '../../samples/listingSamples'
import { done, ok, paged } from '../../lists'
import { actingAgency } from '../../identity'
import { announcePrice, needRoom } from '../house/rooms'
import { fitsList, fitsPool, priceOf, sorted } from '../house/roomFilter'

export const needRow = (key: unknown): Row => findRow(key) ?? refuse(404, '房源不存在或已删除')

export { isHead }

// Pools

const pool = (ask: Ask, list: Row[]) =>
  paged(
    ask,
    sorted(
      ask,
      list.filter((row) => fitsPool(ask, row)),
      (row) => row.room,
    ),
    (row) => showRow(row, ask.me),
  )

/** One row for each pair on which the caller works; heads see all. A search also finds the customer's name. */
function cooperations(ask: Ask, agency: number) {
  const me = ask.user()
  const words = ask.text('name') || ask.text('search')
  const wordless: Ask = {
    ...ask,
    text: (name, other) => (['name', 'search'].includes(name) ? '' : ask.text(name, other)),
  }
  const list = cooperationRows(agency, me).filter(({ room_id, cooperate_uuid, cooperate_user }) => {
    const pair = { row: Number(room_id), client: Number(cooperate_user?.id) }
    const asked = cooperate_user?.name?.includes(words) ? wordless : ask
    return isParty(me, findInvitation(cooperate_uuid!)!, pair) && fitsPool(asked, needRow(room_id))
  })
  return sorted(ask, list, ({ room_id }) => needRow(room_id).room)
}

/** Whom an agency's card tells how much it offers sees the shelf alone. */
answer(room.adminAllHouse, (ask) => {
  const agency = agencyOf(ask.text('with_mechanism') || actingAgency(ask))
  if (!agency) return pool(ask, [])
  const inside = !!memberOf(ask.me, agency.id)
  if (ask.text('cooperate') === '1') return paged(ask, inside ? cooperations(ask, agency.id) : [])
  const keeper = ask.text('with_user')
  return pool(
    ask,
    rows.filter(
      (row) => row.agency === agency.id && (inside || row.status === 5) && (!keeper || same(row.keeper, keeper)),
    ),
  )
})

/** Those of the agency that the caller acts for, or a person's own. */
const keptBy = (ask: Ask) => {
  const [{ id }, acting] = [ask.user(), actingAgency(ask)]
  return ({ keeper, agency }: Row) => keeper === id && agency === acting
}
answer(room.adminMyHouse, (ask) => pool(ask, rows.filter(keptBy(ask))))

const listed = (ask: Ask, wanted: (one: Room) => boolean) =>
  paged(
    ask,
    rooms.filter((one) => rowOf(one).status !== 8 && wanted(one) && fitsList(ask, one)),
    (one) => roomCard(one, ask.me),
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
  const wanted = (one: Room) => (agency ? one.with_mechanism === agency : rowOf(one).status === 5)
  return listed(ask, (one) => recent(one) && wanted(one) && (!business || one.LRLX !== '住宅'))
}
answer(broker.newRoomFortyEightList, (ask) => lately(ask))
answer(broker.newRoomFortyEightShangBanList, (ask) => lately(ask, true))

/** Listings on which the agency works together with another agent. */
const shared = (ask: Ask, business = false) => {
  ask.user()
  const agency = actingAgency(ask)
  const together = new Set(invitations.filter(({ status }) => status === 1).flatMap(({ rooms: ids }) => ids))
  const wanted = (one: Room) => one.with_mechanism === agency && together.has(rowOf(one).id)
  return listed(ask, (one) => wanted(one) && (!business || one.LRLX !== '住宅'))
}
answer(broker.newRoomCooperateList, (ask) => shared(ask))
answer(broker.newShangbanCooperateList, (ask) => shared(ask, true))

answer(broker.roomHistoryList, (ask) => {
  const me = ask.user()
  const visits = roomVisits.of(me).filter(({ on }) => rowOf(needRoom(on)).status !== 8)
  return paged(ask, visits, ({ id, on, at }) => {
    const card = roomCard(needRoom(on), me)
    return { id, room: card, business: card.business, hots: card.hots, from_page: visitPages.get(id), created_at: at }
  })
})

// Status changes

/** An agency has one service for all its listings, a person one for each. */
function demandService({ agency, room: one }: Row) {
  if (!one) return
  if (agency && !runningService('MECHANISM_PUBLISH', agency)) refuse(500, '请先开通机构找房服务', { code: 500111 })
  if (!agency && ![one.uuid, one.id].some((key) => runningService('PERSON_PUBLISH', key)))
    refuse(500, '请先开通找房服务', { code: 500112 })
}

export function turn(row: Row, status: ListingStatus) {
  row.before_status = row.status
  row.status = status
}

const changes: Record<string, (me: User, row: Row) => void> = {
  1(me, row) {
    if (row.keeper || !memberOf(me, row.agency)) refuse(403, '该房源不在公共池中')
    Object.assign(row, { keeper: me.id, status: 1, before_status: 2, economic_man: [memberOf(me, row.agency)!.uuid] })
  },
  5(me, row) {
    if (!keeps(me, row)) refuse(403, '只有维护人可以上架该房源')
    if (![4, 6].includes(row.status)) refuse(422, '该房源当前不能上架')
    demandService(row)
    turn(row, 5)
  },
  6(me, row) {
    if (!keeps(me, row)) refuse(403, '只有维护人可以下架该房源')
    if (row.status !== 5) refuse(422, '该房源还未上架')
    turn(row, 6)
  },
  8(me, row) {
    if (!keeps(me, row)) refuse(403, '只能删除自己的房源')
    turn(row, 8)
  },
}

function change(ask: Ask, row: Row, status: string) {
  const me = ask.user()
  const step = Object.hasOwn(changes, status) ? changes[status]! : refuse(422, '不支持的状态')
  if (row.status === 8) refuse(404, '房源已删除')
  step(me, row)
  return done
}
answer(broker.updateStatusByStatus, (ask) => change(ask, needRow(ask.text('id')), ask.text('room_status')))
answer(broker.ershoufangUp, (ask) => change(ask, rowOf(needRoom(ask.text('ershoufang'))), '5'))
answer(broker.ershoufangDown, (ask) => change(ask, rowOf(needRoom(ask.text('ershoufang'))), '6'))
answer(room.deleteRoom, (ask) => change(ask, rowOf(needRoom(ask.text('id'))), '8'))
answer(broker.claimErshoufang, (ask) => change(ask, rowOf(needRoom(ask.text('id'))), '1'))
answer(broker.claimShangban, (ask) => change(ask, rowOf(needRoom(ask.text('id'))), '1'))

// Notes, comment rules and the agent's review

const managed = (ask: Ask, one: Room) => (mayManage(one, ask.user()) ? one : refuse(403, '只有房源所属机构可以操作'))

answer(broker.newRoomFollow, (ask) => {
  const one = managed(ask, needRoom(ask.text('id')))
  const info = ask.text('info').trim()
  if (!info) refuse(422, '跟进信息不能为空')
  one.notes.push({ by: ask.user().id, created_at: stamp(), info })
  return done
})
answer(broker.updateHouseRecording, (ask) => {
  ask.user()
  return done
})

const managedRow = (ask: Ask, id: string) => {
  const row = needRow(id)
  if (row.room) managed(ask, row.room)
  else if (!memberOf(ask.user(), row.agency)) refuse(403, '只有楼盘所属机构可以操作')
  return row
}
answer(broker.roomForbiddenListWords, (ask) => {
  const { id } = managedRow(ask, ask.text('with_center'))
  return ok(commentRules.get(id) ?? { with_center: id, comment_people_flag: 1, forbidden_flag: 0, forbidden_words: [] })
})
answer(broker.roomForbiddenCreate, (ask) => {
  const { id } = managedRow(ask, ask.text('with_center'))
  commentRules.set(id, {
    with_center: id,
    comment_people_flag: ask.number('comment_people_flag', 1),
    forbidden_flag: ask.number('forbidden_flag'),
    forbidden_words: listOf(ask.arg.forbidden_words).map(String).filter(Boolean),
  })
  return done
})

answer(room.commentCreate, (ask: Ask) => {
  const { id } = managedRow(ask, ask.text('sales_center_id'))
  if (!ask.text('selling_points').trim()) refuse(422, '请输入该房源核心卖点')
  const names = ['selling_points', 'unit_types_desc', 'community_introduction', 'surrounding_supporting', 'other_desc']
  const texts = Object.fromEntries(names.map((name) => [name, ask.text(name)])) as unknown as AgentReview
  saveAgentReview({ ...texts, sales_center_id: id, id: agentReviews.get(id)?.id }, ask.user().id)
  return done
})

// Entry

const onBusiness =
  `XM SJ ZJ QTYZ SJ_price ZJ_price DJ_price MJ XXDZ ZLC YT GG HY ZXQK WYZT XYZLSJ TCWLX JJQK KFZCGS GJSL
  LBJSL HYSSL SNT SWT HXT WYDZ YZSFZ BQ`.split(/\s+/)
const numbers = ['SJ', 'ZJ', 'MJ', 'SJ_price', 'ZJ_price', 'DJ_price']
const figure = (name: string, value: unknown) => (numbers.includes(name) && value !== '' ? number(value) : value)

const listingForm = form({
  ...each(text, 'name', 'cover', 'LRLX', 'JYLX', 'HX', 'CX', 'ZX', 'XXDZ', 'BQ', 'YT', 'XM', 'YZXM', 'YZSJ', 'YZSFZ'),
  with_room: textOrNumber,
})

/** Shops and offices keep what the form says in a record of their own, where `SJ` and `ZJ` are phone numbers. */
function listingOf(fields: Bag, LRLX: string): Partial<Listing> & Bag {
  if (LRLX === '住宅')
    return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, figure(name, value)]))
  const info: Bag = {}
  const common: Bag = {}
  for (const [name, value] of Object.entries(fields)) {
    if (onBusiness.includes(name)) info[name] = name === 'SJ' || name === 'ZJ' ? value : figure(name, value)
    else common[name] = value
  }
  return {
    ...common,
    BQ: String(info.BQ ?? ''),
    business: { business_info: info, business_rent: {} } as Listing['business'],
  }
}

answer(room.uploadRoomErshoufang, (ask) => {
  const me = ask.user()
  const form: Bag = listingForm(ask.arg.room ?? {})
  const LRLX = ask.text('roomType') || String(form.LRLX ?? '')
  if (!['住宅', '商铺', '写字楼'].includes(LRLX)) refuse(422, '请选择房源类型')
  if (!findEstate(form.with_room)) refuse(422, '请选择楼盘')
  if (!String(form.name ?? '').trim()) refuse(422, '请输入房源亮点')
  const JYLX = form.JYLX === '出租' ? '出租' : '出售'
  const price =
    LRLX === '住宅' ? (JYLX === '出售' ? form.SJ : form.ZJ) : JYLX === '出售' ? form.SJ_price : form.ZJ_price
  if (!(Number(price) > 0)) refuse(422, JYLX === '出售' ? '请输入售价' : '请输入租价')
  const agency = actingAgency(ask)
  const row = enterRoom({ ...listingOf(form, LRLX), LRLX: LRLX as Listing['LRLX'], JYLX }, me, agency)
  const { id, uuid } = row.room!
  // Any other status leads the form to the paid service.
  return { ...ok({ id, uuid }), checkInfo: { status: agency && runningService('MECHANISM_PUBLISH', agency) ? 1 : 0 } }
})

const ofHomes = ['YZXM', 'YZSJ', 'YZSFZ', 'SJ', 'ZJ', 'MJ', 'BQ']
answer(room.SecondRoomEdit, (ask) => {
  const one = managed(ask, needRoom(ask.text('id')))
  const before = priceOf(one)
  const sent = ask.fields({ ...each(listingForm, 'room', 'info', 'rent'), economic_man: list(text) })
  const { info, rent, economic_man } = sent
  const fields: Bag = sent.room ?? {}
  if (one.business) {
    const { business_info, business_rent } = one.business as Record<string, Bag>
    Object.assign(business_info!, listingOf({ ...info, ...fields }, one.LRLX).business?.business_info)
    Object.assign(one.business, { business_rent: { ...business_rent, ...rent } })
    one.BQ = String(business_info!.BQ ?? '')
  } else {
    for (const name of ofHomes)
      if (fields[name] !== undefined) Object.assign(one, { [name]: figure(name, fields[name]) })
    one.info = { ...one.info, ...info }
    one.rent = { ...one.rent, ...rent }
  }
  if (priceOf(one) !== before) announcePrice(one, before)
  if (economic_man) rowOf(one).economic_man = economic_man
  return done
})

answer(room.enterHouseFront, () => ok({ label: roomLists.labelSellList.map(({ name }) => name) }))

answer(room.enterHouse, (ask) => {
  const me = ask.user()
  const community = findEstate(ask.text('with_project')) ?? refuse(422, '请选择楼盘')
  const LRLX = (['住宅', '商铺', '写字楼'] as const)[ask.number('room_type')] ?? '住宅'
  const JYLX = ask.number('trade_type') ? '出售' : '出租'
  const [name, price, area] = [ask.text('name').trim(), ask.number('price'), ask.number('area')]
  if (!name || !(price > 0) || !(area > 0)) refuse(422, '请填写完整的房源信息')
  const pictures = ask.text('cover').split(',')
  const common = { name, BQ: ask.text('labels').replaceAll(',', '、'), cover: pictures[0], with_room: community.id }
  const form =
    LRLX === '住宅'
      ? { [JYLX === '出售' ? 'SJ' : 'ZJ']: price, YZXM: ask.text('user_name'), YZSJ: ask.text('user_phone') }
      : { [JYLX === '出售' ? 'SJ_price' : 'ZJ_price']: price, XM: ask.text('user_name'), SJ: ask.text('user_phone') }
  const fields = { ...common, ...form, MJ: area, SNT: pictures.join(JOINT) }
  enterRoom({ ...listingOf(fields, LRLX), LRLX, JYLX }, me, actingAgency(ask))
  return done
})

answer(room.commonSaveHouse, (ask) => {
  saveDraft(ask.user().id, recordOf(ask.arg.data))
  return done
})
answer(room.commonEditHouse, (ask) => {
  saveDraft(ask.user().id, recordOf(ask.arg.data), ask.text('key'))
  return done
})
answer(room.commonGetHouseList, (ask) => {
  const me = ask.user()
  const own = drafts.filter(({ by }) => by === me.id)
  return ok(own.map(({ key, data, create_time }) => ({ key, name: String(data.name ?? ''), create_time })))
})
answer(room.commonGetHouse, (ask) => {
  const me = ask.user()
  const draft = drafts.find(({ by, key }) => by === me.id && key === ask.text('key')) ?? refuse(404, '草稿已删除')
  return ok({ ...draft.data, key: draft.key })
})
answer(room.commonDelHouse, (ask) => {
  dropDraft(ask.user().id, ask.text('key'))
  return done
})

// Rewards

/** The commodity with which a reader thanks for a listing or a project. */
answer(broker.rewardGroup, (ask) => {
  ask.user()
  const key = ask.text('reward_type_id')
  const fresh = ask.text('group') === 'NEW_HOUSE_REWARD'
  const one = (fresh ? findEstate(key) : needRoom(key)) ?? refuse(404, '楼盘数据有误')
  const kind = fresh ? 'NEW_HOUSE_REWARD' : 'SECOND_HOUSE_REWARD'
  return ok({ commodity: wareFor({ kind, name: '赞赏作者', about: String(one.id), seller: one.with_user }).id })
})
