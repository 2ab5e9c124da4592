/** Circles with their members, posts, comments, clock-ins, columns and labels. */
import dayjs from 'dayjs'
import type {
  Circle,
  CircleArticle,
  CircleComment,
  CircleConfig,
  CircleMember,
  CircleRole,
} from '../../src/model/circle'
import { personById, residents, type Viewer } from '../samples/cast'
import { circleRemarks, circleReplies, circleTexts, themeTitles } from '../samples/circleTexts'
import { elapsed } from './elapsed'
import { Marks } from './reactions'
import { people, userOf } from './people'
import { ago, DAY, find, latestFirst, pick, same, sequence, stamp } from './seed'

interface Named {
  id: number
  title: string
}
interface Label extends Named {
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
  column: number
  original: 0 | 1
  essence: boolean
  top: boolean
  heat: number
  likes: number
  asked?: number
  anonymous?: boolean
  /** An unpaid question. */
  pending?: boolean
  publish_time: string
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
  alarm_clock_article_quantity: 7,
  column_nickname: '专栏',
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

export const label = (title: string, is_all: 0 | 1 = 1, is_subject: 0 | 1 = 1): Label => {
  return { id: nextEntryId(), title, is_all, is_subject }
}
const named = (title: string): Named => ({ id: nextEntryId(), title })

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
    name: userOf(uid)!.nickname,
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

export function addPost(values: Pick<Post, 'club' | 'by' | 'content'> & Partial<Post>): Post {
  const post: Post = {
    id: nextPostId(),
    type: 1,
    images: [],
    attachments: [],
    labels: [],
    homework: 0,
    clock: 0,
    column: 0,
    original: 0,
    essence: false,
    top: false,
    heat: 0,
    likes: 0,
    publish_time: '',
    created_at: stamp(),
    ...values,
  }
  posts.unshift(post)
  return post
}

export function addRemark(values: Pick<Remark, 'post' | 'by' | 'content'> & Partial<Remark>): Remark {
  const remark = { id: nextRemarkId(), thread: 0, to: 0, created_at: stamp(), ...values }
  remarks.unshift(remark)
  return remark
}

// Sample content

const scenes = [
  'living1',
  'tower1',
  'kitchen',
  'park',
  'living3',
  'plan',
  'street',
  'bedroom2',
  'river2',
  'dining',
  'metro',
  'desk',
]
const scene = (at: number) => `seed/${pick(scenes, at)}-${at % 7}.svg`
const files = ['seed/看房检查表四十项.pdf', 'seed/二手房税费对照表.pdf']

export const clubs: Club[] = circleTexts.map((text, at) => {
  const owner = people.find(({ card_name }) => card_name === text.owner)!
  const one = club({
    title: text.title,
    avatar: `seed/${text.emblem}.svg`,
    themes: themes.filter(({ title }) => text.themes.includes(title)),
    price: text.price,
    pay_type: at % 2 ? 1 : 2,
    owner: owner.id,
    introduction: text.introduction,
    highlights: at % 3 ? `seed/${pick(scenes, at * 2)}-${at}w.svg` : '',
    columns: text.columns.map(named),
    labels: text.labels.map((title) => label(title)),
    heat: 4_860 - at * 317,
    income: text.price * (38 + ((at * 17) % 60)),
    created_at: ago(640 - at * 31),
  })
  const joined = (n: number) => ({ created_at: ago(300 - ((n * 13 + at) % 290)) })
  enlist(one, owner.id, 1, { created_at: one.created_at, introduction: owner.introduction })
  residents
    .filter((id, n) => id !== owner.id && (n * 7 + at * 5) % 3 !== 0)
    .forEach((id, n) => enlist(one, id, n === 1 ? 2 : n === 3 || n === 6 ? 3 : n === 4 ? 4 : 5, joined(n)))
  return one
})
export const findClub = (id: unknown) => clubs.find((one) => same(one.id, id))

/** The reader has joined some circles, and can try to join the others. */
const [reader] = people
const joinedByReader = ['看懂房价', '小户型改造现场', '租客互助站', '我们上车了', '地铁沿线找家']
clubs.forEach((one) => {
  const at = memberships.findIndex(({ club: id, uid }) => id === one.id && uid === reader!.id)
  if (joinedByReader.includes(one.title)) enlist(one, reader!.id)
  else if (at >= 0) memberships.splice(at, 1)
})

export const membersOf = (one: Club) =>
  memberships.filter(({ club: id, status, banned }) => id === one.id && status === 1 && !banned)
export const memberOf = (user: { id: number } | undefined, id: number) =>
  user && memberships.find((one) => one.club === id && one.uid === user.id && one.status === 1 && !one.banned)

/** A circle's texts over the last weeks, mostly by the owner, with what others say to them. */
clubs.forEach((one, at) => {
  const text = circleTexts[at]!
  const crowd = membersOf(one).filter(({ role }) => role !== 1)
  const day = (n: number) => 0.15 + n * 3.1 + at * 0.37
  const make = (values: Parameters<typeof addPost>[0], n: number) =>
    addPost({
      heat: 1_286 - ((n * 173 + at * 97) % 1_150),
      likes: (n * 19 + at * 7) % 64,
      created_at: ago(day(n)),
      ...values,
    })

  text.clocks.forEach(([title, description, total_days], n) =>
    clocks.push({
      id: nextEntryId(),
      club: one.id,
      by: one.owner,
      title,
      description,
      total_days,
      end_date: '',
      created_at: ago(20 + n),
    }),
  )
  const clock = clocks.find(({ club: id }) => id === one.id)
  const topics = text.homework.map((content, n) =>
    make({ club: one.id, by: one.owner, type: 3, content, created_at: ago(24 + n * 9) }, n),
  )
  text.posts.forEach((content, n) => {
    const attached = /附件|附上|表格|模板|清单|打印/.test(content)
    const pictures = attached && n === 0 ? 0 : [1, 3, 0, 2, 1, 4, 0][(n + at) % 7]!
    const member = n % 3 === 1 ? pick(crowd, n * 5 + at).uid : one.owner
    make(
      {
        club: one.id,
        by: member,
        content,
        images: Array.from({ length: pictures }, (_, m) => scene(at * 3 + n * 2 + m)),
        attachments: attached ? [pick(files, n + at)] : [],
        labels: one.labels.filter(({ title }) => content.includes(title)).map(({ id }) => id),
        column: n % 4 === 0 && one.columns[0] ? one.columns[n % one.columns.length]!.id : 0,
        original: n % 2 ? 0 : 1,
        essence: n < 2 || n === 5,
        top: n === 0,
      },
      n,
    )
  })
  text.questions.forEach(([content, answer], n) => {
    const asker = pick(crowd, n * 7 + at + 2).uid
    const post = make(
      { club: one.id, by: asker, type: 2, content, asked: one.owner, created_at: ago(6 + n * 8 + at * 0.2) },
      n + 4,
    )
    addRemark({ post: post.id, by: one.owner, content: answer, pinned: true, created_at: ago(5.6 + n * 8 + at * 0.2) })
  })
  topics.slice(0, 1).forEach((topic) =>
    [0, 1].forEach((n) => {
      const content = pick(
        ['交作业。比想象中花时间，但写完之后思路清楚多了。', '第一次认真做完，请大家帮忙挑毛病。'],
        n,
      )
      make(
        {
          club: one.id,
          by: pick(crowd, n * 3 + at).uid,
          content,
          homework: topic.id,
          images: [scene(at + n)],
          created_at: ago(12 + n * 4),
        },
        n + 2,
      )
    }),
  )
  if (clock)
    [0, 1, 2].forEach((n) => {
      const content = pick(
        ['今天也完成了，写下来之后更容易坚持。', '第七天，开始觉得不是任务了。', '补上昨天的，差一点就断了。'],
        n + at,
      )
      make(
        {
          club: one.id,
          by: pick(crowd, n * 2 + at).uid,
          content,
          clock: clock.id,
          images: n ? [] : [scene(at * 2)],
          created_at: ago(0.6 + n * 1.3),
        },
        n + 6,
      )
    })
})
latestFirst(posts)
posts.forEach((post, at) => {
  for (let n = 0; n < (at * 5) % 4; n++) {
    const since = (Date.now() - Date.parse(post.created_at)) / DAY
    const thread = addRemark({
      post: post.id,
      by: pick(residents, at * 3 + n * 7),
      content: pick(circleRemarks, at + n * 5),
      created_at: ago(since * (0.8 - n * 0.2)),
    })
    if ((at + n) % 4 === 1)
      addRemark({
        post: post.id,
        by: post.by,
        thread: thread.id,
        to: thread.by,
        content: pick(circleReplies, at),
        created_at: ago(since * 0.1),
      })
  }
})
latestFirst(remarks)
posts.slice(2, 40).forEach((post, at) => {
  if (at % 5 === 0) postLikes.set(reader!, post.id, true, ago(at * 0.3))
  if (at % 7 === 1) postCollections.set(reader!, post.id, true, ago(at * 0.3))
  if (at % 3 === 0) postVisits.set(reader!, post.id, true, ago(at * 0.2))
})

// As the app sees them

export const findPost = (id: unknown) => find(posts, id)
const roleTexts = ['', '圈主', '合伙人', '嘉宾', '管理员', '成员']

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

export const remarksOn = (post: Post) =>
  remarks.filter((one) => one.post === post.id && !one.thread).sort((a, b) => Number(!!b.pinned) - Number(!!a.pinned))

export function showRemark(remark: Remark, me: Viewer): CircleComment {
  const id = findPost(remark.post)?.club ?? 0
  return {
    id: remark.id,
    content: remark.content,
    created_at: elapsed(Date.parse(remark.created_at)),
    is_delete: remark.by === me?.id || manages(me, id),
    to_uid: remark.to,
    circles_user_model: author(id, remark.by),
    ...(remark.to && { reply_person: { name: author(id, remark.to).name } }),
    son: remark.thread
      ? []
      : remarks
          .filter(({ thread }) => thread === remark.id)
          .toReversed()
          .map((reply) => showRemark(reply, me)),
  }
}

const excerpt = (text: string) => (text.length > 100 ? `${text.slice(0, 100)}…` : text)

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
  const member = memberOf(me, one.id)
  // A paid circle's posts are for its members.
  const open = !one.price || !!member || post.by === me?.id
  const topic = findPost(post.homework)
  const clock = clocks.find(({ id }) => id === post.clock)
  const writer = author(one.id, post.by)
  const hidden = post.anonymous && post.by !== me?.id
  const threads = remarksOn(post)
  return {
    id: post.id,
    circle_id: one.id,
    uid: hidden ? 0 : post.by,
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
    special_column_id: post.column,
    is_join: !!member,
    is_like: postLikes.has(me, post.id),
    is_collection: postCollections.has(me, post.id),
    is_original: post.original,
    is_essence: post.essence ? 1 : 0,
    is_top: post.top,
    is_manager: manages(me, one.id),
    is_headgear: writer.role === 1,
    heat: post.heat,
    circles_user_id: hidden ? 0 : writer.id,
    circles_user_model: hidden ? { id: 0, uid: 0, name: '匿名成员', avatar: '', role_text: '成员' } : writer,
    circles_model: { id: one.id, title: one.title },
    article_comment: {
      list: open ? threads.slice(0, 3).map((remark) => showRemark(remark, me)) : [],
      count: remarks.filter((remark) => remark.post === post.id).length,
    },
    publish_time: post.publish_time,
    created_at: post.created_at,
    created_at_go: elapsed(Date.parse(post.created_at)),
    role_list: rights(post, me),
  } as CircleArticle
}

