/** Circles: reading, joining, posting, and what their owners and administrators manage. */
import { randomBytes } from 'node:crypto'
import * as circle from '../../src/api/circle'
import * as mine from '../../src/api/mine'
import * as payment from '../../src/api/payment'
import type { CircleArticleDraft, CircleConfig, CircleReport } from '../../src/model/circle'
import { answer, refuse, type Ask } from '../answers'
import type { Viewer } from '../data/cast'
import {
  addPost,
  addRemark,
  clocks,
  clubCard,
  clubs,
  createClub,
  enlist,
  entryIn,
  findClub,
  findPost,
  isShown,
  label,
  manages,
  memberOf,
  memberships,
  membersOf,
  nextEntryId,
  postCollections,
  postLikes,
  posts,
  postsOf,
  postVisits,
  remarks,
  remarksOn,
  shields,
  showClub,
  showMembership,
  showPost,
  showRemark,
  termOf,
  themes,
  type Clock,
  type Club,
  type Membership,
  type Menu,
  type Post,
} from '../data/circles'
import type { Marks } from '../data/marks'
import { coinsOf, fenOf, refund, sellOnce, showWare, wareFor, whenPaid } from '../data/money'
import { DAY, find, same, sequence, stamp } from '../data/seed'
import { listOf } from '../json'
import { circlePage, done, ok, paged } from '../lists'

/**
 * Pages send the id under either name; an empty first one falls through to the second.
 */
const needClub = (ask: Ask): Club =>
  findClub(ask.text('circles_id') || ask.text('circle_id')) ?? refuse(404, '圈子不存在')
/**
 * A question still waiting for its payment is refused like a deleted post, so it cannot be read,
 * liked or commented on by its id.
 */
export const needPost = (id: unknown): Post => {
  const post = findPost(id)
  return post && !post.pending ? post : refuse(404, '该内容已删除')
}

/** The caller's membership; roles name who else is refused. */
function member(ask: Ask, one: Club, roles?: Membership['role'][], message = '没有操作权限'): Membership {
  // Membership is checked before the role, so outsiders are told to join and members that they
  // lack the right.
  const own = memberOf(ask.user(), one.id) ?? refuse(403, '加入圈子后才能操作')
  return !roles || roles.includes(own.role) ? own : refuse(403, message)
}
/**
 * Roles as this code uses them: 1 owner, 2 partner, 3 guest, 4 administrator, 5 ordinary member.
 */
const owner = (ask: Ask, one: Club) => member(ask, one, [1], '只有圈主可以操作')
const staff = (ask: Ask, one: Club) => member(ask, one, [1, 2, 4], '只有圈主和管理员可以操作')

/** The circle that the call is about, for those who manage it. */
function clubFor(ask: Ask, allowed: typeof owner): Club {
  // An unknown circle gives 404 before the caller's rights are looked at.
  const one = needClub(ask)
  allowed(ask, one)
  return one
}

/** Lists that the pages ask for whole. */
const all = (ask: Ask, otherwise = 1000): Ask => ({ ...ask, limit: ask.number('limit', otherwise) })

// Circles

answer(circle.circleThemes, () => ok(themes))
answer(circle.circleFollowList, () => ok(themes))

/** Another batch of good posts at every call. */
let batches = 0
answer(circle.circleFoundThemeList, (ask) => {
  const limit = 6
  const list = posts.filter((post) => isShown(post, ask.me) && post.type === 1 && !post.clock && post.heat > 500)
  // The counter is shared by all visitors. With 14 posts the batches start at 0, 6, 12 and then 18
  // % 14 = 4. Math.max prevents a remainder by 0, which would be NaN.
  const start = (batches++ * limit) % Math.max(1, list.length)
  // Rotating the list lets a batch run past the end: a start of 12 out of 14 shows posts 12, 13,
  // 0, 1, 2 and 3.
  const turned = [...list.slice(start), ...list.slice(0, start)]
  // The page is fixed at 1 because the counter already chose the batch; a page from the request
  // would skip posts twice.
  return circlePage({ ...ask, page: 1, limit }, turned, (post) => showPost(post, ask.me))
})

/**
 * A circle whose search_user is 0 appears in lists to its members alone.
 */
const found = (one: Club, me: Viewer) => one.config.search_user !== 0 || !!memberOf(me, one.id)
answer(circle.circleList, (ask) => {
  const list = clubs.filter((one) => found(one, ask.me))
  const theme = ask.text('theme_id')
  // The first of these parameters that has a value decides the order; without one, heat does.
  const order = ask.text('accumulated_income')
    ? (a: Club, b: Club) => b.income - a.income
    : ask.text('number_articles')
      ? (a: Club, b: Club) => postsOf(b).length - postsOf(a).length
      : ask.text('random')
        ? () => Math.random() - 0.5
        : (a: Club, b: Club) => b.heat - a.heat
  const shown = list.filter((one) => !theme || one.themes.some(({ id }) => same(id, theme))).toSorted(order)
  return circlePage(ask, shown, (one) => clubCard(one, ask.me))
})

