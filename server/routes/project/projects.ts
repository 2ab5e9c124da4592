/** New-home projects and communities: public pages, questions and reviews. */
import { projectQ, roomproject } from '../../../src/api/user'
import { newRoomProjectList, projectList, roomSalesCenterNew } from '../../../src/api/broker'
import * as news from '../../../src/api/news'
import * as room from '../../../src/api/room'
import { projectStatus, questionLength } from '../../../src/model/project'
import type { DictionaryOrder, NewHomeOrder } from '../../../src/model/sortOrders'
import { lightRow } from '../../../src/utils/lightRow'
import { lengthOf } from '../../../src/utils/written'
import { answer, refuse, type Ask } from '../../answers'
import { notify } from '../../data/events'
import { contactById, personById } from '../../data/agencyViews'
import { deals, isVoid } from '../../data/customers'
import {
  adviserLikes,
  activityEntries,
  estateComments,
  estateCommentsOn,
  estateCollections,
  estateLikes,
  estates,
  findEstate,
  questions,
  placeText,
} from '../../data/projects'
import { isInsider, mayRead } from '../../data/projectRights'
import { mayAnswer } from '../../data/roomRights'
import { blocks } from '../../data/relations'
import type { Viewer } from '../../data/people'
import { nextCommentId, nextQuestionId, type Estate } from '../../data/projectTypes'
import { estateCard, legacyOffer, showComment, showEstate } from '../../data/projectViews'
import { addSubmission } from '../../data/roomRecords'
import { averagePrice, findRow, isOnSale, onShelf, rooms } from '../../data/rooms'
import { roomCard } from '../../data/roomViews'
import { find, latestFirst, same, stamp } from '../../data/seed'
import { entryOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { correctionOf } from '../house/reports'
import { fitsProject } from '../house/roomFilter'
import { needEstate } from './access'

// Lists

const lightCard = (one: Estate) => lightRow(estateCard(one))

const opening = (one: Estate) => one.sell?.[0]?.ZXKPSJ ?? ''
const orders: Record<NewHomeOrder, (a: Estate, b: Estate) => number> = {
  1: (a, b) => Number(a.DJ) - Number(b.DJ),
  2: (a, b) => Number(b.DJ) - Number(a.DJ),
  3: (a, b) => (opening(a) < opening(b) ? -1 : 1),
  4: (a, b) => (opening(a) < opening(b) ? 1 : -1),
}

function newHomes(ask: Ask) {
  const list = estates.filter((one) => isOnSale(one) && fitsProject(ask, one))
  const order = entryOf(orders, ask.text('sort'))
  return paged(ask, order ? list.toSorted(order) : list, lightCard)
}
answer([room.newProjectList, newRoomProjectList], newHomes)
answer([room.houseList, room.newHouseList], newHomes)

answer(room.projectRandomNew, (ask) => {
  const list = estates.filter(isOnSale).toSorted((a, b) => (a.uuid < b.uuid ? -1 : 1))
  return paged(ask, list, lightCard)
})

const unitPrice = (one: Estate) => Number(one.DJ) || 0
const rent = (one: Estate) => averagePrice(one, '出租')
const dictionaryOrders: Record<DictionaryOrder, [figure: (one: Estate) => number, direction: number]> = {
  0: [unitPrice, 1],
  1: [unitPrice, -1],
  2: [rent, 1],
  3: [rent, -1],
}

/** Filters and sorts the projects for the building dictionary (楼盘字典). Here the argument `status` is the sort order,
 *  not the status of a project. */
function inDictionary(ask: Ask, list: Estate[]): Estate[] {
  const own = ask.text('mechanism') || ask.text('with_user')
  const shown = own ? latestFirst(list) : list.filter(({ status }) => status === projectStatus.published)
  const order = entryOf(dictionaryOrders, ask.text('status'))
  if (!order) return shown
  const [figureOf, direction] = order
  const ranks = new Map(shown.map((one) => [one, figureOf(one) * direction || Number.MAX_VALUE]))
  return shown.toSorted((a, b) => ranks.get(a)! - ranks.get(b)!)
}

/** With `is_fast`, these lists are the building dictionary (楼盘字典). */
answer(
  [room.roomProjectList, projectList, room.getSecondProject, room.hotSale, room.searchProject, projectQ, roomproject],
  (ask) => {
    const [q, status, region, kind, agency, creator] = [
      'q',
      'status',
      'SSCQ',
      'project_type',
      'mechanism',
      'with_user',
    ].map((name) => ask.text(name))
    const found = estates.filter(
      (one) =>
        (one.status === projectStatus.published || isInsider(one, ask.me)) &&
        placeText(one).includes(q!) &&
        (!region || (one.SSCQ ?? '').includes(region)) &&
        (!agency || same(one.with_mechanism, agency) || one.mechanism?.uuid === agency) &&
        (!creator || same(one.with_user, creator)) &&
        (!kind || kind === '不限' || one.LRLX === kind),
    )
    // Projects found by their name come first, unless `inDictionary` sorts them otherwise.
    found.sort((a, b) => Number(b.LPMC.includes(q!)) - Number(a.LPMC.includes(q!)))
    const list = ask.number('is_fast')
      ? inDictionary(ask, found)
      : found.filter((one) => !status || status === '0' || String(one.status) === status || agency !== '')
    return paged({ ...ask, limit: ask.limitOr(q ? 50 : 20) }, list, lightCard)
  },
)

// One project

answer([room.projectDetailNew, roomSalesCenterNew], (ask: Ask) => {
  const one = needEstate(ask, ask.text('new_project_id') || ask.text('sale_center_id'))
  one.hots = (one.hots ?? 0) + 1
  // The sales centre reads the utilities from `info`.
  const { YSLX, YDLX, SFYRQ, GNLX } = one.life ?? {}
  return ok({ ...showEstate(one, ask.me), info: { ...one.info, YSLX, YDLX, SFYRQ, GNLX } })
})
answer([room.projectDetails, room.roomProjectInfo, room.secondHouseDetail], (ask) => {
  const one = needEstate(ask, ask.text('id'))
  return ok({ ...showEstate(one, ask.me), ...legacyOffer(one) })
})

answer(room.getNewRecommend, (ask) => {
  for (const one of estates) {
    const unit = one.recommend?.find(({ id }) => same(id, ask.text('id')))
    const agent = Number(unit?.mechanism_with_user_id)
    if (unit && mayRead(one, ask.me)) return ok({ ...unit, userInfo: agent ? { user: contactById(agent) } : undefined })
  }
  return refuse(404, '该房源已下架')
})

answer(room.roomProjectRoomList, (ask) => {
  const one = needEstate(ask, ask.text('project_id'))
  const trade = ask.text('house_user_type')
  const list = rooms.filter((home) => home.with_room === one.id && onShelf(home) && (!trade || home.JYLX === trade))
  const sold = deals.filter((deal) => !isVoid(deal) && findRow(deal.row)?.room?.with_room === one.id).length
  // Earlier deals are invented: one for every 40 views (`hots`).
  const earlier = Math.floor((one.hots ?? 0) / 40)
  return {
    ...paged(ask, list, (home) => lightRow(roomCard(home, ask.me))),
    average_price: averagePrice(one, trade),
    total: list.length,
    total_deal: earlier + sold,
  }
})

const operations = {
  like: [estateLikes, true],
  unlike: [estateLikes, false],
  collect: [estateCollections, true],
  uncollect: [estateCollections, false],
} as const
answer(room.projectNewOperate, (ask) => {
  const one = needEstate(ask, ask.text('id'))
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
  const one = needEstate(ask, ask.text('room_id'))
  const activity = one.active?.find(({ id }) => same(id, ask.text('active_id'))) ?? refuse(404, '活动不存在')
  if ((activity.active_start ?? '') > stamp()) refuse(422, '活动未开始')
  if ((activity.active_end ?? '') < stamp()) refuse(422, '活动已结束')
  if (activityEntries.has(ask.user(), Number(activity.id))) refuse(422, '你已经报过名了')
  activityEntries.set(ask.user(), Number(activity.id), true)
  activity.total_number = Number(activity.total_number ?? 0) + 1
  return done
})

// Reviews and questions

answer(room.newProjectCommentList, (ask) =>
  paged(ask, estateCommentsOn(needEstate(ask, ask.text('new_project_id')).uuid, ask.me), (comment) =>
    showComment(comment, ask.me),
  ),
)
answer(room.newProjectComment, (ask) => {
  const one = needEstate(ask, ask.text('id'))
  const content = ask.text('comment').trim()
  if (!content) refuse(422, '评价内容不能为空')
  const by = ask.user().id
  const comment = { id: nextCommentId(), on: one.uuid, by, content, created_at: stamp(), likes: 0 }
  estateComments.unshift(comment)
  notify('estateComment', one, comment)
  return done
})

const isByUnblocked = (me: Viewer) => (said: { by: number }) => !blocks.has(me, said.by)
const showQuestion = ({ id, content, by, created_at, replies }: (typeof questions)[0], me: Viewer) => ({
  id,
  content,
  created_at,
  question_user: personById(by),
  reply_list: replies.filter(isByUnblocked(me)).map((reply) => ({ ...reply, reply_user: personById(reply.by) })),
})
answer(room.questionList, (ask) => {
  const one = findEstate(ask.text('new_project_id') || ask.text('project') || ask.text('sale_center_id'))
  if (!one || !mayRead(one, ask.me)) return ok([])
  const asked = questions.filter(({ project }) => project === one.id).filter(isByUnblocked(ask.me))
  return ok(asked.map((question) => showQuestion(question, ask.me)))
})
function needQuestion(ask: Ask) {
  const question = find(questions, ask.text('question_id')) ?? refuse(404, '问题已删除')
  needEstate(ask, question.project)
  return question
}
answer(room.questionDetail, (ask) => ok(showQuestion(needQuestion(ask), ask.me)))
answer(room.questionCreate, (ask) => {
  const one = needEstate(ask, ask.text('sale_center_id'))
  const content = ask.text('content').trim()
  const { least, most } = questionLength
  if (lengthOf(content) < least || lengthOf(content) > most) refuse(422, `回答限制${least}-${most}字内`)
  const question = {
    id: nextQuestionId(),
    project: one.id,
    by: ask.user().id,
    content,
    created_at: stamp(),
    replies: [],
  }
  questions.unshift(question)
  notify('estateQuestion', one, question)
  return done
})
answer(room.questionReply, (ask) => {
  const [me, question] = [ask.user(), needQuestion(ask)]
  if (!mayAnswer(me, needEstate(ask, question.project))) refuse(403, '只有楼盘所属机构的成员可以回答')
  const content = ask.text('content').trim() || refuse(422, '回答不能为空')
  const reply = { id: nextCommentId(), by: me.id, content, created_at: stamp() }
  question.replies.push(reply)
  notify('estateAnswer', question, reply)
  return done
})

answer(room.projectReport, (ask) => {
  addSubmission(ask.user().id, needEstate(ask, ask.text('id')).uuid, correctionOf(ask))
  return done
})
answer(room.roomProjectReport, (ask) => {
  const [me, one] = [ask.user(), needEstate(ask, ask.text('project_id'))]
  const correction = correctionOf(ask, '请选择纠错的类型')
  if (!correction.WT.trim()) refuse(422, '请详细描述你遇到的问题')
  addSubmission(me.id, one.uuid, correction)
  return done
})
