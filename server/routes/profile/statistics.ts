/** What an author learns about his works, his fans and his income. */
import dayjs from 'dayjs'
import * as assistant from '../../../src/api/dataAssistant'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import type { Daily } from '../../../src/model/creator'
import { answer, type Ask } from '../../answers'
import { commentsOn } from '../../data/comments'
import { earnings } from '../../data/money'
import { isOut, items, likes, type Item } from '../../data/news'
import type { User } from '../../data/people'
import { fansOf } from '../../data/relations'
import { chance, DAY } from '../../data/seed'
import { entryOf } from '../../json'
import { ok } from '../../lists'

const total = <T>(rows: T[], value: (row: T) => number) => rows.reduce((sum, row) => sum + value(row), 0)

const works = (me: User, news_type?: number) =>
  items.filter((item) => item.by === me.id && isOut(item) && (news_type === undefined || item.news_type === news_type))
const kindOf = (ask: Ask) => (ask.text('news_type') === '' ? undefined : ask.number('news_type'))

const date = (time: number) => dayjs(time).format('YYYY-MM-DD')

/** The days that were asked for, at most ninety; without a range the last thirty. */
function days(ask: Ask): number[] {
  const last =
    dayjs(ask.text('e_date') || undefined)
      .startOf('day')
      .valueOf() || Date.now()
  const first =
    dayjs(ask.text('s_date') || last - 29 * DAY)
      .startOf('day')
      .valueOf() || last
  const count = Math.min(90, Math.max(1, Math.round((last - first) / DAY) + 1))
  return Array.from({ length: count }, (_, at) => last - (count - 1 - at) * DAY)
}
/** An even share with the ups and downs of the days. */
const share = (sum: number, day: number, what: number) =>
  Math.round((sum / 45) * (0.6 + chance(Math.floor(day / DAY), what, 80) / 100))
const daily = <T>(ask: Ask, figures: (day: number) => T): Daily<T>[] =>
  days(ask).map((day) => ({ title: date(day), ...figures(day) }))

const worksOn = (own: Item[], day: number) => {
  const preview = share(
    total(own, (item) => item.reads),
    day,
    1,
  )
  return { show: preview * 4, preview, fans_show: Math.round(preview * 0.9), fans_preview: Math.round(preview * 0.3) }
}
const fansOn = (me: User, day: number) => {
  const sum = fansOf(me).length
  const rose = Math.min(sum, chance(Math.floor(day / DAY), 2, 4))
  const lose = Math.min(rose, chance(Math.floor(day / DAY), 3, 2))
  return { sum, rose_lose: rose - lose, rose, lose, active: Math.ceil(sum * 0.4) }
}
const yesterday = () => Date.now() - DAY

answer(news.worksCenterData, (ask) => {
  const own = works(ask.user(), kindOf(ask))
  return ok({
    ...worksOn(own, yesterday()),
    like: share(
      total(own, (item) => item.earlier.like + likes.count(item.id)),
      yesterday(),
      4,
    ),
    comment: share(
      total(own, (item) => commentsOn(item).length),
      yesterday(),
      5,
    ),
  })
})
answer(news.worksCenterChartsData, (ask) => {
  const own = works(ask.user(), kindOf(ask))
  return ok(daily(ask, (day) => worksOn(own, day)))
})

const part = (rows: User[], group: (user: User) => string, names: string[]) =>
  names.map((title) => ({ title, sum: rows.filter((user) => group(user) === title).length }))
const decade = ({ birthday }: User) => `${Math.max(0, Math.floor((Number(birthday?.slice(0, 4)) % 100) / 10))}0后`
const district = ({ addres }: User) => addres?.split('-')[2] ?? '其他'
const features = (me: User) => {
  const fans = fansOf(me)
  return {
    sex: part(fans, ({ sex }) => (sex === 2 ? '女' : '男'), ['男', '女']),
    age: part(fans, decade, ['70后', '80后', '90后', '00后']),
    region: part(fans, district, [...new Set(fans.map(district))]),
  }
}

// Two pages read this answer, each its own names.
answer(news.fansCenterData, (ask) => {
  const me = ask.user()
  const figures = fansOn(me, yesterday())
  const active_sum = figures.sum ? Math.round((figures.active / figures.sum) * 100) : 0
  return ok({
    ...figures,
    active_sum,
    ZRJZFS: figures.rose_lose,
    ZRZFSS: figures.sum,
    ZRHYFSS: figures.active,
    ZRHYFSZB: `${active_sum}%`,
    ...series(ask, me, (day) => fansOn(me, day).sum),
  })
})
answer(news.fansCenterChartsData, (ask) => {
  const me = ask.user()
  return ok(daily(ask, (day) => fansOn(me, day)))
})
answer(news.fansCenterFeature, (ask) => ok(features(ask.user())))

const series = (ask: Ask, me: User, flow: (day: number) => number) => {
  const { sex, age, region } = features(me)
  return { LLFX: daily(ask, (day) => ({ sum: flow(day) })), XGFB: sex, NLFB: age, DYFB: region }
}

/** The older assistant counts the kinds in an order of its own. */
const olderKinds: Record<string, number> = { 0: 2, 1: 0, 2: 1, 3: 3 }
answer(assistant.getServerData.opus, (ask) => {
  const me = ask.user()
  const own = works(me, entryOf(olderKinds, ask.text('value').replace(':', '')))
  const { show, preview, fans_preview } = worksOn(own, yesterday())
  return ok({
    ZRZXL: show,
    ZRYDL: preview,
    FSYDL: fans_preview,
    ZRDZL: share(
      total(own, (item) => item.earlier.like),
      yesterday(),
      4,
    ),
    ZRPLL: share(
      total(own, (item) => commentsOn(item).length),
      yesterday(),
      5,
    ),
    ...series(ask, me, (day) => worksOn(own, day).preview),
  })
})

const incomeOf = (me: User, fits: (day: string) => boolean) =>
  total(
    earnings.filter(({ by, created_at }) => by === me.id && fits(created_at.slice(0, 10))),
    ({ price }) => price,
  ) / 100

answer(news.incomeCenterData, (ask) => {
  const me = ask.user()
  return ok({
    sum: incomeOf(me, () => true),
    yesterday: incomeOf(me, (day) => day === date(yesterday())),
    map_data: daily(ask, (day) => ({ price: incomeOf(me, (one) => one === date(day)) })),
  })
})

answer(mine.creationCenter, (ask) => {
  const me = ask.user()
  const own = works(me)
  const fans = fansOn(me, yesterday())
  return ok({
    ZYDL: total(own, ({ reads }) => reads),
    ZRYDL: worksOn(own, yesterday()).preview,
    ZFS: fans.sum,
    ZRZFSS: fans.rose_lose,
    ZSY: incomeOf(me, () => true),
    ZRSY: incomeOf(me, (day) => day === date(yesterday())),
  })
})
answer(news.createCenterNewsCount, (ask) => {
  const me = ask.user()
  return ok(Object.fromEntries([0, 1, 2, 3].map((kind) => [kind, works(me, kind).length])))
})