const joined = (me: Viewer) => clubs.filter((one) => memberOf(me, one.id))
answer(circle.circleMyList, (ask) => {
  const me = ask.user()
  // The caller's own circles come first; the stable sort leaves the rest in stored order.
  const list = joined(me).toSorted((a, b) => Number(b.owner === me.id) - Number(a.owner === me.id))
  return circlePage(all(ask), list, (one) => clubCard(one, me))
})
answer(mine.qualityCircle, (ask) =>
  clubs
    .filter((one) => found(one, ask.me))
    .toSorted((a, b) => b.heat - a.heat)
    .slice(0, 6)
    .map((one) => clubCard(one, ask.me)),
)
answer(circle.circleInfo, (ask) => {
  const one = needClub(ask)
  // Opening a circle raises the heat by which the lists are ordered by default.
  one.heat++
  return ok(showClub(one, ask.me))
})

const priceOf = (value: number) =>
  value >= 99 && value <= 9999 && Number.isInteger(value) ? value : refuse(422, '加入费用为99到9999之间的整数')
/**
 * Ids without a matching theme drop out silently, and the result follows the order of `themes`,
 * not that of the request.
 */
const chosenThemes = (value: unknown) => themes.filter(({ id }) => listOf(value).some((one) => same(one, id)))

answer(circle.circleCreate, (ask) => {
  const me = ask.user()
  const title = ask.text('title').trim()
  if (title.length < 2) refuse(422, '圈子名称不少于2个字')
  if (clubs.some((one) => one.title === title)) refuse(422, '圈子名称已被使用')
  // A price of 0 marks a free circle, and joining then needs no payment. The range from 99 to 9999
  // is therefore checked for paid circles alone.
  const paid = ask.number('is_pay') === 1
  const one = createClub({
    title,
    avatar: ask.text('avatar') || 'seed/m3-1.svg',
    themes: chosenThemes(ask.arg.theme_id_array),
    price: paid ? priceOf(ask.number('pay_number')) : 0,
    pay_type: ask.number('pay_type') === 1 ? 1 : 2,
    owner: me.id,
  })
  return ok(showClub(one, me))
})

answer(circle.circleInfoEdit, (ask) => {
  const one = clubFor(ask, owner)
  for (const name of ['title', 'introduction', 'avatar', 'highlights'] as const)
    if (ask.arg[name] !== undefined) one[name] = ask.text(name).trim()
  if (one.title.length < 2) refuse(422, '圈子名称不少于2个字')
  if (ask.arg.theme_id_array !== undefined) one.themes = chosenThemes(ask.arg.theme_id_array)
  if (ask.arg.pay_number !== undefined) one.price = priceOf(ask.number('pay_number'))
  if (ask.arg.pay_type !== undefined) {
    if (ask.number('pay_type') !== 2) refuse(422, '固定时长不能改回固定期限')
    one.pay_type = 2
  }
  return done
})
answer(circle.circleCampIntroduce, (ask) => {
  const one = needClub(ask)
  const target = entryIn(one.id, ask.text('uid'))
  if (!target) refuse(404, '成员不存在')
  // Members may write their own introduction; changing somebody else's takes the owner.
  if (target.uid !== ask.user().id) owner(ask, one)
  target.introduction = ask.text('camp_introduction')
  return done
})

answer(circle.circleManage, (ask) => ok(needClub(ask).config))
answer(circle.circleManageEdit, (ask) => {
  const one = clubFor(ask, owner)
  // The loop runs over the settings that exist, so unknown names in the request add nothing. The
  // present value decides the type: text stays text, and the rest become numbers, with 0 for
  // unreadable input.
  for (const name of Object.keys(one.config) as (keyof CircleConfig)[]) {
    const value = ask.arg[name]
    if (value === undefined) continue
    const text = typeof one.config[name] === 'string'
    Object.assign(one.config, { [name]: text ? String(value) : Number(value) || 0 })
  }
  // Must follow the loop, as it reads the new no_new_join. It also overrides a joining_method sent
  // in the same call: 4 when closed, otherwise 2 with a price and 1 without.
  if (ask.arg.no_new_join !== undefined) one.config.joining_method = one.config.no_new_join ? 4 : one.price ? 2 : 1
  return done
})

answer(circle.circleMenus, (ask) => ok(needClub(ask).menus))
answer(circle.circleMenuSort, (ask) => {
  const one = clubFor(ask, owner)
  const wanted = listOf<{ id: number; sort: number }>(ask.arg.sort_value)
  // A menu gets the sort value from the request. When missing there, 'all' and 'essence' still
  // take the first two places, while the others get Infinity, which means hidden.
  const place = ({ id, kind }: Menu) => {
    const at = wanted.find((entry) => same(entry.id, id))?.sort
    return at ?? (kind === 'all' ? -2 : kind === 'essence' ? -1 : Infinity)
  }
  for (const menu of one.menus) menu.is_show = place(menu) === Infinity ? 0 : 1
  // Infinity minus Infinity is NaN, which would upset the sort, so places are capped at 1e6.
  // Hidden menus then compare as equal and stay at the end in their old order.
  one.menus.sort((a, b) => Math.min(place(a), 1e6) - Math.min(place(b), 1e6))
  return done
})

// Joining, leaving and renewing

function mayJoin(one: Club) {
  if (one.config.joining_method === 4 || one.config.no_new_join) refuse(403, '当前圈主已设置禁止新用户加入')
  if (one.config.joining_method === 3) refuse(403, '该圈子仅限邀请加入')
}
/** The membership, also one that still waits for approval. */
export function entryOf({ id }: { id: number }, one: Club): Membership | undefined {
  const known = entryIn(one.id, id)
  // Joining stops here for a banned user, before the status, the price or the joining method
  // matter.
  return known?.banned ? refuse(403, '你已被圈主加入黑名单') : known
}

