/** Circles with their members, posts, comments, clock-ins, columns and labels. */
import dayjs from 'dayjs'
import type {
  Circle,
  CircleArticle,
  CircleComment,
  CircleConfig,
  CircleMember,
  CircleRole,
  ContentKind,
  MemberSummary,
  PostChoices,
} from '../../src/model/circle'
import { personById, type Viewer } from '../samples/cast'
import { themeTitles } from '../samples/circleTexts'
import { elapsed } from './elapsed'
import { Marks } from './reactions'
import { userOf } from './people'
import { blocks } from './relations'
import { ago, DAY, find, same, sequence, stamp } from './seed'

interface Named {
  id: number
  title: string
}
export interface Label extends Named {
  /** 1 the owner's, 2 added while writing. */
  type: 1 | 2
  is_all: 0 | 1
  is_subject: 0 | 1
}
export interface Menu extends Named {
  is_show: 0 | 1
  /** Which posts it shows. */
  kind: 'all' | 'essence' | 'owner' | 'question' | 'homework' | 'clock' | 'file' | 'picture'
}

export interface Club {
  id: number
  number: string
  owner: number
  title: string
  avatar: string
  introduction: string
  highlights: string
  themes: Named[]
  /** Coins a year; 0 is free. */
  price: number
  pay_type: 1 | 2
  config: CircleConfig
  menus: Menu[]
  columns: Named[]
  labels: Label[]
  heat: number
  /** Coins earned, for the ranking. */
  income: number
  created_at: string
  /** The owner renews the circle itself every year. */
  expires: string
}

export interface Membership {
  id: number
  club: number
  uid: number
  /** The name on the member's card; without one the nickname stands. */
  name: string
  role: CircleRole
  /** 1 a member, 3 waits for the owner's approval. */
  status: 1 | 3
  notices: 0 | 1
  introduction: string
  created_at: string
  expires: string
  banned?: boolean
}

export interface Post {
  id: number
  club: number
  by: number
  /** 1 a post, 2 a question, 3 a homework topic. */
  type: 1 | 2 | 3
  content: string
  images: string[]
  attachments: string[]
  labels: number[]
  homework: number
  clock: number
  columns: number[]
  original: ContentKind
  details: Omit<PostChoices, 'is_original' | 'publish_time'>
  essence: boolean
  top: boolean
  heat: number
  likes: number
  asked?: number
  anonymous?: boolean
  /** A question for a fee: it doesn't use up a free one. */
  paid?: boolean
  /** Its fee is not paid yet. */
  pending?: boolean
  publish_time: string
  /** Of a scheduled post, the time at which it goes out. */
  created_at: string
}

export interface Remark {
  id: number
  post: number
  by: number
  content: string
  /** The thread that a reply belongs to, and whom it answers. */
  thread: number
  to: number
  pinned?: boolean
  created_at: string
}

export interface Clock {
  id: number
  club: number
  by: number
  title: string
  description: string
  total_days: number
  /** Empty for no end. */
  end_date: string
  /** 1: its entries show inside the challenge only. */
  show_type: 0 | 1
  created_at: string
}

const nextClubId = sequence(2_101)
const nextMembershipId = sequence(21_001)
const nextPostId = sequence(22_001)
const nextRemarkId = sequence(23_001)
export const nextEntryId = sequence(24_001)

export const postLikes = new Marks()
export const postCollections = new Marks()
export const postVisits = new Marks()
/** Members whose posts the viewer hides, by membership. */
export const shields = new Marks()

export const themes = themeTitles.map((title, at) => ({ id: nextEntryId(), title, sort: at + 1 }))

const config = (price: number): CircleConfig => ({
  joining_method: price ? 2 : 1,
  share_theme: 1,
  search_user: 1,
  publish_permission: 1,
  new_member_delay: 0,
  comment_permission: 1,
  anonymous_question: 1,
  free_question_times: 3,
  new_member_read_limit: 0,
  web_download: 0,
  copy_forbidden: 0,
  recording: 0,
  watermark: 0,
  joining_rep_is: 1,
  joining_rep_content: '欢迎加入！先看看置顶的圈规，再用一句话介绍自己吧。',
  is_approve: 0,
  no_new_join: 0,
  first_renew: 0.8,
  centre_renew: 0.9,
  after_renew: 1,
  alarm_clock_article_quantity: 0,
  column_nickname: '',
})

const menus = (): Menu[] =>
  (
    [
      ['all', '全部'],
      ['essence', '精华'],
      ['owner', '只看圈主'],
      ['question', '问答'],
      ['homework', '作业'],
      ['clock', '打卡'],
      ['file', '文件'],
      ['picture', '图片'],
    ] as const
  ).map(([kind, title]) => ({ id: nextEntryId(), kind, title, is_show: 1 }))

