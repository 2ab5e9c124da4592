/** Who may read and who may change a record, and who gets its private part, such as a phone number. */
import { expect, it } from 'vitest'
import * as broker from '../src/api/broker'
import * as circle from '../src/api/circle'
import * as download from '../src/api/download'
import * as mine from '../src/api/mine'
import * as news from '../src/api/news'
import * as payment from '../src/api/payment'
import * as room from '../src/api/room'
import * as user from '../src/api/user'
import type { Operation } from '../src/api/endpoint'
import { frameKind } from '../src/model/chat'
import type { OrderKind } from '../src/tables/money'
import { as } from './as'
import { replyTo } from './chatSocket'
import { addAgency, agencyOf, joinAgency, members, setOpen } from './data/agencies'
import { chatBetween, addMessage } from './data/chats'
import { addPost, addRemark, challenges } from './data/circlePosts'
import {
  createClub,
  addMembership,
  membershipIn,
  newLabel,
  memberships,
  nextEntryId as nextPartId,
} from './data/circles'
import type { Club } from './data/circleTypes'
import { addComment } from './data/comments'
import { accept, leads, addClient, addDeal, addViewing, invite } from './data/customers'
import { nextActionId } from './data/customerTypes'
import { vouchers } from './data/coupons'
import { downloads, keepDownload } from './data/downloads'
import { askFriend, createGroup, requestsOf, type FriendRequest } from './data/groups'
import { invoices, issueInvoice, nextInvoiceId, invoiceTitles } from './data/invoices'
import { addNotice, messages } from './data/messages'
import { items, newItem, newTag, purchases, visits, type Item } from './data/news'
import { placeSale } from './data/orders'
import { people, type User } from './data/people'
import { addEstate, estateComments, estates, questions } from './data/projects'
import { nextCommentId, nextQuestionId } from './data/projectTypes'
import { block } from './data/postEndings'
import { follows } from './data/relations'
import { fileReport } from './data/reports'
import { commentRules, drafts, keepValuation, saveAgentReview, saveDraft } from './data/roomRecords'
import { enterRoom, rowOf } from './data/rooms'
import type { Room, Row } from './data/roomTypes'
import { ago } from './data/seed'
import { services } from './data/services'
import { earnings, nextEntryId, payouts, withdraw } from './data/wallets'
import { wareFor } from './data/wares'

type Call = ReturnType<typeof as>
const person = (name: string) => people.find(({ card_name, nickname }) => [card_name, nickname].includes(name))!
const users = new Map<Call, User>()
function caller(name: string, brand?: string): Call {
  const call = as(people.indexOf(person(name)) + 1, brand)
  users.set(call, person(name))
  return call
}

const [owner, former, partner] = [person('林晓雯'), person('贺佳宁'), person('谢俊豪')]
const AGENCY = 5001
const callers: Record<string, Call> = {
  guest: as(0),
  stranger: caller('石若曦'),
  owner: caller('林晓雯', '安居置业'),
  colleague: caller('庄永辉', '安居置业'),
  head: caller('周明远', '安居置业'),
  former: caller('贺佳宁'),
  rival: caller('潘少聪', '澜湾地产'),
  blocked: caller('吴思琪'),
  buyer: caller('蔡文博'),
  fan: caller('江雨桐'),
}

// Of all callers only `fan` follows `owner` and `former`. Both `owner` and `former` have blocked the caller `blocked`.
for (const author of [owner, former]) {
  for (const one of people) follows.set(one, author.id, one === person('江雨桐'))
  block(author, person('吴思琪'))
}
members.splice(
  members.findIndex(({ uid }) => uid === former.id),
  1,
)

/** Occurs in everything that only some callers may see. */
const SECRET = '13977'
let made = 0
const called = () => `记录${++made}号`

const client = (by: User) =>
  addClient(
    {
      name: called(),
      sex: '男',
      phone: `${SECRET}${100_000 + made}`,
      score: 1,
      demand: [{ GMLX: '买二手', FWLX: '住宅' }],
    } as never,
    by,
    AGENCY,
  )