answer(circle.circleJoin, (ask) => {
  const me = ask.user()
  const one = needClub(ask)
  const known = entryOf(me, one)
  if (known?.status === 3) refuse(422, '加入申请正在审批中，请耐心等待')
  // Somebody who is already a member has nothing to pay, hence id 0 instead of a ware.
  if (known) return ok({ id: 0 })
  mayJoin(one)
  if (one.price) {
    // No membership is created yet. The ware carries the circle's id in `about`, and the payment
    // handler below enlists the buyer once the money is in.
    const ware = wareFor({
      kind: 'CIRCLE_JOIN',
      name: `加入圈子 ${one.title}`,
      price: fenOf(one.price),
      about: String(one.id),
      seller: one.owner,
    })
    return ok({ id: ware.id, price: one.price })
  }
  // Status 3 waits for approval by the staff; status 1 is in force at once.
  const own = enlist(one, me.id, 5, { status: one.config.is_approve ? 3 : 1 })
  return ok({ id: own.id, price: 0 })
})
// A buyer counts as already served once a membership row exists, even one that still waits for
// approval, so the entry is not sold twice.
sellOnce('CIRCLE_JOIN', (by, about) => memberships.some(({ uid, club }) => uid === by && same(club, about)))
whenPaid(['CIRCLE_JOIN'], ({ by, ware }) => {
  const one = findClub(ware.about)!
  one.income += one.price
  // Paying does not replace approval: where the circle asks for it, the paid member still starts
  // with status 3.
  enlist(one, by, 5, { expires: termOf(one), status: one.config.is_approve ? 3 : 1 })
})

answer(circle.circleRenewUser, (ask) => {
  const one = needClub(ask)
  const own = member(ask, one)
  // Negative once the membership has lapsed. Before the end first_renew applies, up to 30 days
  // after it centre_renew, and later after_renew.
  const left = Date.parse(own.expires) - Date.now()
  const { first_renew, centre_renew, after_renew } = one.config
  const factor = left > 0 ? first_renew : left > -30 * DAY ? centre_renew : after_renew
  // A factor of 0 counts as 1, the full price. At a price of 200, a factor of 0.8 asks for 160.
  const price = fenOf(one.price * (factor || 1))
  // A free circle needs no ware, so the page gets id 0.
  if (!price) return ok({ id: 0, price: 0 })
  const ware = wareFor({
    kind: 'CIRCLE_PAY',
    name: `圈子续费 ${one.title}`,
    price,
    about: String(one.id),
    seller: one.owner,
  })
  return ok({ id: ware.id, price: coinsOf(price) })
})
whenPaid(['CIRCLE_PAY'], ({ by, ware }) => {
  const one = findClub(ware.about)!
  const own = entryIn(one.id, by)
  // The new term starts at the later of now and the old end: renewing ten days early keeps those
  // ten days, and a lapsed membership starts from today. The member may have left between ordering
  // and paying, hence the check.
  if (own) own.expires = termOf(one, Math.max(Date.now(), Date.parse(own.expires)))
})

answer(circle.circleExit, (ask) => {
  const one = needClub(ask)
  const own = member(ask, one)
  // Otherwise the circle would be left without the one role that may change its settings.
  if (own.role === 1) refuse(422, '圈主不能退出自己的圈子')
  memberships.splice(memberships.indexOf(own), 1)
  return done
})

/** Once used, an invitation is gone. */
interface Invitation {
  code: string
  club: number
  role: 2 | 3 | 5
}
export const circleInvitations: Invitation[] = []
const limits = { 2: 10, 3: 50, 5: Infinity }
answer(circle.circleInvite, (ask) => {
  const one = needClub(ask)
  // Anything but 2 is an invitation for a guest, so role 5 is not handed out here. Partners need
  // the owner; guests can be invited by the staff.
  const role = ask.number('role') === 2 ? 2 : 3
  if (role === 2) owner(ask, one)
  else staff(ask, one)
  // Counts the members who hold the role: with ten partners in the circle, another partner
  // invitation is refused.
  if (membersOf(one).filter((row) => row.role === role).length >= limits[role]) refuse(422, '邀请名额已满')
  const code = randomBytes(9).toString('base64url')
  circleInvitations.push({ code, club: one.id, role })
  return ok({ invite_code: code })
})

answer(circle.circleRenew, (ask) => {
  const one = clubFor(ask, staff)
  // Adds a year to the later of today and the present end, so renewing early loses no time.
  one.expires = stamp(Math.max(Date.now(), Date.parse(one.expires)) + 365 * DAY)
  return done
})

answer(circle.circleNotifySetting, (ask) => {
  member(ask, needClub(ask)).notices = ask.number('is_dynamic_message') ? 1 : 0
  return done
})
answer(circle.circleCard, (ask) => {
  const one = needClub(ask)
  const own = member(ask, one)
  const written = postsOf(one).filter(({ by }) => by === own.uid)
  // Days are rounded up and start at 1: an hour after joining shows 1, and 25 hours show 2.
  return ok({
    id: own.id,
    name: own.name,
    join_days: Math.max(1, Math.ceil((Date.now() - Date.parse(own.created_at)) / DAY)),
    post_number: written.length,
    hot_value: written.reduce((sum, { heat }) => sum + heat, 0),
  })
})
answer(circle.circleCardEdit, (ask) => {
  const name = ask.text('name').trim()
  if (!name) refuse(422, '名称不能为空')
  member(ask, needClub(ask)).name = name
  return done
})

