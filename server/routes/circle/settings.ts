/** A circle's profile, fee, configuration and menu. */
import * as circle from '../../../src/api/circle'
import { LONGEST_CIRCLE_NAME, LONGEST_COLUMN_TITLE, LONGEST_INTRODUCTION } from '../../../src/model/circle'
import { membershipTerm, permission, joiningMethod, type CircleConfig } from '../../../src/model/circleSettings'
import { lengthOf } from '../../../src/utils/written'
import { answer, refuse } from '../../answers'
import { clubs, respondentsOf, themes } from '../../data/circles'
import type { Club, Menu } from '../../data/circleTypes'
import { configFor } from '../../data/circleViews'
import '../../data/weeklyReminders'
import { find, same, stamp } from '../../data/seed'
import { checked, each, list, looksAlike, nameText, oneOf, text, type Field } from '../../fields'
import { done, ok } from '../../lists'
import { needClubAs, needClub, needOwner, needOwnerOrAdmin, newOrder, needManager } from './access'

const words =
  (what: string, shortest: number, longest: number): Field<string> =>
  (value) => {
    const read = text(value).trim()
    if (lengthOf(read) < shortest) refuse(422, `${what}不能少于${shortest}个字`)
    return lengthOf(read) > longest ? refuse(422, `${what}不能超过${longest}个字`) : read
  }

const whole = (least: number, most: number, message?: string) =>
  checked(
    (value) => Number(text(value).trim() || NaN),
    (read) => Number.isInteger(read) && read >= least && read <= most,
    message,
  )

export const circleNameText = (own?: Club) =>
  checked(
    (value) => words('圈子名称', 2, LONGEST_CIRCLE_NAME)(nameText(value)),
    (name) => !clubs.some((one) => one !== own && looksAlike(one.title, name)),
    '圈子名称已被使用',
  )

export const circleFee = whole(99, 9999, '加入费用为99到9999之间的整数')

export const chosenThemes = checked(
  (value) => [...new Set(list(text)(value))].flatMap((id) => find(themes, id) ?? []),
  ({ length }) => length <= 3,
  '圈子主题最多选择3个',
)

answer(circle.circleInfoEdit, (ask) => {
  const ownersAlone = ['highlights', 'pay_number', 'pay_type'].some((name) => name in ask.arg)
  const one = needClubAs(ask, ownersAlone ? needOwner : needOwnerOrAdmin)
  const { theme_id_array, pay_number, ...changes } = ask.fields({
    title: circleNameText(one),
    introduction: words('圈子介绍', 2, LONGEST_INTRODUCTION),
    avatar: checked(text, Boolean, '请上传圈子头像'),
    highlights: text,
    theme_id_array: chosenThemes,
    pay_number: circleFee,
    pay_type: checked(
      oneOf(...Object.values(membershipTerm)),
      (type) => type === membershipTerm.yearFromJoining,
      '固定时长不能改回固定期限',
    ),
  })
  if (!one.price && (pay_number || changes.pay_type)) refuse(422, '免费圈子不能设置加入费用')
  Object.assign(one, changes, { themes: theme_id_array ?? one.themes, price: pay_number ?? one.price })
  return done
})

answer(circle.circleCampIntroduce, (ask) => {
  const leads = respondentsOf(needClubAs(ask, needOwnerOrAdmin))
  const row = leads.find(({ uid }) => same(uid, ask.text('uid'))) ?? refuse(404, '成员不存在')
  row.introduction = words('阵营介绍', 2, 500)(ask.text('camp_introduction'))
  return done
})

const configuration = {
  ...each(oneOf(0, 1), 'share_theme', 'search_user', 'new_member_delay', 'anonymous_question', 'joining_rep_is'),
  ...each(oneOf(0, 1), 'new_member_read_limit', 'web_download', 'copy_forbidden', 'recording', 'watermark'),
  ...each(oneOf(0, 1), 'is_approve', 'no_new_join'),
  ...each(oneOf(...Object.values(permission)), 'publish_permission', 'comment_permission'),
  ...each(oneOf(1, 0.9, 0.8, 0.7, 0.6, 0.5), 'first_renew', 'centre_renew', 'after_renew'),
  joining_method: oneOf(...Object.values(joiningMethod)),
  free_question_times: whole(-1, 30),
  joining_rep_content: words('通知内容', 0, 200),
  alarm_clock_article_quantity: whole(0, 200),
  column_nickname: words('专栏标题', 1, LONGEST_COLUMN_TITLE),
} satisfies { [Key in keyof CircleConfig]: Field<CircleConfig[Key]> }

answer(circle.circleManage, (ask) => ok(configFor(needClub(ask), ask.me)))
answer(circle.circleManageEdit, (ask) => {
  // Of these settings, partners and administrators may change only the title of the link to the circle's columns.
  const sent = Object.keys(configuration).filter((name) => name in ask.arg)
  const one = needClubAs(ask, sent.every((name) => name === 'column_nickname') ? needManager : needOwner)
  const changes = ask.fields(configuration)
  const { config, price } = one
  Object.assign(config, changes)
  if ('no_new_join' in changes)
    config.joining_method = config.no_new_join ? joiningMethod.closed : price ? joiningMethod.paid : joiningMethod.free
  // Ending the weekly plan resets its count of posts.
  if (changes.alarm_clock_article_quantity === 0) one.planned_since = stamp()
  return done
})

answer(circle.circleMenus, (ask) => ok(needClub(ask).menus))
answer(circle.circleMenuSort, (ask) => {
  const one = needClubAs(ask, needOwnerOrAdmin)
  const wanted = newOrder(ask.arg.sort_value ?? [])
  const place = ({ id, kind }: Menu) => {
    const at = wanted.find((entry) => same(entry.id, id))?.sort
    return at ?? (kind === 'all' ? -2 : kind === 'essence' ? -1 : Infinity)
  }
  for (const menu of one.menus) menu.is_show = place(menu) === Infinity ? 0 : 1
  one.menus.sort((a, b) => Math.min(place(a), 1e6) - Math.min(place(b), 1e6))
  return done
})