export const label = (title: string, values: Partial<Label> = {}): Label => {
  return { id: nextEntryId(), title, type: 1, is_all: 1, is_subject: 1, ...values }
}

const nextYear = (from = Date.now()) => stamp(from + 365 * DAY)

type NewClub = Pick<Club, 'title' | 'avatar' | 'themes' | 'price' | 'pay_type' | 'owner'>
function club(values: NewClub & Partial<Club>): Club {
  const id = nextClubId()
  return {
    id,
    number: String(660_000 + id * 13),
    introduction: '',
    highlights: '',
    config: config(values.price),
    menus: menus(),
    columns: [],
    labels: [],
    heat: 0,
    income: 0,
    created_at: stamp(),
    expires: nextYear(),
    ...values,
  }
}

/** With a fixed term all memberships end on the day of the year on which the circle began. */
export function termOf({ pay_type, created_at }: Club, from = Date.now()): string {
  if (pay_type === 2) return nextYear(from)
  let end = dayjs(created_at)
  while (end.valueOf() <= from) end = end.add(1, 'year')
  return stamp(end.valueOf())
}

export const memberships: Membership[] = []
/** Anybody's entry in a circle, also one that waits for approval or is banned. */
export const entryIn = (id: number, uid: unknown) => memberships.find((one) => one.club === id && same(one.uid, uid))
export function enlist(one: Club, uid: number, role: CircleRole = 5, values: Partial<Membership> = {}): Membership {
  const known = entryIn(one.id, uid)
  if (known) return Object.assign(known, { role: Math.min(known.role, role), ...values })
  const member: Membership = {
    id: nextMembershipId(),
    club: one.id,
    uid,
    name: '',
    role,
    status: 1,
    notices: 1,
    introduction: '',
    created_at: stamp(),
    expires: termOf(one),
    ...values,
  }
  memberships.push(member)
  return member
}

export const clocks: Clock[] = []
/** Latest first, like the remarks of a post. */
export const posts: Post[] = []
export const remarks: Remark[] = []

export const noDetails: Post['details'] = { theme_ids: [], remark: '', address_name: '', address: '', lng: '', lat: '' }

/** Puts a post where its time belongs. */
export function putInOrder(post: Post): void {
  dropFrom(posts, (other) => other === post)
  const at = posts.findIndex(({ created_at }) => created_at <= post.created_at)
  posts.splice(at < 0 ? posts.length : at, 0, post)
}

export function addPost(values: Pick<Post, 'club' | 'by' | 'content'> & Partial<Post>): Post {
  const post: Post = {
    id: nextPostId(),
    type: 1,
    images: [],
    attachments: [],
    labels: [],
    homework: 0,
    clock: 0,
    columns: [],
    original: 0,
    details: noDetails,
    essence: false,
    top: false,
    heat: 0,
    likes: 0,
    publish_time: '',
    created_at: stamp(),
    ...values,
  }
  putInOrder(post)
  return post
}

export function addRemark(values: Pick<Remark, 'post' | 'by' | 'content'> & Partial<Remark>): Remark {
  const remark = { id: nextRemarkId(), thread: 0, to: 0, created_at: stamp(), ...values }
  remarks.unshift(remark)
  return remark
}

export const clubs: Club[] = []
export const ownedBy = (owners: number[]) => clubs.filter(({ owner }) => owners.includes(owner))
export const findClub = (id: unknown) => clubs.find((one) => same(one.id, id))

export function createClub(values: NewClub & Partial<Club>): Club {
  const one = club(values)
  clubs.push(one)
  enlist(one, values.owner, 1, { created_at: one.created_at })
  return one
}

function dropFrom<T>(rows: T[], gone: (row: T) => boolean): void {
  for (let at = rows.length - 1; at >= 0; at--) if (gone(rows[at]!)) rows.splice(at, 1)
}
export const removeRemark = (id: number) => dropFrom(remarks, (one) => one.id === id || one.thread === id)

/** With everything that was written in it. */
export function dissolve(one: Club): void {
  const written = new Set(posts.filter((post) => post.club === one.id).map(({ id }) => id))
  dropFrom(remarks, ({ post }) => written.has(post))
  for (const rows of [posts, clocks, memberships] as { club: number }[][]) dropFrom(rows, (row) => row.club === one.id)
  dropFrom(clubs, (other) => other === one)
}

export const membersOf = (one: Club) =>
  memberships.filter(({ club: id, status, banned }) => id === one.id && status === 1 && !banned)