// Members

const rows = (list: Membership[]) => ok(list.map(showMembership))
answer(circle.circleUserList, (ask) => {
  const list = membersOf(needClub(ask)).map(showMembership)
  // Owner, partners and guests go into the first list; role 4 and ordinary members go into the
  // second. A missing role counts as 5.
  const leads = ({ role }: { role?: number }) => [1, 2, 3].includes(role ?? 5)
  return ok({ administration: list.filter(leads), user: list.filter((one) => !leads(one)) })
})

/**
 * The owner cannot be the target, which keeps the operations in the table below from demoting,
 * removing or banning them.
 */
const target = (ask: Ask, one: Club): Membership => {
  const row = entryIn(one.id, ask.text('uid'))
  if (!row) refuse(404, '成员不存在')
  return row.role === 1 ? refuse(403, '不能对圈主进行此操作') : row
}
const drop = (row: Membership) => void memberships.splice(memberships.indexOf(row), 1)
/**
 * Guards against handling a request twice, for example when two administrators answer it one after
 * the other.
 */
const requested = (row: Membership) => (row.status === 3 ? row : refuse(422, '该申请已处理'))
/** Who paid for a request that is turned down gets the money back. */
function turnDown(row: Membership) {
  drop(requested(row))
  const one = findClub(row.club)!
  // The income shrinks only if a payment was really returned; a request to a free circle has none.
  if (refund('CIRCLE_JOIN', row.uid, String(one.id))) one.income -= one.price
}

for (const [operation, allowed, change] of [
  [circle.circleAdmin, owner, (row) => (row.role = 4)],
  [circle.circleAdminCancel, owner, (row) => (row.role = 5)],
  [circle.circleUserRemove, owner, drop],
  [circle.circleApprovalSuccess, staff, (row) => (requested(row).status = 1)],
  [circle.circleApprovalReject, staff, turnDown],
  [circle.circleBlackCreate, staff, (row) => (row.banned = true)],
  [circle.circleBlackCancel, staff, (row) => (row.banned = false)],
] as [typeof circle.circleAdmin, typeof owner, (row: Membership) => unknown][])
  answer(operation, (ask) => {
    const one = needClub(ask)
    // `allowed` both refuses and returns the caller's membership, whose role the next check needs.
    const { role } = allowed(ask, one)
    const row = target(ask, one)
    // Staff other than the owner cannot act on partners or administrators, and so not on each
    // other.
    if (role !== 1 && [2, 4].includes(row.role)) refuse(403, '只有圈主可以操作')
    change(row)
    return done
  })

const ofClub = (one: Club) => memberships.filter(({ club }) => club === one.id)
answer(circle.circleApprovalList, (ask) => {
  const one = clubFor(ask, staff)
  return rows(ofClub(one).filter(({ status }) => status === 3))
})
answer(circle.circleBlackList, (ask) => {
  const one = clubFor(ask, staff)
  return rows(ofClub(one).filter((row) => row.banned))
})
answer(circle.circleUnrenewalList, (ask) => {
  const one = clubFor(ask, staff)
  // Stamps are compared as text. A free circle has no renewals, and the owner does not need one,
  // so neither shows up.
  return rows(one.price ? ofClub(one).filter(({ expires, role }) => role !== 1 && expires < stamp()) : [])
})

const shielded = (ask: Ask, wanted: boolean) => {
  // The parameter is the id of a membership row, not of a user, so shielding somebody applies to
  // that one circle.
  const row = find(memberships, ask.text('circles_user_id')) ?? refuse(404, '成员不存在')
  shields.set(ask.user(), row.id, wanted)
  return done
}
answer(circle.circleShieldCreate, (ask) => shielded(ask, true))
answer(circle.circleShieldCancel, (ask) => shielded(ask, false))
answer(circle.circleShieldList, (ask) => {
  const [me, one] = [ask.user(), needClub(ask)]
  // Shields are kept per viewer across circles. Rows of other circles, and those whose membership
  // is gone, drop out here.
  const list = shields.of(me).flatMap(({ id, on }) => {
    const row = ofClub(one).find((other) => other.id === on)
    return row ? [{ id, circles_user_model: showMembership(row) }] : []
  })
  return ok(list)
})

answer(circle.circleAnswersList, (ask) => {
  const one = needClub(ask)
  // Roles 1 to 3: owner, partners and guests are offered as people to ask.
  const list = membersOf(one).filter(({ role }) => role < 4)
  return ok(
    list.map((row) => {
      const shown = showMembership(row)
      const number = posts.filter(({ asked, club }) => club === one.id && asked === row.uid).length
      return { ...shown, number, introduce: shown.camp_introduction, is_respondent: 1 as const, is_respondent_text: '' }
    }),
  )
})

// Posts

const show = (ask: Ask) => (post: Post) => showPost(post, ask.me)

/**
 * One test per kind of menu; the article list applies the one that belongs to the chosen menu. A
 * new kind in Menu needs an entry here, which the Record type enforces.
 */