function home(by: User, status: 1 | 5 | 8, agency = AGENCY): Room {
  const entry = enterRoom(
    { name: called(), LRLX: '住宅', JYLX: '出售', SJ: 100, MJ: 50, YZSJ: SECRET, with_room: estates[0]!.id } as never,
    by,
    agency,
  )
  entry.status = status
  return entry.room!
}
function article(by: User, values: Partial<Item> = {}): Item {
  const item = newItem({
    news_type: 0,
    by: by.id,
    title: called(),
    body: `<p>${'开头'.repeat(99)}${SECRET}</p>`,
    ...values,
  })
  items.unshift(item)
  if (item.price) purchases.set(person('蔡文博'), item.id, true)
  return item
}
/** A circle of the agency's head, with the callers `owner`, `colleague` and `buyer` as members. */
function club(price: number) {
  const one = createClub({ title: called(), avatar: '', themes: [], price, pay_type: 2, owner: person('周明远').id })
  for (const name of ['林晓雯', '庄永辉', '蔡文博']) addMembership(one, person(name).id)
  return one
}
const choosy = club(0)
choosy.config.is_approve = 1
const post = (by: User, price: number, values = {}) =>
  addPost({ club: club(price).id, by: by.id, content: `${called()}${'开头'.repeat(99)}${SECRET}`, ...values })

interface Kind {
  /** Creates a record, and returns the calls that read and change it. */
  (by: User): {
    read: (call: Call) => Promise<{ body: object }>
    shown?: string
    secret?: string
    /** Missing if nobody can change the record. */
    change?: (call: Call) => Promise<{ status: number }>
  }
}
const newsKind =
  (values?: Partial<Item>): Kind =>
  (by) => {
    const { uuid, title } = article(by, values)
    return {
      read: (call) => call(news.particulars, { new: uuid }),
      shown: title,
      change: (call) => call(news.homeCompile, { new: uuid, title: '改' } as never),
    }
  }
const listing =
  (status: 1 | 5, agency = AGENCY): Kind =>
  (by) => {
    const { id, name } = home(by, status, agency)
    return {
      read: (call) => call(room.getroomErshoufang, { id }),
      shown: name,
      change: (call) => call(room.SecondRoomEdit, { id, room: { name: '改' } } as never),
    }
  }
const postKind =
  (price: number, values?: object): Kind =>
  (by) => {
    const { id, content } = post(by, price, values)
    return {
      read: (call) => call(circle.circleArticleInfo, { circles_article_id: id }),
      shown: content.slice(0, 6),
      change: (call) => call(circle.circleArticleEdit, { circles_article_id: id, content: '改' } as never),
    }
  }

/** An order paid with money, so that an invoice can be requested. */
function order(by: User) {
  const ware = wareFor({ kind: 'NEWS_REWARD', name: called(), price: 100 })
  const sale = placeSale({ ware, by: by.id, agency: 0, about: '', total: 100, price: 100, channel: 'wechat' })
  return Object.assign(sale, { paid: true })
}
const billing = () => ({ FPTTMC: called(), TYSHXYDM: SECRET, SPRXM: '', SPRSJ: '', SPRYX: 'a@b.cn' })

/** Sends a chat frame in the form of a call. */
async function frame(call: Call, serverType: number, arg = {}) {
  const me = users.get(call)
  const body = me ? replyTo(me, { serverType, arg, to: '', socket: {} as never }) : []
  return { status: JSON.stringify(body).includes('"data":true') ? 200 : 403, body }
}

/** A cooperation between this user's listing and a customer of the partner. */
const cooperation =
  (status: 5 | 8): Kind =>
  (by) => {
    const [one, entry] = [client(partner), rowOf(home(by, status))]
    const invitation = invite({ side: 'room', from: by.id, rooms: [entry.id], clients: [one.id] })
    accept(invitation, { row: entry.id, client: one.id }, partner.id)
    return {
      read: (call) => call(user.clientID, { client: one.id }),
      shown: one.name,
      change: (call) => call(broker.inviteEnd, { invite: invitation.uuid, client_id: one.id, ZZYY: '' }),
    }
  }