export const memberOf = (user: { id: number } | undefined, id: number) =>
  user && memberships.find((one) => one.club === id && one.uid === user.id && one.status === 1 && !one.banned)
/** A member, or somebody whose request to join waits for approval. */
export const hasApplied = (me: Viewer, one: Club) => {
  const entry = entryIn(one.id, me?.id)
  return !!entry && !entry.banned
}
/** Owner, partners and guests take questions. */
export const respondentsOf = (one: Club) =>
  membersOf(one)
    .filter(({ role }) => role <= 3)
    .toSorted((a, b) => a.role - b.role)

/** The owner has not opened the next year of service. */
export const isExpired = (one: Club) => one.expires < stamp()
const daysTo = (date: string) => Math.trunc((Date.parse(date) - Date.now()) / DAY)
/** 0 in service, 1 expired, 2 the next year can be opened. */
export const serviceState = (one: Club) => (isExpired(one) ? 1 : daysTo(one.expires) < 30 ? 2 : 0)
/** Only the ordinary members of a paid circle have a term. */
export const paysFor = ({ role, club: id }: Membership) => role === 5 && !!findClub(id)?.price
export const isLapsed = (member: Membership) => paysFor(member) && member.expires < stamp()

/** Whether the viewer is a member for this post: a lapsed one is, for what was written until the end. */
export function isInside(post: Post, me: Viewer): boolean {
  const member = memberOf(me, post.club)
  return !!member && (!isLapsed(member) || post.created_at <= member.expires)
}
/** A paid circle's posts are for its members. */
export const mayRead = (post: Post, me: Viewer) =>
  !findClub(post.club)?.price || post.by === me?.id || isInside(post, me)

// As the app sees them

export const findPost = (id: unknown) => find(posts, id)
const roleTexts = ['', '圈主', '合伙人', '嘉宾', '管理员', '成员']

export const nameOf = ({ name, uid }: Pick<Membership, 'name' | 'uid'>) => name || userOf(uid)!.nickname

export function showMembership({
  uid,
  club: _,
  notices,
  introduction,
  banned: _b,
  expires,
  ...member
}: Membership): CircleMember {
  const user = personById(uid)
  return {
    ...member,
    uid,
    name: nameOf({ ...member, uid }),
    avatar: user.avatar,
    role_text: roleTexts[member.role],
    is_dynamic_message: notices,
    camp_introduction: introduction,
    expiration_date: expires,
    user,
    user_model: user,
  }
}

/** Who writes: the membership, or for someone who has left, the person. */
const author = (id: number, uid: number): CircleMember => {
  const member = entryIn(id, uid)
  if (member) return showMembership(member)
  const { nickname, avatar } = personById(uid)
  return { id: 0, uid, name: nickname, avatar, role_text: '成员' }
}

/** Owner, partner and administrator. */
export const manages = (me: Viewer, id: number) => [1, 2, 4].includes(memberOf(me, id)?.role ?? 5)

const NAMELESS: CircleMember = { id: 0, uid: 0, name: '匿名成员', avatar: '', role_text: '成员' }
/** Who asked anonymously stays unnamed in the talk under the question too. */
const isNameless = (post: Post, uid: number, me: Viewer) => post.anonymous && uid === post.by && uid !== me?.id
const speaker = (post: Post, uid: number, me: Viewer) => (isNameless(post, uid, me) ? NAMELESS : author(post.club, uid))

/** Comments and replies, without those of people whom the viewer has blocked and can tell by name. */
export const talkOn = (post: Post, me: Viewer) =>
  remarks.filter((one) => one.post === post.id && !blocks.has(me, isNameless(post, one.by, me) ? 0 : one.by))

/** The threads that the viewer may read, pinned ones first. */
export const remarksOn = (post: Post, me: Viewer) =>
  isInside(post, me)
    ? talkOn(post, me)
        .filter(({ thread }) => !thread)
        .sort((a, b) => Number(!!b.pinned) - Number(!!a.pinned))
    : []

export function showRemark(remark: Remark, me: Viewer): CircleComment {
  const post = findPost(remark.post)!
  const answered = remark.to ? speaker(post, remark.to, me) : undefined
  const replies = remark.thread ? [] : talkOn(post, me).filter(({ thread }) => thread === remark.id)
  return {
    id: remark.id,
    content: remark.content,
    created_at: elapsed(Date.parse(remark.created_at)),
    is_delete: remark.by === me?.id || manages(me, post.club),
    to_uid: answered?.uid ?? 0,
    circles_user_model: speaker(post, remark.by, me),
    ...(answered && { reply_person: { name: answered.name } }),
    son: replies.toReversed().map((reply) => showRemark(reply, me)),
  }
}

