/** Adverts, agreements, versions, mini-programs and creation activities. */
import { readFileSync } from 'node:fs'
import * as advert from '../../src/api/advert'
import * as agreement from '../../src/api/agreement'
import * as applet from '../../src/api/applet'
import * as news from '../../src/api/news'
import * as common from '../../src/api/public'
import type { Advert } from '../../src/model/advert'
import type { MiniProgram } from '../../src/model/applet'
import { answer, refuse } from '../answers'
import { Marks } from '../data/marks'
import { items } from '../data/news'
import { isWanted, showCard } from '../data/newsViews'
import { same, uuidOf } from '../data/seed'
import { versions } from '../data/versions'
import { bare, done, ok, paged } from '../lists'

const adverts: Advert[] = [
  { id: 28_001, GGLX: '开屏广告', GGSC_KPTP: 'seed/splash-dawn.webp', LDYLJ: '' },
  { id: 28_002, GGLX: '开屏广告', GGSC_KPTP: '', GGSC_KPDP: 'seed/splash-home.webp', LDYLJ: '' },
  { id: 28_003, GGLX: '开屏广告', GGSC_KPTP: 'seed/splash-lights.webp', LDYLJ: '/calc/' },
  { id: 28_004, GGLX: '信息流广告', GGSC_CGDT_DAN: 'seed/estate-5w.svg', LDYLJ: '/calc/' },
  { id: 28_005, GGLX: '信息流广告', GGSC_CGDT_DAN: '', LDYLJ: '' },
]
answer(advert.getAdvertList, (ask) => paged(ask, ask.page > 1 ? [] : adverts))
answer(advert.advertAction, () => done)

const agreements = new Map(
  readFileSync(new URL('../data/agreements.txt', import.meta.url), 'utf8')
    .split(/^# /m)
    .slice(1)
    .map((section) => {
      const [title, ...lines] = section.trim().split('\n')
      return [title!, lines.map((line) => `<p>${line}</p>`).join('')]
    }),
)
answer(agreement.agreement, (ask) => {
  const content = agreements.get(ask.text('name'))
  return { ...done, list: content ? [{ content }] : [] }
})
answer(agreement.agreementList, () => ({ ...done, list: [{ content: agreements.get('隐私政策')! }] }))

answer(common.getVersion, (ask) => bare(ask, versions))
answer(common.getSingleVersion, (ask) => ({ ...done, list: versions.filter(({ id }) => same(id, ask.arg.id)) }))
// No build is under review: a value that no version code has.
answer(common.getAppStatus, () => 1)

// Mini-programs

const programs: MiniProgram[] = [
  ['房贷计算器', 'm5'],
  ['装修预算本', 'm3-2'],
  ['学区查询', 'm4'],
  ['搬家助手', 'm2-4'],
  ['物业报修', 'm1-3'],
  ['看房日历', 'm6'],
  ['家具比例尺', 'm3'],
  ['邻里团购', 'm2-5'],
].map(([title, picture], at) => ({
  id: 28_101 + at,
  applet_id: `gh_${uuidOf('applet', at).slice(0, 12)}`,
  title: title!,
  img_url: `seed/${picture}.svg`,
}))
const followed = new Marks()
const used = new Marks()

answer(applet.appletList, (ask) =>
  paged(ask, programs, (one) => ({ ...one, is_subscriptions: followed.has(ask.me, Number(one.id)) })),
)
answer(applet.appletUser, (ask) => {
  const me = ask.user()
  const marks = ask.number('type') === 1 ? followed : used
  const rows = marks.of(me).flatMap(({ on }) => programs.find(({ id }) => id === on) ?? [])
  const show = (one: MiniProgram) => ({ ...one, is_subscriptions: followed.has(me, Number(one.id)) })
  return { ...done, data: { data: paged(ask, rows, show).data } }
})
answer(applet.appletAdd, (ask) => {
  const program = programs.find(({ id }) => same(id, ask.arg.applet_id)) ?? refuse(404, '小程序不存在')
  const marks = ask.number('type') === 1 ? followed : used
  marks.set(ask.user(), Number(program.id), true)
  return done
})

// Creation activities

const activities = ['我家的第一束光', '看房路上的小事', '旧房变新家', '写给十年后的小区', '一顿饭的厨房'].map(
  (title, at) => ({
    uuid: uuidOf('activity', at),
    title,
    /** The subject whose posts stand in it from the start. */
    word: ['傍晚', '看房', '改', '小区', '厨房'][at]!,
  }),
)
answer(news.activityList, () => ok(activities.map(({ uuid, title }) => ({ uuid, title }))))
answer(news.activityDetail, (ask) => {
  const activity = activities.find(({ uuid }) => uuid === ask.text('activity'))
  if (!activity) return ok([])
  const joined = items.filter(
    (item) =>
      isWanted(item, ask.me) &&
      (item.activity === activity.uuid ||
        (!item.activity && item.is_original === 1 && item.title.includes(activity.word))),
  )
  return ok(
    joined.slice(0, 40).map((item) => {
      const card = showCard(item, ask.me)
      return { ...card, username: card.writer.nickname }
    }),
  )
})