const tabs: Record<Menu['kind'], (post: Post, one: Club) => boolean> = {
  all: () => true,
  essence: ({ essence }) => essence,
  owner: ({ by }, one) => by === one.owner,
  question: ({ type }) => type === 2,
  homework: ({ type, homework }) => type === 3 || !!homework,
  clock: ({ clock }) => !!clock,
  file: ({ attachments }) => attachments.length > 0,
  picture: ({ images }) => images.length > 0,
}
answer(circle.circleArticleList, (ask) => {
  const one = needClub(ask)
  // An unknown or missing menu id means no filter by menu.
  const menu = one.menus.find(({ id }) => same(id, ask.text('menu_id')))
  const [column, clock] = [ask.text('special_column_id'), ask.text('punch_clock_id')]
  // Undefined for visitors, so the limit below concerns members with role 5: one who joined on day
  // 100 reads posts from day 40 on.
  const own = memberOf(ask.me, one.id)
  // New members may be kept from older posts.
  const since = one.config.new_member_read_limit && own?.role === 5 ? stamp(Date.parse(own.created_at) - 60 * DAY) : ''
  const list = posts.filter(
    (post) =>
      post.club === one.id &&
      isShown(post, ask.me) &&
      (!menu || tabs[menu.kind](post, one)) &&
      (!column || same(post.column, column)) &&
      (!clock || same(post.clock, clock)) &&
      post.created_at >= since,
  )
  // Pinned posts come first, and the stable sort keeps the order of `posts` within both groups.
  return circlePage(
    ask,
    list.toSorted((a, b) => Number(b.top) - Number(a.top)),
    show(ask),
  )
})
answer(circle.circleLabelArticleList, (ask) => {
  const one = needClub(ask)
  const list = posts.filter(
    (post) =>
      post.club === one.id && isShown(post, ask.me) && post.labels.some((id) => same(id, ask.text('article_label_id'))),
  )
  return circlePage(ask, list, show(ask))
})
answer(circle.circleArticleInfo, (ask) => {
  const post = needPost(ask.text('circles_article_id'))
  post.heat++
  // Visits are kept for signed-in viewers and feed circleBrowseList.
  if (ask.me) postVisits.set(ask.me, post.id, true)
  return ok(showPost(post, ask.me))
})

/** The permissions 1 to 3: everybody, owner and partners, guests too. */
const permitted = ({ role }: Membership, permission: number) =>
  permission === 1 || role === 1 || role === 2 || role === 4 || (permission === 3 && role === 3)

const texts = (value: unknown) => listOf(value).map(String)
/**
 * Shared by creating and editing. It fills each of its fields whether or not the request names it,
 * so an edit has to send the complete form. Text may be missing if there is an image or an
 * attachment, and label ids unknown to the circle are dropped.
 */
function draft(ask: Ask, one: Club): Partial<Post> & { content: string } {
  const form = ask.arg as unknown as CircleArticleDraft
  const content = ask.text('content').trim()
  const [images, attachments] = [texts(form.images), texts(form.attachments)]
  if (!content && !images.length && !attachments.length) refuse(422, '请输入内容')
  return {
    content,
    images,
    attachments,
    labels: one.labels.filter(({ id }) => texts(form.label_id).includes(String(id))).map(({ id }) => id),
    homework: ask.number('task_id'),
    clock: ask.number('punch_clock_id'),
    column: ask.number('special_column_id'),
    original: ask.number('is_original') ? 1 : 0,
    publish_time: ask.text('publish_time'),
  }
}
answer(circle.circleArticleCreate, (ask) => {
  const one = needClub(ask)
  const own = member(ask, one)
  const { publish_permission, new_member_delay } = one.config
  if (!permitted(own, publish_permission)) refuse(403, '当前圈子仅限指定成员发布')
  // Holds back ordinary members for their first 24 hours; invited partners and guests may post at
  // once.
  if (new_member_delay && own.role === 5 && Date.parse(own.created_at) > Date.now() - DAY)
    refuse(403, '新成员加入一天后可以发布')
  const post = addPost({ ...draft(ask, one), club: one.id, by: own.uid })
  return ok({ id: post.id })
})
answer(circle.circleArticleEdit, (ask) => {
  const post = needPost(ask.text('circles_article_id'))
  if (post.by !== ask.user().id) refuse(403, '只能修改自己的内容')
  // The draft has no club, author or type, so an edit cannot move a post or change whose it is.
  Object.assign(post, draft(ask, findClub(post.club)!))
  return done
})

export function removePost(ask: Ask, post: Post) {
  if (post.by !== ask.user().id && !manages(ask.me, post.club)) refuse(403, '只能删除自己的内容')
  posts.splice(posts.indexOf(post), 1)
  return done
}
answer(circle.circleArticleDelete, (ask) => removePost(ask, needPost(ask.text('circles_article_id'))))

for (const [operation, marks] of [
  [circle.circleArticleLike, postLikes],
  [circle.circleArticleCollect, postCollections],
] as const)
  answer(operation, (ask) => ok(marks.toggle(ask.user(), needPost(ask.text('circles_article_id')).id)))
for (const [operation, name] of [
  [circle.circleArticleEssence, 'essence'],
  [circle.circleArticleTop, 'top'],
] as const)
  answer(operation, (ask) => {
    const post = needPost(ask.text('circles_article_id'))
    // The right is checked in the post's own circle, not in one named by the request.
    staff(ask, findClub(post.club)!)
    post[name] = !post[name]
    return ok(post[name] ? 1 : 0)
  })

// Questions

const month = () => stamp().slice(0, 7)
/**
 * Paid questions count once their payment arrived; pending ones do not. A visitor has no id and so
 * matches nothing.
 */