export const likesOf = (post: Post) => post.likes + postLikes.count(post.id)
export const daysIn = ({ created_at }: Membership) =>
  Math.max(1, Math.ceil((Date.now() - Date.parse(created_at)) / DAY))

function summaryOf(id: number, uid: number): MemberSummary {
  const { name, avatar } = author(id, uid)
  const member = entryIn(id, uid)
  const written = posts.filter((post) => post.club === id && post.by === uid && !post.anonymous && isOut(post))
  return {
    id: uid,
    avatar,
    nickname: name,
    days: member ? daysIn(member) : 0,
    release_count: written.length,
    like_count: written.reduce((sum, post) => sum + likesOf(post), 0),
  }
}

export const excerpt = (text: string) => (text.length > 100 ? `${text.slice(0, 100)}…` : text)

/** What the viewer may do with a post: codes, and the entries of its menu. */
function rights(post: Post, me: Viewer) {
  const own = post.by === me?.id
  const head = manages(me, post.club)
  const list = [head && '置顶', head && '精华', head && '专栏', own && '修改', (own || head) && '删除'].filter(
    (value) => value !== false,
  )
  return { id: head ? [1, 2, 3] : [], list: list.map((value) => ({ value })) }
}

export function showPost(post: Post, me: Viewer): CircleArticle {
  const one = findClub(post.club)!
  const open = mayRead(post, me)
  const topic = findPost(post.homework)
  const clock = clocks.find(({ id }) => id === post.clock)
  const writer = speaker(post, post.by, me)
  const threads = remarksOn(post, me)
  return {
    id: post.id,
    circle_id: one.id,
    uid: writer.uid,
    type: post.type,
    content: open ? post.content : excerpt(post.content),
    introduction: excerpt(post.content),
    images: open ? post.images : post.images.slice(0, 1),
    attachments: open ? post.attachments : [],
    label_data: one.labels.filter(({ id }) => post.labels.includes(id)),
    task_id: post.homework,
    task_data: topic && { id: topic.id, introduction: excerpt(topic.content) },
    ...(post.asked && { question_data: { answer_circles_user_model: author(one.id, post.asked) } }),
    punch_clock_id: post.clock,
    ...(clock && { punch_clock_data: { id: clock.id, title: clock.title } }),
    special_column_id: post.columns[0] ?? 0,
    is_join: isInside(post, me),
    is_like: postLikes.has(me, post.id),
    is_collection: postCollections.has(me, post.id),
    is_original: post.original,
    ...post.details,
    is_essence: post.essence ? 1 : 0,
    is_top: post.top,
    is_manager: manages(me, one.id),
    is_headgear: writer.role === 1,
    heat: post.heat,
    circles_user_id: writer.id,
    circles_user_model: writer,
    ...(post.anonymous ? { anonymous: 1 } : { writer: summaryOf(one.id, post.by) }),
    circles_model: { id: one.id, title: one.title },
    article_comment: {
      list: threads.slice(0, 3).map((remark) => showRemark(remark, me)),
      count: talkOn(post, me).length,
    },
    publish_time: post.publish_time,
    created_at: post.created_at,
    created_at_go: elapsed(Date.parse(post.created_at)),
    role_list: rights(post, me),
  } as CircleArticle
}

export const isOut = ({ pending, publish_time }: Post) => !pending && (!publish_time || publish_time <= stamp())
export const postsOf = (one: Club) => posts.filter((post) => post.club === one.id && isOut(post))

/** A circle may keep its ordinary members from what was written more than 60 days before they came. */
export function isBeforeTheirTime(post: Post, me: Viewer): boolean {
  const member = findClub(post.club)?.config.new_member_read_limit ? memberOf(me, post.club) : undefined
  return member?.role === 5 && post.created_at < stamp(Date.parse(member.created_at) - 60 * DAY)
}

/** Whether the post exists for the viewer, in a list or by its id. */
export const isVisible = (post: Post, me: Viewer) =>
  !post.pending && (post.by === me?.id || (isOut(post) && !isBeforeTheirTime(post, me)))

/** Some labels keep their posts to their own list. */
function belongsUnder(post: Post, labelId: number): boolean {
  const keeping = findClub(post.club)!.labels.filter(({ id, is_subject }) => !is_subject && post.labels.includes(id))
  return !keeping.length || keeping.some(({ id }) => id === labelId)
}

/** An anonymous post stays: if it went with a member's others, it would be known as theirs. */
const isShielded = (post: Post, me: Viewer) => !post.anonymous && shields.has(me, entryIn(post.club, post.by)?.id ?? 0)

