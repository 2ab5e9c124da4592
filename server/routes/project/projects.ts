/** New-home projects and communities: public pages, questions, reviews, and the forms that enter them. */
import type { Bag } from '../../../src/api/endpoint'
import * as news from '../../../src/api/news'
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import type { Building, Facility, HouseType, PlotInfo, Project } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { memberOf } from '../../data/agencies'
import { each, form, list, record, text, textOrNumber } from '../../fields'
import { contactById, personById } from '../../samples/cast'
import { deals } from '../../data/customers'
import {
  adviserLikes,
  activityEntries,
  addEstate,
  comments,
  commentsOn,
  estateCard,
  estateCollections,
  estateLikes,
  estates,
  findEstate,
  nextCommentId,
  nextPartId,
  nextQuestionId,
  questions,
  showComment,
  showEstate,
  type Estate,
} from '../../data/projects'
import { file } from '../../data/roomRecords'
import { averagePrice, onShelf, roomCard, rooms } from '../../data/rooms'
import { find, same, stamp } from '../../data/seed'
import { entryOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { actingAgency } from '../../identity'
import { fitsProject } from '../house/roomFilter'

const needEstate = (key: unknown): Estate => findEstate(key) ?? refuse(404, '楼盘数据有误')
const manages = (ask: Ask, one: Estate) => one.with_user === ask.user().id || !!memberOf(ask.user(), one.with_mechanism)
const managed = (ask: Ask, key: unknown) => {
  const one = needEstate(key)
  return manages(ask, one) ? one : refuse(403, '只有楼盘的录入机构可以修改')
}

// Lists

const opening = (one: Estate) => one.sell?.[0]?.ZXKPSJ ?? ''
const orders: Record<string, (a: Estate, b: Estate) => number> = {
  1: (a, b) => Number(a.DJ) - Number(b.DJ),
  2: (a, b) => Number(b.DJ) - Number(a.DJ),
  3: (a, b) => (opening(a) < opening(b) ? -1 : 1),
  4: (a, b) => (opening(a) < opening(b) ? 1 : -1),
}
const onSale = ({ fresh, status }: Estate) => fresh && status === 2

function newHomes(ask: Ask) {
  const list = estates.filter((one) => onSale(one) && fitsProject(ask, one))
  const order = entryOf(orders, ask.text('sort'))
  return paged(ask, order ? list.toSorted(order) : list, estateCard)
}
answer(room.newProjectList, newHomes)
answer(room.houseList, newHomes)

answer(room.projectRandomNew, (ask) => {
  const list = estates.filter(onSale).toSorted((a, b) => (a.uuid < b.uuid ? -1 : 1))
  return paged(ask, list, estateCard)
})

/** Searches and the building dictionary; without a word the recommended ones come first. */
answer(room.roomProjectList, (ask) => {
  const [q, status, region, kind, agency] = ['q', 'status', 'SSCQ', 'project_type', 'mechanism'].map((name) =>
    ask.text(name),
  )
  const list = estates.filter(
    (one) =>
      (one.status === 2 || (!!ask.me && manages(ask, one))) &&
      [one.LPMC, one.LPBC, one.LPDZ, one.SSSQ].join(' ').includes(q!) &&
      (!status || status === '0' || String(one.status) === status || agency !== '') &&
      (!region || (one.SSCQ ?? '').includes(region)) &&
      (!agency || same(one.with_mechanism, agency) || one.mechanism?.uuid === agency) &&
      (!kind || kind === '不限' || one.LRLX === kind),
  )
  return paged({ ...ask, limit: ask.number('limit', q ? 50 : 20) }, list, estateCard)
})

// One project

/** Two kinds of pages sort the places around a project by different words. */
const codes: Record<string, string> = { 交通: 'JT', 教育: 'JY', 医疗: 'YL', 生活: 'SH' }
answer(room.projectDetailNew, (ask: Ask) => {
  const one = needEstate(ask.text('new_project_id') || ask.text('sale_center_id'))
  one.hots = (one.hots ?? 0) + 1
  const coded = one.matching.map((place) => ({ ...place, type: codes[place.type] ?? place.type }))
  return ok({ ...showEstate(one, ask.me), matching: [...one.matching, ...coded] })
})
answer(room.projectDetails, (ask) => ok(showEstate(needEstate(ask.text('id')), ask.me)))

answer(room.getNewRecommend, (ask) => {
  for (const one of estates) {
    const unit = one.recommend?.find(({ id }) => same(id, ask.text('id')))
    if (unit)
      return ok({ ...unit, mechanism_with_user_id: one.with_user, userInfo: { user: contactById(one.with_user) } })
  }
  return refuse(404, '该房源已下架')
})

answer(room.roomProjectRoomList, (ask) => {
  const one = needEstate(ask.text('project_id'))
  const trade = ask.text('house_user_type')
  const list = rooms.filter((home) => home.with_room === one.id && onShelf(home) && (!trade || home.JYLX === trade))
  const sold = deals.filter(({ room_name = '' }) => room_name.includes(one.LPMC)).length
  return {
    ...paged(ask, list, (home) => roomCard(home, ask.me)),
    average_price: averagePrice(one, trade),
    total: list.length,
    total_deal: sold + (one.id % 23),
  }
})

const operations = {
  like: [estateLikes, true],
  unlike: [estateLikes, false],
  collect: [estateCollections, true],
  uncollect: [estateCollections, false],
} as const
answer(room.projectNewOperate, (ask) => {
  const one = needEstate(ask.text('id'))
  const type = ask.text('type')
  if (type === 'zhuanfa') one.share_count = (one.share_count ?? 0) + 1
  else {
    if (!Object.hasOwn(operations, type)) refuse(404, '没有这个操作')
    const [marks, wanted] = operations[type as 'like']
    marks.set(ask.user(), one.id, wanted)
  }
  return done
})
answer(room.projectSalesLike, (ask) => {
  const id = ask.number('id')
  if (!estates.some(({ advisers }) => advisers.some((one) => one.id === id))) refuse(404, '顾问不存在')
  adviserLikes.set(ask.user(), id, ask.text('type') === 'like')
  return done
})
answer(news.projectApply, (ask) => {
  const one = needEstate(ask.text('room_id'))
  const activity = one.active?.find(({ id }) => same(id, ask.text('active_id'))) ?? refuse(404, '活动不存在')
  if ((activity.active_end ?? '') < stamp()) refuse(422, '活动已结束')
  if (activityEntries.has(ask.user(), Number(activity.id))) refuse(422, '你已经报过名了')
  activityEntries.set(ask.user(), Number(activity.id), true)
  activity.total_number = Number(activity.total_number ?? 0) + 1
  return done
})

// Reviews and questions

answer(room.newProjectCommentList, (ask) =>
  paged(ask, commentsOn(needEstate(ask.text('new_project_id')).uuid), (comment) => showComment(comment, ask.me)),
)
answer(room.newProjectComment, (ask) => {
  const one = needEstate(ask.text('id'))
  const content = ask.text('comment').trim()
  if (!content) refuse(422, '评价内容不能为空')
  comments.unshift({ id: nextCommentId(), on: one.uuid, by: ask.user().id, content, created_at: stamp(), likes: 0 })
  return done
})

const showQuestion = ({ id, content, by, created_at, replies }: (typeof questions)[0]) => ({
  id,
  content,
  created_at,
  question_user: personById(by),
  reply_list: replies.map((reply) => ({ ...reply, reply_user: personById(reply.by) })),
})
answer(room.questionList, (ask) => {
  const one = findEstate(ask.text('new_project_id') || ask.text('project') || ask.text('sale_center_id'))
  return ok(questions.filter(({ project }) => project === one?.id).map(showQuestion))
})
const needQuestion = (ask: Ask) => find(questions, ask.text('question_id')) ?? refuse(404, '问题已删除')
answer(room.questionDetail, (ask) => ok(showQuestion(needQuestion(ask))))
answer(room.questionCreate, (ask) => {
  const one = needEstate(ask.text('sale_center_id'))
  const content = ask.text('content').trim()
  if (content.length < 5 || content.length > 50) refuse(422, '回答限制5-50字内')
  const question = {
    id: nextQuestionId(),
    project: one.id,
    by: ask.user().id,
    content,
    created_at: stamp(),
    replies: [],
  }
  questions.unshift(question)
  return done
})
answer(room.questionReply, (ask) => {
  const content = ask.text('content').trim()
  if (!content) refuse(422, '回答不能为空')
  needQuestion(ask).replies.push({ id: nextCommentId(), by: ask.user().id, content, created_at: stamp() })
  return done
})

for (const operation of [room.projectReport, room.roomProjectReport])
  answer(operation as typeof room.projectReport, (ask: Ask) => {
    const one = needEstate(ask.text('project_id') || ask.text('id'))
    if (!ask.text('WTD')) refuse(422, '请选择纠错的类型')
    if (!ask.text('WT').trim()) refuse(422, '请详细描述你遇到的问题')
    file(ask.user().id, one.uuid, form({})(ask.arg))
    return done
  })

// Entry

const estateForm = form({
  ...each(text, 'LRLX', 'LPMC', 'LPBC', 'LPFM', 'LPBQ', 'LPDZ', 'SSCQ', 'SSSQ', 'XZDZ', 'KFS', 'KFQY', 'XSZT'),
  ...each(textOrNumber, 'lat', 'lng', 'DJ'),
})
const fieldsOf = (sent: Bag) => estateForm(sent) as Partial<Project>

const buildingOf = (ask: Ask) => form({ LDMC: text })(ask.arg.room ?? {}) as Building
const houseType = form({
  ...each(text, 'HX', 'CX', 'HXT', 'HXMC', 'HXPMT', 'name', 'toward', 'img'),
  ...each(textOrNumber, 'id', 'MJ', 'CKZJ', 'price', 'area'),
})
const typesOf = (ask: Ask) => list(houseType)(ask.arg.house ?? []) as HouseType[]
const facility = record({ ...each(text, 'type', 'name', 'XXDZ'), ...each(textOrNumber, 'id', 'lng', 'lat') })
const facilitiesOf = (ask: Ask) => list(facility)(ask.arg.matching ?? []) as Facility[]

/** Nobody reviews on one machine: what is submitted passes after a minute. */
function submit(one: Estate, submitted: boolean) {
  one.status = submitted ? 1 : 0
  if (submitted) setTimeout(() => one.status === 1 && (one.status = 2), 60_000).unref()
  return ok({ id: one.id, is_repeat: false })
}

answer(room.secondHouseBasicAdd, (ask) => {
  const me = ask.user()
  const name = ask.text('LPMC').trim()
  if (!name) refuse(422, '请输入楼盘名称')
  const submitted = !!ask.number('is_submit')
  if (ask.text('id')) {
    const one = managed(ask, ask.text('id'))
    Object.assign(one, fieldsOf(ask.arg))
    return submit(one, submitted)
  }
  const known = estates.find(({ LPMC, SSCQ }) => LPMC === name && (!ask.text('SSCQ') || SSCQ === ask.text('SSCQ')))
  if (known) return ok({ id: known.id, is_repeat: true })
  return submit(addEstate({ ...fieldsOf(ask.arg), LPMC: name }, me.id, actingAgency(ask)), submitted)
})
answer(user.editProject, (ask) => {
  Object.assign(managed(ask, ask.text('id')), fieldsOf(ask.arg))
  return done
})

const plot = (known: PlotInfo | undefined, sent: unknown): PlotInfo => ({
  ...known,
  ...form({})(sent ?? {}),
  id: known?.id ?? nextPartId(),
})
function savePlot(ask: Ask) {
  const one = managed(ask, ask.text('id'))
  one.info = plot(one.info, ask.arg.info)
  one.life = plot(one.life, ask.arg.life)
  return done
}
answer(room.secondHouseInfoAdd, savePlot)
answer(room.secondHouseInfoEdit, savePlot)

/** Stores house types of a building: known ones change, new ones come last. */
function saveTypes(one: Estate, building: number, types: HouseType[]) {
  for (const type of types) {
    const known = type.id && one.house_type.find(({ id }) => same(id, type.id))
    if (known) Object.assign(known, type, { id: known.id })
    else one.house_type.push({ ...type, id: nextPartId(), with_building: building, updated_at: stamp() })
  }
  return one.house_type.filter(({ with_building }) => with_building === building)
}
const needBuilding = (one: Estate, id: string) =>
  one.building.find((building) => same(building.id, id)) ?? refuse(404, '楼栋不存在')

answer(room.buildingType, (ask) => {
  const one = managed(ask, ask.text('project'))
  const building = { ...buildingOf(ask), id: nextPartId(), with_room: one.id }
  if (!building.LDMC) refuse(422, '请输入楼栋名称')
  one.building.push(building)
  saveTypes(one, building.id, typesOf(ask))
  return done
})
answer(room.buildingEdit, (ask) => {
  const one = managed(ask, ask.text('project'))
  const building = needBuilding(one, ask.text('building'))
  Object.assign(building, buildingOf(ask), { id: building.id, with_room: one.id })
  const types = typesOf(ask)
  const left = new Set(types.map(({ id }) => String(id)))
  one.house_type = one.house_type.filter(
    ({ id, with_building }) => with_building !== building.id || left.has(String(id)),
  )
  saveTypes(one, Number(building.id), types)
  return done
})
answer(room.buildingHouseTypeAdd, (ask) => {
  const one = managed(ask, ask.text('project'))
  const building = needBuilding(one, ask.text('building'))
  return { message: 'success', house: saveTypes(one, Number(building.id), typesOf(ask)) }
})

answer(room.completeType, (ask) => {
  const one = managed(ask, ask.text('project'))
  for (const place of facilitiesOf(ask)) one.matching.push({ ...place, id: nextPartId() })
  return done
})
answer(room.completeTypeEdit, (ask) => {
  const one = managed(ask, ask.text('project'))
  for (const place of facilitiesOf(ask)) {
    const known = one.matching.find(({ id }) => same(id, place.id)) ?? refuse(404, '配套不存在')
    Object.assign(known, place, { id: known.id })
  }
  return done
})

answer(user.house_typeCreate, () => ok(['东', '东南', '南', '西南', '西', '西北', '北', '东北']))
answer(user.detailCreate, () =>
  ok({
    LRLX: ['住宅', '商铺', '写字楼'],
    XSZT: ['待售', '在售', '售罄', '尾盘'],
    matching: Object.keys(codes),
  }),
)
answer(user.projectHouse_type, (ask) => {
  const one = managed(ask, ask.text('id'))
  const { name, img, price, area, toward } = houseType(ask.arg)
  const type = {
    id: nextPartId(),
    name,
    img,
    price,
    area,
    toward,
    HX: name ?? '',
    MJ: area ?? '',
    CX: toward,
    HXT: img,
    updated_at: stamp(),
  }
  one.house_type.push(type)
  return done
})