const askedThisMonth = (me: Viewer, one: Club) =>
  posts.filter(
    ({ club, type, by, created_at, pending }) =>
      club === one.id && type === 2 && by === me?.id && !pending && created_at.startsWith(month()),
  ).length

answer(circle.circleQuestionCount, (ask) => {
  const one = needClub(ask)
  const { free_question_times, anonymous_question } = one.config
  return ok({ free_question_times, anonymous_question, question_times: askedThisMonth(ask.me, one) })
})
answer(circle.circleQuestionCreate, (ask) => {
  const one = needClub(ask)
  const own = member(ask, one)
  const content = ask.text('content').trim()
  if (!content) refuse(422, '请输入提问内容')
  // The person asked must belong to the circle and be somebody other than the caller.
  const respondent = membersOf(one).find(({ uid }) => same(uid, ask.text('question_uid')))
  if (!respondent || respondent.uid === own.uid) refuse(422, '请选择回答人')
  const anonymous = ['1', 'true'].includes(ask.text('anonymous'))
  if (anonymous && !one.config.anonymous_question) refuse(403, '当前圈子不允许匿名提问')
  const price = fenOf(ask.number('pay_money'))
  const { free_question_times: free } = one.config
  if (price < 0 || price > 1_000_000) refuse(422, '金额不正确')
  // A negative limit means unlimited, and a question with a price is exempt. With a limit of 3,
  // the fourth free question in a month is refused.
  if (!price && free >= 0 && askedThisMonth(ask.me, one) >= free) refuse(422, '本月免费提问次数已用完')
  // The post is stored before payment, since the ware needs its id. `pending` hides it from
  // needPost until the handler below clears the flag.
  const post = addPost({
    club: one.id,
    by: own.uid,
    type: 2,
    content,
    images: texts(ask.arg.images),
    asked: respondent.uid,
    anonymous,
    pending: price > 0,
  })
  if (!price) return ok({})
  const ware = wareFor({
    kind: 'CIRCLE_QUESTIONS',
    name: '付费提问',
    price,
    about: String(post.id),
    seller: respondent.uid,
  })
  return ok({ CommdoityOrder: { id: ware.id, price: coinsOf(price) } })
})
/** A paid question waits for its payment. */
whenPaid(['CIRCLE_QUESTIONS'], ({ ware }) => {
  // The post may be gone by the time the payment arrives.
  const post = findPost(ware.about)
  if (post) post.pending = false
})

answer(payment.circleRewardPost, (ask) => {
  // The result is not needed; the call is there to require a signed-in user.
  ask.user()
  const post = needPost(ask.text('id'))
  return ok({
    commodity: showWare(wareFor({ kind: 'CIRCLE_REWARD', name: '赞赏圈文', about: String(post.id), seller: post.by })),
  })
})

// Homework and clock-in

answer(circle.circleHomeworkList, (ask) => {
  const one = needClub(ask)
  const list = postsOf(one).filter(({ type }) => type === 3)
  return circlePage(all(ask), list, (post) => ({ id: post.id, introduction: showPost(post, ask.me).content }))
})
answer(circle.circleHomeworkCreate, (ask) => {
  const one = clubFor(ask, staff)
  const content = ask.text('content').trim()
  if (!content) refuse(422, '请输入作业内容')
  addPost({ club: one.id, by: ask.user().id, type: 3, content })
  return done
})

const showClock = (me: Viewer) => (clock: Clock) => {
  const entries = posts.filter((post) => post.clock === clock.id)
  // A member who clocked in several times counts once: five posts by two members give
  // number_people 2.
  const writers = [...new Set(entries.map(({ by }) => by))]
  return {
    id: clock.id,
    title: clock.title,
    description: clock.description,
    total_days: clock.total_days,
    end_date: clock.end_date || '0000-00-00',
    number_people: writers.length,
    head_portrait: writers
      .slice(0, 5)
      .flatMap((uid) => memberships.find((row) => row.uid === uid) ?? [])
      .map((row) => showMembership(row).avatar ?? ''),
    is_today: entries.some(({ by, created_at }) => by === me?.id && created_at.startsWith(stamp().slice(0, 10))),
  }
}
answer(circle.circleClockList, (ask) => {
  const one = needClub(ask)
  return circlePage(
    all(ask),
    clocks.filter(({ club }) => club === one.id),
    showClock(ask.me),
  )
})
export const needClock = (id: string): Clock => find(clocks, id) ?? refuse(404, '打卡挑战不存在')
answer(circle.circleClockInfo, (ask) => ok(showClock(ask.me)(needClock(ask.text('punch_clock_id')))))
answer(circle.circleClockCreate, (ask) => {
  const one = clubFor(ask, staff)
  const title = ask.text('title').trim()
  if (!title) refuse(422, '请输入打卡名称')
  const end = ask.text('end_date')
  // Newest first. An end of '-1' means none and is stored as an empty text, which showClock turns
  // into '0000-00-00'.
  clocks.unshift({
    id: nextEntryId(),
    club: one.id,
    by: ask.user().id,
    title,
    description: ask.text('description'),
    total_days: ask.number('total_days', 7),
    end_date: end === '-1' ? '' : end,
    created_at: stamp(),
  })
  return done
})

// Comments

answer(circle.circleArticleCommentList, (ask) => {
  const post = needPost(ask.text('circles_article_id'))
  const page = circlePage(ask, remarksOn(post), (remark) => showRemark(remark, ask.me))
  // Cards count the replies too.
  page.data.total = remarks.filter((remark) => remark.post === post.id).length
  return page
})