/** Posts that the viewer wants to see in a list, or in that of one label. */
export const isShown = (post: Post, me: Viewer, labelId = 0) =>
  isVisible(post, me) && belongsUnder(post, labelId) && !isShielded(post, me)

const isTucked = (post: Post) => !!clocks.find(({ id }) => id === post.clock)?.show_type

/** The posts of a circle's lists, or of one challenge or label. A lapsed member's lists end with the membership. */
export function listedIn(one: Club, me: Viewer, { clock = 0, labelId = 0 } = {}): Post[] {
  const member = memberOf(me, one.id)
  return posts.filter(
    (post) =>
      post.club === one.id &&
      isShown(post, me, labelId) &&
      (labelId ? post.labels.includes(labelId) : clock ? post.clock === clock : !isTucked(post)) &&
      (!member || mayRead(post, me)),
  )
}

/** The labels that the viewer may put on a post, the owner's first. */
export function labelsFor(one: Club, me: Viewer): Label[] {
  const ordinary = (memberOf(me, one.id)?.role ?? 5) === 5
  return one.labels.filter(({ is_all }) => is_all || !ordinary).toSorted((a, b) => a.type - b.type)
}

const leader = (one: Club) => {
  const { nickname, avatar } = personById(one.owner)
  return {
    name: entryIn(one.id, one.owner)?.name || nickname,
    nickname,
    avatar,
  }
}

/** The circle as lists show it. */
export function clubCard(one: Club, me: Viewer): Circle {
  const written = postsOf(one)
  const circle_leader = leader(one)
  return {
    id: one.id,
    title: one.title,
    avatar: one.avatar,
    number: one.number,
    introduction: one.introduction,
    heat: one.heat,
    number_people: membersOf(one).length,
    article_sum: written.length,
    is_pay: one.price ? 1 : 0,
    pay_number: one.price,
    pay_type: one.pay_type,
    is_join: !!memberOf(me, one.id),
    circle_leader,
    circles_leader_user_model: circle_leader,
    renew: written.filter(({ created_at }) => created_at > ago(1)).length,
    created_at: one.created_at,
  }
}

/** The join notice is for those who have come in: in a paid circle it often holds what they pay for. */
export const configFor = ({ id, config }: Club, me: Viewer): CircleConfig =>
  memberOf(me, id) ? config : { ...config, joining_rep_content: '' }

export function showClub(one: Club, me: Viewer): Circle {
  const member = entryIn(one.id, me?.id)
  const all = postsOf(one)
  const staff = membersOf(one).map(showMembership)
  const of = (role: CircleRole) => staff.filter((row) => row.role === role)
  const head = manages(me, one.id)
  const [left, service] = [member ? daysTo(member.expires) : 0, daysTo(one.expires)]
  const due = member?.status === 1 && paysFor(member) && left < 30
  const leads = new Set(staff.filter(({ role }) => role !== 5).map(({ uid }) => uid))
  return {
    ...clubCard(one, me),
    // Who waits for approval gets as far as the circle's door; posts and rights stay a stranger's.
    is_join: hasApplied(me, one),
    highlights: one.highlights,
    CirclesThemeModel: one.themes,
    lineup: { creater: of(1)[0]!, partner: of(2), guest: of(3) },
    circles_user_model: member && showMembership(member),
    config_model: configFor(one, me),
    question_sum: all.filter(({ type }) => type === 2).length,
    essence_sum: all.filter(({ essence }) => essence).length,
    week_article_num: all.filter(({ by, created_at }) => leads.has(by) && created_at > ago(7)).length,
    start_time: (member?.created_at ?? stamp()).slice(0, 10),
    end_time: (member?.expires ?? termOf(one)).slice(0, 10),
    expiration_date: one.expires,
    is_expiration: serviceState(one),
    expiration_day: Math.abs(service),
    is_expiration_tips: due ? 1 : 0,
    user_renew: due ? (isLapsed(member) ? 0 : 1) : 2,
    user_renew_day: Math.abs(left),
    is_manage_column: head,
    is_create_clock: head,
    is_create_homework: head,
    is_circles_user_num: staff.length > 10,
    is_article_sum: all.length >= 10,
    is_formal_operate: staff.length > 10 && all.length >= 10 && !!userOf(one.owner)?.card_number,
    CirclesUserCount: 10,
    alarm_clock_article_quantity: one.config.alarm_clock_article_quantity,
    question_list: respondentsOf(one).map(({ uid }) => ({ avatar: personById(uid).avatar })),
    article: listedIn(one, me)
      .slice(0, 3)
      .map((post) => showPost(post, me)),
  }
}
