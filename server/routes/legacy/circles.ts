/** The older operations for finding, founding and setting up circles. */
import * as newer from '../../../src/api/circle'
import type { Bag } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { permission, type CircleConfig } from '../../../src/model/circleSettings'
import { alias, answer, forwardTo, refuse } from '../../answers'
import { membersOf as staffOf } from '../../data/agencies'
import { postsOf } from '../../data/circlePosts'
import { clubs, memberOf, ownedBy, membersOf } from '../../data/circles'
import { mayFind, owns } from '../../data/circleRights'
import type { Club } from '../../data/circleTypes'
import { addressOf, type Viewer } from '../../data/people'
import { parsed, recordOf } from '../../json'
import { ok, paged } from '../../lists'
import { needAgency } from '../agency/access'
import { needCircle, renamedArguments } from './arguments'
import { showCircle } from './views'

const unjoined = (me: Viewer) => clubs.filter((one) => !memberOf(me, one.id) && mayFind(one, me))
answer(user.interested, (ask) =>
  unjoined(ask.me)
    .slice(0, ask.number('take', 3))
    .map((one) => showCircle(one, ask.me)),
)
answer(user.discovery, (ask) => paged(ask, unjoined(ask.me), (one) => showCircle(one, ask.me)))

const ranks: Record<string, (one: Club) => number> = {
  income: ({ income }) => income,
  user: (one) => membersOf(one).length,
  release: (one) => postsOf(one).length,
}
answer(user.ranking, (ask) => {
  const type = ask.text('type')
  const rank = Object.hasOwn(ranks, type) ? ranks[type]! : ({ heat }: Club) => heat
  const list = clubs.filter((one) => mayFind(one, ask.me)).toSorted((a, b) => rank(b) - rank(a))
  return paged(ask, list, (one) => showCircle(one, ask.me))
})
answer(user.group, (ask) => {
  const me = ask.user()
  const rows = (wanted: (one: Club) => boolean) => clubs.filter(wanted).map((one) => showCircle(one, me))
  return ok([
    { name: '我创建的', circle: rows((one) => owns(me, one)) },
    { name: '我加入的', circle: rows((one) => !owns(me, one) && !!memberOf(me, one.id)) },
  ])
})
/** The circles owned by a person, or by the members of an agency. */
answer(user.home, (ask) => {
  const id = ask.number('id')
  const people = ask.number('agency_flag') ? staffOf(needAgency(ask, id)).map(({ uid }) => uid) : [id]
  const shown = ownedBy(people).filter((one) => mayFind(one, ask.me))
  return ok(shown.map((one) => ({ circle: showCircle(one, ask.me) })))
})

answer(user.getCircleSetting, (ask) => {
  const { title, avatar, config } = needCircle(ask)
  return ok({
    name: title,
    cover: addressOf(avatar),
    KQSY: config.watermark,
    YXFXZT: String(config.share_theme),
    SZFBQZ: JSON.stringify({
      theme: config.publish_permission,
      is_theme: config.new_member_delay,
      comment: config.comment_permission,
      is_anonymous: config.anonymous_question,
      month_order: config.free_question_times,
    }),
    SZNRBHQX: JSON.stringify({ is_read: config.new_member_read_limit, is_download: config.web_download }),
    FBZTQX: config.publish_permission,
    FBPLQX: config.comment_permission,
    JJFZQZNR: config.copy_forbidden,
    JJXZ: config.web_download,
  })
})
const settings: Record<string, keyof CircleConfig> = {
  KQSY: 'watermark',
  YXFXZT: 'share_theme',
  FBZTQX: 'publish_permission',
  FBPLQX: 'comment_permission',
  JJFZQZNR: 'copy_forbidden',
  JJXZ: 'web_download',
  theme: 'publish_permission',
  is_theme: 'new_member_delay',
  comment: 'comment_permission',
  is_anonymous: 'anonymous_question',
  month_order: 'free_question_times',
  is_read: 'new_member_read_limit',
  is_download: 'web_download',
}
/** Converts a setting of the older circle pages to a number. For a permission these pages can also send "所有人"
 *  or 0, which both mean `permission.everybody`. */
function settingOf(name: keyof CircleConfig, sent: unknown): number {
  if (sent === '无限次') return -1
  const value = Number(sent) || 0
  if (!name.endsWith('_permission')) return value
  return Object.values(permission).find((one) => one === value) ?? permission.everybody
}
answer([user.updataCircleSetting, user.circleInfoUpdate], (ask) => {
  const one = needCircle(ask)
  if (!owns(ask.user(), one)) refuse(403, '只有圈主可以修改设置')
  const title = ask.text('name').trim()
  if (title && title !== one.title) forwardTo(newer.circleInfoEdit, ask, { circles_id: one.id, title })
  const { SZFBQZ, SZNRBHQX, ...plain } = ask.arg
  const sent: Bag = { ...plain, ...recordOf(parsed(SZFBQZ)), ...recordOf(parsed(SZNRBHQX)) }
  const changes = Object.entries(settings).flatMap(([code, name]) =>
    sent[code] === undefined ? [] : [[name, settingOf(name, sent[code])] as const],
  )
  return forwardTo(newer.circleManageEdit, ask, { circles_id: one.id, ...Object.fromEntries(changes) })
})
alias(user.editSetting, user.updataCircleSetting)

alias(user.circle, newer.circleCreate, renamedArguments({ name: 'title', cover: 'avatar', themes: 'theme_id_array' }))
alias(user.createCircle, newer.circleThemes)