export const isOut = ({ pending, publish_time }: Post) => !pending && (!publish_time || publish_time <= stamp())
export const postsOf = (one: Club) => posts.filter((post) => post.club === one.id && isOut(post))

/** Posts that the viewer wants to see. */
export const isShown = (post: Post, me: Viewer) =>
  (isOut(post) || post.by === me?.id) && !post.pending && !shields.has(me, entryIn(post.club, post.by)?.id ?? 0)

const leader = (one: Club) => {
  const { nickname, avatar } = personById(one.owner)
  return {
    name: entryIn(one.id, one.owner)?.name ?? nickname,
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
  } as Circle
}

const daysTo = (date: string) => Math.trunc((Date.parse(date) - Date.now()) / DAY)

export function showClub(one: Club, me: Viewer): Circle {
  const member = entryIn(one.id, me?.id)
  const all = postsOf(one)
  const staff = membersOf(one).map(showMembership)
  const of = (role: CircleRole) => staff.filter((row) => row.role === role)
  const head = manages(me, one.id)
  const [left, service] = [member ? daysTo(member.expires) : 0, daysTo(one.expires)]
  return {
    ...clubCard(one, me),
    highlights: one.highlights,
    CirclesThemeModel: one.themes,
    lineup: { creater: of(1)[0]!, partner: of(2), guest: of(3) },
    circles_user_model: member && showMembership(member),
    config_model: one.config,
    question_sum: all.filter(({ type }) => type === 2).length,
    essence_sum: all.filter(({ essence }) => essence).length,
    week_article_num: all.filter(({ created_at }) => created_at > ago(7)).length,
    start_time: (member?.created_at ?? stamp()).slice(0, 10),
    end_time: (member?.expires ?? termOf(one)).slice(0, 10),
    expiration_date: one.expires,
    is_expiration: service < 0 ? 1 : service < 30 ? (2 as never) : 0,
    expiration_day: Math.abs(service),
    is_expiration_tips: one.price && member && member.role !== 1 && left < 30 ? 1 : 0,
    // 0 has run out, 1 soon will, 2 nothing is due.
    user_renew: (!member || !one.price || left >= 30 ? 2 : left < 0 ? 0 : 1) as never,
    user_renew_day: Math.abs(left),
    is_manage_column: head,
    is_create_clock: head,
    is_create_homework: head,
    is_circles_user_num: staff.length > 10,
    is_article_sum: all.length >= 10,
    is_formal_operate: staff.length > 10 && all.length >= 10 && !!userOf(one.owner)?.card_number,
    CirclesUserCount: 10,
    alarm_clock_article_quantity: one.config.alarm_clock_article_quantity,
    question_list: staff.slice(0, 5).map(({ avatar = '' }) => ({ avatar })),
    article: all.slice(0, 3).map((post) => showPost(post, me)),
  }
}

export function createClub(values: NewClub): Club {
  const one = club(values)
  clubs.push(one)
  enlist(one, values.owner, 1)
  return one
}