export function writeRemark(ask: Ask, post: Post, answered = 0) {
  const one = findClub(post.club)!
  // Writing takes membership first, then text, then the comment permission. The heat rises after
  // these checks, so a refused comment adds none.
  const own = member(ask, one)
  const content = (ask.text('content') || ask.text('comment')).trim()
  if (!content) refuse(422, '输入的数据为空')
  if (!permitted(own, one.config.comment_permission)) refuse(403, '当前圈子仅限指定成员评论')
  const to = remarks.find(({ id }) => id === answered)
  post.heat += 2
  // Threads are one level deep. If 8 answers 7, and 9 answers 8, both get thread 7, while `to`
  // names the author of the remark answered. A remark that answers nothing has thread 0.
  return addRemark({ post: post.id, by: own.uid, content, thread: to ? to.thread || to.id : 0, to: to?.by ?? 0 })
}
const needRemark = (ask: Ask) => find(remarks, ask.text('circles_article_comment_id')) ?? refuse(404, '评论已删除')

answer(circle.circleArticleCommentCreate, (ask) =>
  ok(showRemark(writeRemark(ask, needPost(ask.text('circles_article_id'))), ask.me)),
)
answer(circle.circleArticleCommentReply, (ask) => {
  const remark = needRemark(ask)
  // The answer is the first remark of the thread, so the page can redraw the thread as a whole.
  const { thread } = writeRemark(ask, needPost(remark.post), remark.id)
  return ok(showRemark(find(remarks, thread)!, ask.me))
})
function removeRemark(id: number) {
  // Runs backwards because splice shifts the entries behind it. Deleting the first remark of a
  // thread takes its replies along; deleting a reply removes just that reply.
  for (let at = remarks.length - 1; at >= 0; at--)
    if (remarks[at]!.id === id || remarks[at]!.thread === id) remarks.splice(at, 1)
}
answer(circle.circleArticleCommentDelete, (ask) => {
  const remark = needRemark(ask)
  // Besides the author, those who manage the post's circle may delete; having written the post
  // gives no such right.
  if (remark.by !== ask.user().id && !manages(ask.me, findPost(remark.post)?.club ?? 0))
    refuse(403, '只能删除自己的评论')
  removeRemark(remark.id)
  return done
})
answer(circle.circleArticleTopReply, (ask) => {
  const remark = needRemark(ask)
  staff(ask, findClub(needPost(remark.post).club)!)
  remark.pinned = !remark.pinned
  return done
})

// Columns and labels

answer(circle.circleColumnList, (ask) => ok(needClub(ask).columns))
answer(circle.circleColumnCreate, (ask) => {
  const one = clubFor(ask, staff)
  const title = ask.text('title').trim()
  if (!title || title.length > 16) refuse(422, '专栏名称为1到16个字')
  one.columns.push({ id: nextEntryId(), title })
  return done
})
/** The column's circle, for those who may change it. */
const columnOf = (ask: Ask) => {
  const id = ask.text('special_column_id')
  // The circle is found through the column, so the rights are checked where the column really
  // belongs.
  const one = clubs.find(({ columns }) => columns.some((column) => same(column.id, id))) ?? refuse(404, '专栏不存在')
  staff(ask, one)
  return { one, column: find(one.columns, id)! }
}
answer(circle.circleColumnEdit, (ask) => {
  const title = ask.text('title').trim()
  if (!title || title.length > 16) refuse(422, '专栏名称为1到16个字')
  columnOf(ask).column.title = title
  return done
})
answer(circle.circleColumnDelete, (ask) => {
  const { one, column } = columnOf(ask)
  one.columns.splice(one.columns.indexOf(column), 1)
  // Its posts stay in the circle and belong to no column, which is what 0 means.
  for (const post of posts) if (post.column === column.id) post.column = 0
  return done
})
answer(circle.circleColumnSort, (ask) => {
  const one = clubFor(ask, staff)
  const wanted = listOf<{ id: number; sort: number }>(ask.arg.sort)
  // Columns missing from the request go to the end and keep their order among themselves.
  const place = (id: number) => wanted.find((entry) => same(entry.id, id))?.sort ?? 1e6
  one.columns.sort((a, b) => place(a.id) - place(b.id))
  return done
})
answer(circle.circleColumnJoin, (ask) => {
  const { one, column } = columnOf(ask)
  const post = needPost(ask.text('circles_article_id'))
  // columnOf checked the caller's rights in the column's circle alone, so a post from another
  // circle must not pass.
  if (post.club !== one.id) refuse(422, '该内容不属于此圈子')
  post.column = column.id
  return done
})
answer(circle.circleColumnCancel, (ask) => {
  const post = needPost(ask.text('circles_article_id'))
  staff(ask, findClub(post.club)!)
  post.column = 0
  return done
})

