/** Circles with their members, posts, comments, clock-ins, columns and labels, and who may see which. */
import dayjs from 'dayjs'
import type { CircleConfig, CircleRole, ContentKind, PostChoices } from '../../src/model/circle'
import type { Viewer } from '../samples/cast'
import { themeTitles } from '../samples/circleTexts'
import { Marks } from './reactions'
import { userOf } from './people'
import { blocks } from './relations'
import { DAY, find, same, sequence, stamp } from './seed'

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
export const daysTo = (date: string) => Math.trunc((Date.parse(date) - Date.now()) / DAY)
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

export const findPost = (id: unknown) => find(posts, id)

export const nameOf = ({ name, uid }: Pick<Membership, 'name' | 'uid'>) => name || userOf(uid)!.nickname

/** Owner, partner and administrator. */
export const manages = (me: Viewer, id: number) => [1, 2, 4].includes(memberOf(me, id)?.role ?? 5)

/** Who asked anonymously stays unnamed in the talk under the question too. */
export const isNameless = (post: Post, uid: number, me: Viewer) => post.anonymous && uid === post.by && uid !== me?.id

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

export const likesOf = (post: Post) => post.likes + postLikes.count(post.id)
export const daysIn = ({ created_at }: Membership) =>
  Math.max(1, Math.ceil((Date.now() - Date.parse(created_at)) / DAY))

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
