/** Finding, founding and setting up circles. */
import * as circle from '../../../src/api/circle'
import * as mine from '../../../src/api/mine'
import { postType } from '../../../src/model/circle'
import { membershipTerm } from '../../../src/model/circleSettings'
import { lightRow } from '../../../src/utils/lightRow'
import { answer } from '../../answers'
import { lapseRequests } from '../../data/admission'
import { isShownOutside, posts, postsOf } from '../../data/circlePosts'
import { clubs, createClub, membershipIn, isMemberOrApplicant, themes } from '../../data/circles'
import { mayFind, owns } from '../../data/circleRights'
import type { Club } from '../../data/circleTypes'
import { clubCard, showClub, showWholeMembership, showPost } from '../../data/circleViews'
import { hiddenRecords } from '../../data/feeds'
import { same } from '../../data/seed'
import { circleList, ok } from '../../lists'
import { wholeList, needClub } from './access'
import { chosenThemes, circleFee, circleNameText } from './settings'

answer(circle.circleThemes, () => ok(themes))
answer(circle.circleFollowList, () => ok(themes))

/** Where the next batch of popular posts begins, by user. */
const nextFeatured = new Map<number | undefined, number>()
answer(circle.circleFoundThemeList, (ask) => {
  const { me } = ask
  const limit = 6
  const list = posts
    .filter((post) => post.type === postType.post && !post.clock && !post.homework && post.heat > 500)
    .filter((post) => isShownOutside(post, me) && !hiddenRecords.has(me, post.id))
  const start = (nextFeatured.get(me?.id) ?? 0) % Math.max(1, list.length)
  nextFeatured.set(me?.id, start + limit)
  const turned = [...list.slice(start), ...list.slice(0, start)]
  return circleList({ ...ask, page: 1, limit }, turned, (post) => lightRow(showPost(post, me)))
})

answer(circle.circleList, (ask) => {
  // `random` asks for suggestions.
  const list = clubs.filter((one) => mayFind(one, ask.me) && !(ask.text('random') && isMemberOrApplicant(ask.me, one)))
  const theme = ask.text('theme_id')
  const order = ask.text('accumulated_income')
    ? (a: Club, b: Club) => b.income - a.income
    : ask.text('number_articles')
      ? (a: Club, b: Club) => postsOf(b).length - postsOf(a).length
      : ask.text('random')
        ? () => Math.random() - 0.5
        : (a: Club, b: Club) => b.heat - a.heat
  const shown = list.filter((one) => !theme || one.themes.some(({ id }) => same(id, theme))).toSorted(order)
  return circleList(ask, shown, (one) => clubCard(one, ask.me))
})

answer(circle.circleMyList, (ask) => {
  const me = ask.user()
  lapseRequests()
  const list = clubs
    .filter((one) => isMemberOrApplicant(me, one))
    .toSorted((a, b) => Number(owns(me, b)) - Number(owns(me, a)))
  return circleList(wholeList(ask), list, (one) => ({
    ...clubCard(one, me),
    circles_user_model: showWholeMembership(me)(membershipIn(one.id, me.id)!),
  }))
})
answer(mine.qualityCircle, (ask) =>
  clubs
    .filter((one) => mayFind(one, ask.me))
    .toSorted((a, b) => b.heat - a.heat)
    .slice(0, 6)
    .map((one) => clubCard(one, ask.me)),
)
answer(circle.circleInfo, (ask) => {
  const one = needClub(ask)
  one.heat++
  return ok(showClub(one, ask.me))
})

answer(circle.circleCreate, (ask) => {
  const { commonEnd, yearFromJoining } = membershipTerm
  const me = ask.user()
  const title = circleNameText()(ask.text('title'))
  const paid = ask.number('is_pay') === 1
  const one = createClub({
    title,
    avatar: ask.text('avatar') || 'seed/m3-1.svg',
    themes: chosenThemes(ask.arg.theme_id_array ?? []),
    price: paid ? circleFee(ask.number('pay_number')) : 0,
    pay_type: ask.number('pay_type') === commonEnd ? commonEnd : yearFromJoining,
    owner: me.id,
  })
  return ok(showClub(one, me))
})