const contract =
  (signed: (by: User) => object): Kind =>
  (by) => {
    const { id, room_name } = addDeal({ ...signed(by), status: 1, room_name: called(), buy_user: SECRET } as never)
    return {
      read: (call) => call(broker.contractDetail, { contract_id: id }),
      shown: room_name,
      change: (call) => call(broker.contractUpdate, { contract_id: id, YJZE: 1 } as never),
    }
  }

/** A private list, which only its owner can read. */
const own =
  (list: Operation<never, object>, make: (by: User, name: string) => void): Kind =>
  (by) => {
    const shown = called()
    make(by, shown)
    return { read: (call) => call(list, {} as never), shown, secret: shown }
  }

const circlePart =
  <P extends { id: number }>(
    list: Operation<{ circles_id: number }, object>,
    make: (club: Club, title: string) => P,
    edit: (call: Call, about: { circles_id: number; id: number; title: string }) => Promise<{ status: number }>,
  ): Kind =>
  () => {
    const [one, shown] = [club(99), called()]
    const about = { circles_id: one.id, id: make(one, shown).id, title: '改' }
    return { read: (call) => call(list, about), shown, change: (call) => edit(call, about) }
  }

const service =
  (kind: OrderKind, about: (by: User) => string): Kind =>
  (by) => {
    const orders = [order(by)]
    services.unshift({ id: nextEntryId(), orders, kind, about: about(by), until: '2099-01-01 00:00:00' })
    return { read: (call) => call(mine.orders, {}), shown: orders[0]!.system_order }
  }

const onListing =
  (
    status: 1 | 5,
    write: (row: Row, text: string, by: User) => void,
    read: (call: Call, row: Row) => Promise<{ body: object }>,
    change: (call: Call, row: Row) => Promise<{ status: number }>,
  ): Kind =>
  (by) => {
    const [row, shown] = [rowOf(home(by, status)), called()]
    write(row, shown, by)
    return { read: (call) => read(call, row), shown, change: (call) => change(call, row) }
  }