// Gives an empty list for an unknown circle, where circleLabelsList refuses with 404.
answer(circle.circleLabels, (ask) => ok(findClub(ask.text('circles_id'))?.labels ?? []))
answer(circle.circleLabelsList, (ask) => ok(needClub(ask).labels))
answer(circle.circleLabelDetail, (ask) => ok(find(needClub(ask).labels, ask.text('id')) ?? refuse(404, '标签不存在')))
/** The settings' labels are the staff's; members add theirs while writing. */
answer(circle.circleLabelsEdit, (ask) => {
  const one = needClub(ask)
  // Type 2 is the label a member adds while writing; other types come from the settings.
  if (ask.number('type') === 2) member(ask, one)
  else staff(ask, one)
  const title = ask.text('title').trim()
  if (!title) refuse(422, '标签名称不能为空')
  const known = one.labels.find((entry) => entry.title === title)
  // An existing title returns its label with the flags unchanged, so repeating the call creates no
  // duplicate.
  if (known) return ok(known)
  const made = label(title, ask.number('is_all') ? 1 : 0, ask.number('is_subject') ? 1 : 0)
  one.labels.push(made)
  return ok(made)
})
answer(circle.circleLabelsUpdate, (ask) => {
  const one = clubFor(ask, staff)
  const known = find(one.labels, ask.text('id')) ?? refuse(404, '标签不存在')
  const title = ask.text('title').trim()
  if (!title) refuse(422, '标签名称不能为空')
  // A flag that the request leaves out becomes 0, so callers send both.
  Object.assign(known, { title, is_all: ask.number('is_all') ? 1 : 0, is_subject: ask.number('is_subject') ? 1 : 0 })
  return done
})
answer(circle.circleLabelsDelete, (ask) => {
  const one = clubFor(ask, staff)
  one.labels = one.labels.filter(({ id }) => !same(id, ask.text('id')))
  return done
})

// The viewer's own lists

for (const [operation, marks] of [
  [circle.circleBrowseList, postVisits],
  [circle.circleCollectList, postCollections],
  [circle.circleLikeList, postLikes],
] as const)
  answer(operation, (ask) => {
    const me = ask.user()
    // Marks outlive their posts. Those without one are left out before paging, and the `!` below
    // relies on that.
    const list = marks.of(me).filter(({ on }) => findPost(on))
    return circlePage(ask, list, ({ id, on }) => ({
      id,
      article_id: on,
      CirclesArticleModel: showPost(findPost(on)!, me),
    }))
  })
const chosen = (ask: Ask) => texts(ask.arg.ids)
/**
 * `field` says what the ids in the request stand for: 'on' compares them with post ids, as for
 * visits, and 'id' with the ids of the marks themselves.
 */
const clear = (marks: Marks, field: 'id' | 'on') => (ask: Ask) => {
  const ids = chosen(ask)
  marks.drop(ask.user(), (row) => ids.includes(String(row[field])))
  return done
}
answer(circle.circleBrowseDelete, clear(postVisits, 'on'))
answer(circle.circleCollectDelete, clear(postCollections, 'id'))
answer(circle.circleLikeDelete, clear(postLikes, 'id'))

answer(circle.circleCommentList, (ask) => {
  const me = ask.user()
  // Remarks on deleted posts are left out, because each row shows its post.
  const list = remarks.filter(({ by, post }) => by === me.id && findPost(post))
  return circlePage(ask, list, (remark) => {
    const { content, circles_user_model } = showRemark(remark, me)
    const post = showPost(findPost(remark.post)!, me)
    return {
      id: remark.id,
      article_id: remark.post,
      content,
      created_at: remark.created_at,
      circles_user_model,
      CirclesArticleModel: post,
    }
  })
})
answer(circle.circleCommentDelete, (ask) => {
  const me = ask.user()
  // Other people's remarks are skipped without an error. So is a reply that went with its thread
  // earlier in the same loop, as `find` no longer returns it.
  for (const id of chosen(ask)) if (find(remarks, id)?.by === me.id) removeRemark(Number(id))
  return done
})

const reports: (CircleReport & { id: number; by: number; created_at: string })[] = []
const nextReportId = sequence(25_001)
answer(circle.circleReportCreate, (ask) => {
  const me = ask.user()
  const post = findPost(ask.text('article_id'))
  const one = findClub(ask.text('circle_id'))
  if (!post && !one) refuse(422, '举报的内容不存在')
  if (!ask.text('argument_type')) refuse(422, '请选择举报理由')
  // A report concerns one thing: if both ids are valid, the post wins and circle_id is stored as
  // 0.
  reports.unshift({
    id: nextReportId(),
    by: me.id,
    article_id: post?.id ?? 0,
    circle_id: post ? 0 : one!.id,
    argument_type: ask.text('argument_type'),
    reason_type: ask.text('reason_type'),
    describe: ask.text('describe'),
    enclosure: texts(ask.arg.enclosure),
    created_at: stamp(),
  })
  return done
})
answer(circle.circleReportList, (ask) => {
  const me = ask.user()
  const list = reports.filter(({ by }) => by === me.id)
  // Takes the reporter's id out of what is sent back.
  return circlePage(ask, list, ({ by: _, ...report }) => {
    // Looked up at reading time, so a report remains listed after its post was deleted, just
    // without the preview.
    const [one, post] = [findClub(report.circle_id), findPost(report.article_id)]
    return {
      ...report,
      ...(one && { CircleModel: { avatar: one.avatar, title: one.title } }),
      ...(post && { CirclesArticleModel: { introduction: post.content } }),
    }
  })
})

answer(mine.circleList, (ask) => {
  // Without a word to search for, all circles the viewer may find are listed.
  const word = ask.text('search') || ask.text('title')
  return paged(
    ask,
    clubs.filter((one) => found(one, ask.me) && one.title.includes(word)),
    (one) => clubCard(one, ask.me),
  )
})
