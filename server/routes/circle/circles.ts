/** Finding, founding and setting up circles. */
import * as circle from '../../../src/api/circle'
import * as mine from '../../../src/api/mine'
import type { CircleConfig } from '../../../src/model/circle'
import { answer, refuse } from '../../answers'
import type { Viewer } from '../../samples/cast'
import {
  clubCard,
  clubs,
  createClub,
  entryIn,
  hasApplied,
  isShown,
  memberOf,
  posts,
  postsOf,
  showClub,
  showMembership,
  showPost,
  themes,
  type Club,
  type Menu,
} from '../../data/circles'
import { unwanted } from '../../data/feeds'
import { apart } from '../../data/relations'
import { same } from '../../data/seed'
import { listOf } from '../../json'
import { circlePage, done, ok } from '../../lists'
import { all, clubFor, needClub, owner, places, staff } from './access'

answer(circle.circleThemes, () => ok(themes))
answer(circle.circleFollowList, () => ok(themes))

/** Another batch of good posts at each of a viewer's calls. */
const nextFeatured = new Map<number | undefined, number>()
answer(circle.circleFoundThemeList, (ask) => {
  const { me } = ask
  const limit = 6
  const list = posts
    .filter((post) => post.type === 1 && !post.clock && !post.homework && post.heat > 500)
    .filter((post) => isShown(post, me) && !unwanted.has(me, post.id) && !apart(me, { id: post.by }))
  const start = (nextFeatured.get(me?.id) ?? 0) % Math.max(1, list.length)
  nextFeatured.set(me?.id, start + limit)
  const turned = [...list.slice(start), ...list.slice(0, start)]
  return circlePage({ ...ask, page: 1, limit }, turned, (post) => showPost(post, me))
})

export const found = (one: Club, me: Viewer) => one.config.search_user !== 0 || !!memberOf(me, one.id)
answer(circle.circleList, (ask) => {
  // Suggestions are circles that the viewer is not in yet.
  const list = clubs.filter((one) => found(one, ask.me) && !(ask.text('random') && hasApplied(ask.me, one)))
  const theme = ask.text('theme_id')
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

answer(circle.circleMyList, (ask) => {
  const me = ask.user()
  const list = clubs
    .filter((one) => hasApplied(me, one))
    .toSorted((a, b) => Number(b.owner === me.id) - Number(a.owner === me.id))
  return circlePage(all(ask), list, (one) => ({
    ...clubCard(one, me),
    circles_user_model: showMembership(entryIn(one.id, me.id)!),
  }))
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
  one.heat++
  return ok(showClub(one, ask.me))
})

const priceOf = (value: number) =>
  value >= 99 && value <= 9999 && Number.isInteger(value) ? value : refuse(422, '加入费用为99到9999之间的整数')
const chosenThemes = (value: unknown) => themes.filter(({ id }) => listOf(value).some((one) => same(one, id)))

answer(circle.circleCreate, (ask) => {
  const me = ask.user()
  const title = ask.text('title').trim()
  if (title.length < 2) refuse(422, '圈子名称不少于2个字')
  if (clubs.some((one) => one.title === title)) refuse(422, '圈子名称已被使用')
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
  if (target.uid !== ask.user().id) owner(ask, one)
  target.introduction = ask.text('camp_introduction')
  return done
})

answer(circle.circleManage, (ask) => ok(needClub(ask).config))
answer(circle.circleManageEdit, (ask) => {
  // Whoever manages the columns may name their entry; all else is the owner's.
  const sent = Object.keys(needClub(ask).config).filter((name) => name in ask.arg)
  const one = clubFor(ask, sent.every((name) => name === 'column_nickname') ? staff : owner)
  for (const name of Object.keys(one.config) as (keyof CircleConfig)[]) {
    const value = ask.arg[name]
    if (value === undefined) continue
    const text = typeof one.config[name] === 'string'
    Object.assign(one.config, { [name]: text ? String(value) : Number(value) || 0 })
  }
  if (ask.arg.no_new_join !== undefined) one.config.joining_method = one.config.no_new_join ? 4 : one.price ? 2 : 1
  return done
})

answer(circle.circleMenus, (ask) => ok(needClub(ask).menus))
answer(circle.circleMenuSort, (ask) => {
  const one = clubFor(ask, owner)
  const wanted = places(ask.arg.sort_value ?? [])
  const place = ({ id, kind }: Menu) => {
    const at = wanted.find((entry) => same(entry.id, id))?.sort
    return at ?? (kind === 'all' ? -2 : kind === 'essence' ? -1 : Infinity)
  }
  for (const menu of one.menus) menu.is_show = place(menu) === Infinity ? 0 : 1
  one.menus.sort((a, b) => Math.min(place(a), 1e6) - Math.min(place(b), 1e6))
  return done
})