const kinds: Record<string, Kind> = {
  account: (by) => ({ read: (call) => call(user.getAppUserInfo), shown: by.u_number, secret: by.phone }),
  customer(by) {
    const { id, name } = client(by)
    return {
      read: (call) => call(user.clientID, { client: id }),
      shown: name,
      change: (call) => call(broker.updataClient, { id, score: 2 } as never),
    }
  },
  viewing(by) {
    const one = client(by)
    const { id } = addViewing({
      client: one.id,
      by: by.id,
      row: rowOf(home(by, 5)).id,
      DKRQ: '',
      address: '',
      status: 1,
    } as never)
    return {
      read: (call) => call(room.getClientWatchDetail, { id }),
      shown: one.name,
      change: (call) => call(room.clientWatchOperate, { id, describe: '好' } as never),
    }
  },
  'customer in a cooperation': cooperation(5),
  'the same, listing deleted': cooperation(8),
  'owner’s home with an agent'(by) {
    const [one, entry] = [client(partner), rowOf(home(by, 1, 0))]
    const { name } = entry.room!
    accept(
      invite({ side: 'room', from: by.id, rooms: [entry.id], clients: [one.id] }),
      { row: entry.id, client: one.id },
      1,
    )
    return { read: (call) => call(broker.newRoomCooperateList, { params: { limit: 1000 } }), shown: name, secret: name }
  },
  'offer to cooperate'(by) {
    const one = client(partner)
    const { uuid } = invite({ side: 'room', from: partner.id, rooms: [rowOf(home(by, 5)).id], clients: [one.id] })
    return {
      read: (call) => call(broker.roomCooperateList, { params: { invite: uuid } }),
      shown: one.name,
      secret: one.phone,
      change: (call) => call(broker.inviteConfirm, { invite: uuid }),
    }
  },
  contract: contract((by) => ({ by: by.id, agency: AGENCY })),
  'signed by an owner’s agent': contract((by) => ({ by: partner.id, agency: AGENCY, row: rowOf(home(by, 5, 0)).id })),
  'signed for an owner’s home': contract((by) => ({ by: by.id, agency: AGENCY, row: rowOf(home(partner, 5, 0)).id })),
  'books of the agency'(by) {
    const deal = { by: by.id, agency: AGENCY, status: 1, room_name: called(), CJRQ: '2024-05-01' }
    addDeal(deal as never)
    return { read: (call) => call(broker.getManagement, {} as never), shown: deal.room_name }
  },
  'income of the agency'() {
    const one = { id: nextEntryId(), by: agencyOf(AGENCY)!.uuid, price: 100, created_at: '', income_from: 1, status: 1 }
    earnings.unshift(one)
    return { read: (call) => call(mine.userIncome, {} as never), shown: `"id":${one.id}` }
  },
  'article for colleagues'() {
    const title = called()
    const made = callers.head!(broker.uploadPolicy, { title, detail: '正文', cover: 'a.jpg' } as never)
    return { read: async (call) => (await made, call(broker.policyList, {})), shown: title }
  },
  lead(by) {
    const one = home(by, 5)
    const lead = {
      id: nextActionId(),
      by: people[20]!.id,
      room: one.id,
      action: 'view' as const,
      status: 0,
      created_at: ago(0),
    }
    leads.unshift(lead)
    return {
      read: (call) => call(broker.clientActionList, {} as never),
      shown: one.name,
      change: (call) => call(broker.updataClientStatus, { id: lead.id, status: 1 }),
    }
  },
  'listing on the shelf': listing(5),
  'listing in review': listing(1),
  'owner’s own listing': listing(5, 0),
  'request to shelve a listing': onListing(
    1,
    ({ room }, name) => void (room!.name = name),
    (call) => call(broker.salesCenterMechanismList, { status: 1, limit: 1000 }),
    (call, { id }) => call(broker.salesCenterUpdateStatus, { id, status: 4 }),
  ),
  'follow-up on a listing': onListing(
    5,
    ({ room }, info, { id: by }) => room!.notes.push({ by, info, created_at: '' }),
    (call, row) => call(room.getroomErshoufang, { id: row.room!.id }),
    (call, row) => call(broker.newRoomFollow, { id: row.room!.id, info: '跟进', type: 'ershoufang' }),
  ),
  'banned words of a listing': onListing(
    5,
    ({ id: with_center }, word) => commentRules.set(with_center, { with_center, forbidden_words: [word] }),
    (call, { id }) => call(broker.roomForbiddenListWords, { with_center: id }),
    (call, { id }) => call(broker.roomForbiddenCreate, { with_center: id } as never),
  ),
  'agent’s review of a listing': onListing(
    5,
    ({ id }, selling_points) => saveAgentReview({ sales_center_id: id, selling_points }),
    (call, { id }) => call(room.commentDetail, { sales_center_comment_id: id }),
    (call, { id }) => call(room.commentCreate, { sales_center_id: id, selling_points: '改' }),
  ),
  'listing asked for'(by) {
    const one = home(person('周明远'), 1)
    Object.assign(rowOf(one), { keeper: by.id, before_status: 2 })
    return {
      read: (call) => call(room.getroomErshoufang, { id: one.id }),
      shown: one.name,
      change: (call) => call(broker.updateStatusByStatus, { id: rowOf(one).id, room_status: 8 }),
    }
  },
  'comment under a listing'(by) {
    const one = home(person('周明远'), 5)
    const comment = { id: nextCommentId(), on: one.uuid, by: by.id, content: called(), created_at: '', likes: 0 }
    estateComments.unshift(comment)
    return {
      read: (call) => call(room.houseCommentList, { id: one.uuid } as never),
      shown: comment.content,
      change: (call) => call(room.deleteComment, { comment_id: comment.id } as never),
    }
  },
  'project not yet submitted'(by) {
    const { id, LPMC } = addEstate({ LPMC: called(), status: 0 }, by.id, AGENCY)
    return {
      read: (call) => call(room.roomProjectInfo, id),
      shown: LPMC,
      change: (call) => call(user.editProject, { id, LPBC: '改' } as never),
    }
  },
  'agency in review'(by) {
    const agency = addAgency({ mechanism_name: called(), mechanism_type: '国家机构', bank_num: SECRET }, by)
    joinAgency(by, agency, 'F')
    const member = members.at(-1)!
    return {
      read: (call) => call(user.mechanisminfo, { mechanism: agency.uuid }),
      shown: agency.mechanism_name,
      change: (call) => call(user.updataMechanismUser, { mechanism: member.uuid, ZW: '改' } as never),
    }
  },
  'agency past its review'(by) {
    const agency = addAgency({ mechanism_name: called(), mechanism_type: '国家机构', bank_num: SECRET }, by)
    joinAgency(by, agency, 'F')
    setOpen(agency, true)
    const member = members.at(-1)!
    return {
      read: (call) => call(user.mechanisminfo, { mechanism: agency.uuid }),
      shown: agency.mechanism_name,
      change: (call) => call(user.updataMechanismUser, { mechanism: member.uuid, ZW: '改' } as never),
    }
  },
  'identity card of the head'(by) {
    const agency = addAgency({ mechanism_name: called(), mechanism_type: '企业', operate_card: SECRET }, by)
    joinAgency(by, agency, 'F')
    const { uuid } = members.at(-1)!
    joinAgency(person('庄永辉'), agency, 'C')
    return {
      read: (call) => call(user.mechanisminfo, { mechanism: agency.uuid }),
      shown: agency.mechanism_name,
      change: (call) => call(user.updataMechanismUser, { mechanism: uuid, ZW: '改' } as never),
    }
  },
  'question about a project'(by) {
    const { id: project } = addEstate({ LPMC: called(), status: 2 }, by.id, AGENCY)
    const question = {
      id: nextQuestionId(),
      project,
      by: people[20]!.id,
      content: called(),
      created_at: '',
      replies: [],
    }
    questions.unshift(question)
    const question_id = question.id
    return {
      read: (call) => call(room.questionDetail, { question_id }),
      shown: question.content,
      change: (call) => call(room.questionReply, { question_id, content: '答' }),
    }
  },
  article: newsKind(),
  'article for money': newsKind({ price: 5 }),
  'article for fans': newsKind({ view_scope: 3 }),
  'article with a time': newsKind({ at: Date.now() + 1e8 }),
  draft: newsKind({ draft: true }),
  'writer of an anonymous one'(by) {
    const { uuid } = article(by, { news_type: 4, anonymous: true })
    return {
      read: (call) => call(news.particulars, { new: uuid }),
      shown: `"uid":${by.id}`,
      secret: by.nickname,
      change: (call) => call(news.createrPay, { news_lists_id: uuid, charge_price: 0 } as never),
    }
  },
  'comment on an article'(by) {
    const item = article(person('周明远'))
    const { id, text } = addComment({ on: item.id, by: by.id, text: called() })
    return {
      read: (call) => call(news.homeComment, { new: item.uuid }),
      shown: text,
      change: (call) => call(news.delectComment, { comment: id }),
    }
  },
  'post in a free circle': postKind(0),
  'post for approved members': postKind(0, { club: choosy.id }),
  'post in a paid circle': postKind(99),
  'the same, term run out'(by) {
    const written = post(by, 99)
    for (const row of memberships) if (row.club === written.club) row.expires = '2020-01-01 00:00:00'
    return {
      read: (call) => call(circle.circleArticleInfo, { circles_article_id: written.id }),
      shown: written.content.slice(0, 6),
      change: (call) => call(circle.circleArticleEdit, { circles_article_id: written.id, content: '改' } as never),
    }
  },
  'post with a time': postKind(0, { publish_time: '2099-01-01 00:00' }),
  'challenge in a paid circle'(by) {
    const title = called()
    const id = nextPartId()
    const description = `${'规则'.repeat(99)}${SECRET}`
    const written = { by: by.id, description, total_days: 7, end_date: '', show_type: 0, created_at: ago(0) } as const
    challenges.push({ id, club: club(99).id, title, ...written })
    return { read: (call) => call(circle.circleClockInfo, { punch_clock_id: id } as never), shown: title }
  },
  'comment in a circle'(by) {
    const { id } = post(person('周明远'), 99)
    const remark = addRemark({ post: id, by: by.id, content: called() })
    return {
      read: (call) => call(circle.circleArticleCommentList, { circles_article_id: id } as never),
      shown: remark.content,
      change: (call) => call(circle.circleArticleCommentDelete, { circles_article_comment_id: remark.id }),
    }
  },
  'member of a circle'() {
    const about = { circles_id: club(99).id }
    const row = membershipIn(about.circles_id, person('蔡文博').id)!
    row.name = called()
    return {
      read: (call) => call(circle.circleUserList, about),
      shown: row.name,
      change: (call) => call(circle.circleUserRemove, { ...about, uid: row.uid }),
    }
  },
  'settings of a circle'() {
    const { id: circles_id, config } = club(99)
    Object.assign(config, { column_nickname: called(), joining_rep_content: SECRET })
    return {
      read: (call) => call(circle.circleManage, { circles_id }),
      shown: config.column_nickname,
      change: (call) => call(circle.circleManageEdit, { circles_id, watermark: 1 }),
    }
  },
  'label of a circle': circlePart(
    circle.circleLabelsList,
    ({ labels }, title) => labels[labels.push(newLabel(title, { is_all: 0 })) - 1]!,
    (call, about) => call(circle.circleLabelsUpdate, about as never),
  ),
  'column of a circle': circlePart(
    circle.circleColumnList,
    ({ columns }, title) => columns[columns.push({ id: nextPartId(), title }) - 1]!,
    (call, { id, title }) => call(circle.circleColumnEdit, { special_column_id: id, title }),
  ),
  'request to join a circle'() {
    const { uid, club: circles_id } = addMembership(club(0), person('洪世杰').id, 5, { status: 3 })
    return {
      read: (call) => call(circle.circleApprovalList, { circles_id }),
      shown: `"uid":${uid}`,
      change: (call) => call(circle.circleApprovalSuccess, { circles_id, uid }),
    }
  },
  notice(by) {
    addNotice({ to: by.id, type: 'notify', title: called(), content: SECRET })
    const { id, title } = messages[0]!
    return {
      read: (call) => call(user.noticeMessageList, { type: 'notify' } as never),
      shown: title,
      change: (call) => call(user.messageRead, { message_id: id }),
    }
  },
  download(by) {
    keepDownload({ by: by.id, files_type: 3, files_url: called() })
    const { id, files_url } = downloads[0]!
    return {
      read: (call) => call(download.list, { page: 1, files_type: 0 }),
      shown: files_url,
      change: (call) => call(download.topUp, { id }),
    }
  },
  'collection of works'(by) {
    const { id, name } = newTag(called(), by.id)
    return {
      read: (call) => call(news.newsTagAll, {}),
      shown: name,
      change: (call) => call(news.newsTagEdit, { id, name: '改' }),
    }
  },
  'draft of a listing'(by) {
    const name = called()
    const { key } = saveDraft(by, AGENCY, { name })
    return {
      read: (call) => call(room.commonGetHouse, { key } as never),
      shown: name,
      async change(call) {
        await call(room.commonDelHouse, { key } as never)
        return { status: drafts.some((draft) => draft.key === key) ? 404 : 200 }
      },
    }
  },
  'friend request'(by) {
    askFriend(person('洪世杰'), by)
    const [{ id }] = requestsOf(by) as [FriendRequest]
    return {
      read: (call) => call(user.newFriends, {}),
      shown: `"id":${id},`,
      change: (call) => call(user.acceptFriends, { request_id: id }),
    }
  },
  'reading history': own(news.userHistory, (by, title) =>
    visits.set(by, article(person('周明远'), { title }).id, true),
  ),
  report: own(news.userReport, ({ id: by }, title) =>
    fileReport({ by, title, report_reason1: '', report_reason2: '', report_desc: '' }),
  ),
  valuation: own(room.roomValuationList, ({ id: by }, LPMC) =>
    keepValuation({ by, project: { LPMC }, room_num: 3, area: 90, average_price: 1 }),
  ),
  'title for invoices': own(payment.invoiceTitleList, ({ id: by }, FPTTMC) =>
    invoiceTitles.unshift({ ...billing(), FPTTMC, FPTTLX: '1', id: nextInvoiceId(), by }),
  ),
  'service for an own listing': service('PERSON_PUBLISH', (by) => home(by, 5, 0).uuid),
  'service of the agency': service('MECHANISM_PUBLISH', () => agencyOf(AGENCY)!.uuid),
  'withdrawal of the agency'() {
    withdraw({ by: agencyOf(AGENCY)!.uuid, price: 100, card: SECRET })
    return { read: (call) => call(payment.incomeWithdrawList, {}), shown: `"id":${payouts[0]!.id},` }
  },
  order(by) {
    const { id, system_order, ware } = order(by)
    return {
      read: (call) => call(payment.getOrder, system_order),
      shown: ware.name,
      change: (call) => call(payment.invoiceApply, { order_ids: [id], ...billing() } as never),
    }
  },
  coupon(by) {
    const coupon_name = called()
    vouchers.unshift({ ...vouchers[0]!, by: by.id, coupon_name })
    return { read: (call) => call(mine.usecouponList, {} as never), shown: coupon_name }
  },
  invoice(by) {
    issueInvoice({ ...billing(), FPLX: 2, FPTTLX: 1 }, [order(by)])
    const { uuid, FPTTMC } = invoices[0]!
    return { read: (call) => call(payment.invoiceInfo, { uuid }), shown: FPTTMC }
  },
  'chat with a colleague'(by) {
    const chat = chatBetween(by, person('庄永辉'))
    const content = `${called()}${SECRET}`
    addMessage(chat, by, { messageType: 1, content, chatNo: '' })
    return {
      read: (call) => frame(call, frameKind.list),
      shown: content,
      change: (call) => frame(call, frameKind.pin, { chatWithUserId: chat.id }),
    }
  },
  'group chat'(by) {
    const { id, uuid, name } = createGroup(
      called(),
      by,
      [by, person('庄永辉')].map((one) => String(one.id)),
    )
    return {
      read: (call) => call(user.groupChatInterface, { uuid }),
      shown: name,
      change: (call) => call(user.editgroup, { imid: id, name: '改' }),
    }
  },
}

async function rightsOf(call: Call, { read, shown = '', secret = SECRET, change }: ReturnType<Kind>): Promise<string> {
  const text = JSON.stringify((await read(call)).body)
  const changed = (await change?.(call))?.status === 200
  return [text.includes(shown) && 'r', text.includes(secret) && 'k', changed && 'c'].filter(Boolean).join('') || '-'
}

/** r: may read the record. k: also gets its private or paid part. c: may change it. */
const TABLE = `
                             guest     stranger  owner     colleague head      former    rival     blocked   buyer     fan
account                      -         -         rk        -         -         rk        -         -         -         -
customer                     -         -         rkc       r         rkc       -         -         -         -         -
viewing                      -         -         rkc       r         rkc       -         -         -         -         -
customer in a cooperation    -         -         rkc       r         rkc       -         -         -         -         -
the same, listing deleted    -         -         rc        r         rkc       -         -         -         -         -
owner’s home with an agent   -         -         -         -         -         rk        -         -         -         -
offer to cooperate           -         -         rc        -         rk        -         -         -         -         -
contract                     -         -         rkc       -         rkc       -         -         -         -         -
signed by an owner’s agent   -         -         rkc       -         rkc       rkc       -         -         -         -
signed for an owner’s home   -         -         rkc       -         rkc       -         -         -         -         -
books of the agency          -         -         r         -         r         -         -         -         -         -
income of the agency         -         -         -         -         r         -         -         -         -         -
article for colleagues       -         -         r         r         r         -         -         -         -         -
lead                         -         -         rkc       -         -         -         -         -         -         -
listing on the shelf         r         r         rkc       r         rkc       r         r         r         r         r
listing in review            -         -         rkc       r         rkc       -         -         -         -         -
owner’s own listing          r         r         rkc       r         r         rkc       r         r         r         r
request to shelve a listing  -         -         -         -         rkc       -         -         -         -         -
follow-up on a listing       -         -         rkc       rc        rkc       -         -         -         -         -
banned words of a listing    -         -         rc        -         rc        -         -         -         -         -
agent’s review of a listing  r         r         rc        r         rc        r         r         r         r         r
listing asked for            -         -         r         r         rkc       -         -         -         -         -
comment under a listing      r         r         rc        rc        rc        rc        r         r         r         r
project not yet submitted    -         -         rc        r         rc        -         -         -         -         -
agency in review             -         -         rkc       -         -         rkc       -         -         -         -
agency past its review       r         r         rkc       r         r         rkc       r         r         r         r
identity card of the head    -         -         rkc       r         -         rkc       -         -         -         -
question about a project     r         r         rc        rc        rc        r         r         r         r         r
article                      rk        rk        rkc       rk        rk        rkc       rk        rk        rk        rk
article for money            r         r         rkc       r         r         rkc       r         r         rk        r
article for fans             -         -         rkc       -         -         rkc       -         -         -         rk
article with a time          -         -         rkc       -         -         rkc       -         -         -         -
draft                        -         -         rkc       -         -         rkc       -         -         -         -
writer of an anonymous one   -         -         rc        -         -         rc        -         -         -         -
comment on an article        r         r         rc        r         rc        rc        r         r         r         r
post in a free circle        rk        rk        rkc       rk        rk        rk        rk        rk        rk        rk
post for approved members    r         r         rkc       rk        rk        rk        r         r         rk        r
post in a paid circle        r         r         rkc       rk        rk        rk        r         r         rk        r
the same, term run out       r         r         rk        r         rk        rk        r         r         r         r
post with a time             -         -         rkc       -         -         rk        -         -         -         -
challenge in a paid circle   r         r         rk        rk        rk        rk        r         r         rk        r
comment in a circle          -         -         rc        r         rc        c         -         -         r         -
member of a circle           -         -         r         r         rc        -         -         -         r         -
settings of a circle         r         r         rk        rk        rkc       r         r         r         rk        r
label of a circle            -         -         -         -         rc        -         -         -         -         -
column of a circle           r         r         r         r         rc        r         r         r         r         r
request to join a circle     -         -         -         -         rc        -         -         -         -         -
notice                       -         -         rkc       -         -         rkc       -         -         -         -
download                     -         -         rc        -         -         rc        -         -         -         -
collection of works          -         -         rc        -         -         rc        -         -         -         -
draft of a listing           -         -         rc        -         -         -         -         -         -         -
friend request               -         -         rc        -         -         rc        -         -         -         -
reading history              -         -         rk        -         -         rk        -         -         -         -
report                       -         -         rk        -         -         rk        -         -         -         -
valuation                    -         -         rk        -         -         rk        -         -         -         -
title for invoices           -         -         rk        -         -         rk        -         -         -         -
service for an own listing   -         -         -         -         -         r         -         -         -         -
service of the agency        -         -         r         r         r         -         -         -         -         -
withdrawal of the agency     -         -         -         -         r         -         -         -         -         -
order                        -         -         rc        -         -         rc        -         -         -         -
coupon                       -         -         r         -         -         r         -         -         -         -
invoice                      -         -         r         -         -         r         -         -         -         -
chat with a colleague        -         -         rkc       rkc       -         rkc       -         -         -         -
group chat                   -         -         rc        rc        -         rc        -         -         -         -
`

it('gives each caller the rights of the current relation to the record', async () => {
  const names = Object.keys(callers)
  const line = (name: string, cells: string[]) =>
    [name.padEnd(28), ...cells.map((cell) => cell.padEnd(9))].join(' ').trimEnd()
  const rows = [line('', names)]
  for (const [name, kind] of Object.entries(kinds)) {
    const cells = []
    for (const [who, call] of Object.entries(callers))
      cells.push(await rightsOf(call, kind(who === 'former' ? former : owner)))
    rows.push(line(name, cells))
  }
  expect(`\n${rows.join('\n')}\n`).toBe(TABLE)
})
