/** What authors learn about their works, followers and income. */
import dayjs, { type Dayjs } from 'dayjs'
import * as assistant from '../../../src/api/dataAssistant'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import { AGE_BANDS, PENDING, type Titled } from '../../../src/model/creator'
import { answer, type Ask } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { commentsOn } from '../../data/comments'
import { sales } from '../../data/orders'
import { earningsOf } from '../../data/wallets'
import { coinsOf } from '../../../src/utils/money'
import type { OrderKind } from '../../../src/tables/money'
import { isOfKind, isPublished, items, likes, type Item } from '../../data/news'
import { buyersOf, showCard, supportersOf } from '../../data/newsViews'
import { shownSex, type User } from '../../data/people'
import { fansOf, follows } from '../../data/relations'
import { chance, DAY, stamp } from '../../data/seed'
import { entryOf } from '../../json'
import { ok } from '../../lists'
import { ownItem } from '../feed/access'

const total = <T>(rows: T[], value: (row: T) => number) => rows.reduce((sum, row) => sum + value(row), 0)

/**
 * Unpublished works never add to a figure. The default kind of -1 is the same value that the
 * handlers use as their fallback for `news_type`.
 */
const works = (me: User, kind = -1) => ownOf(me, items).filter((item) => isPublished(item) && isOfKind(item, kind))

/** Days are texts such as "2024-05-01". Comparing two such texts tells which day is earlier. */
const date = (time: Dayjs) => time.format('YYYY-MM-DD')
/**
 * Cuts the text without converting any time zone, so stored times must begin with a day written
 * the way `date` writes it.
 */
const dayOf = (time: string) => time.slice(0, 10)
const yesterday = () => date(dayjs().subtract(1, 'day'))

/** More days than the calendar lets anybody choose. */
const MOST_DAYS = 100

/**
 * Gives consecutive days, oldest first, ending with `e_date` or, without a valid one, today.
 * Without a valid `s_date` the range has 30 days. From 2024-05-08 to 2024-05-10 the difference is
 * 2, and adding 1 makes 3 days. A start after the end leaves the end day alone, and a range beyond
 * `MOST_DAYS` loses its oldest days.
 */
function days(ask: Ask): string[] {
  const given = (name: string) => [dayjs(ask.text(name))].find((day) => day.isValid())
  // Both ends move to midnight because `diff` counts full days: from 20:00 on the 8th to 03:00 on
  // the 10th it would find 1 instead of 2.
  const last = (given('e_date') ?? dayjs()).startOf('day')
  const first = given('s_date')?.startOf('day') ?? last.subtract(29, 'day')
  const length = Math.min(MOST_DAYS, Math.max(1, last.diff(first, 'day') + 1))
  return Array.from({ length }, (_, at) => date(last.subtract(length - 1 - at, 'day')))
}
const daily = <T>(ask: Ask, figures: (day: string) => T): Titled<T>[] =>
  days(ask).map((day) => ({ title: day, ...figures(day) }))

/** A pseudo-random factor from 0.6 to 1.4, which makes the invented figures vary from day to day. */
const swing = (day: string, what: number) => 0.6 + chance(Date.parse(day) / DAY, what, 80) / 100

// Works

const reach = (preview: number) => ({
  show: preview * 4,
  preview,
  fans_show: Math.round(preview * 0.9),
  fans_preview: Math.round(preview * 0.3),
})
/** An invented figure for one day: about a 45th of the total. */
const shareOf = (own: Item[], day: string, what: number, value: (item: Item) => number) =>
  Math.round(
    (total(
      own.filter(({ at }) => date(dayjs(at)) <= day),
      value,
    ) /
      45) *
      swing(day, what),
  )
/**
 * If the works published by that day have 4500 reads, a 45th is 100. A swing of 1.1 makes that 110
 * previews, and `reach` derives 440, 99 and 33 from it. Past days use the present reads too, since
 * only the list of works depends on the day.
 */
const worksOn = (own: Item[], day: string) => reach(shareOf(own, day, 1, ({ reads }) => reads))
/**
 * Likes and comments pass their own numbers, 4 and 5, to `swing`, so that they do not simply
 * repeat the factor drawn for the reads.
 */
const worksYesterday = (own: Item[]) => ({
  ...worksOn(own, yesterday()),
  like: shareOf(own, yesterday(), 4, (item) => item.earlier.like + likes.count(item.id)),
  comment: shareOf(own, yesterday(), 5, (item) => commentsOn(item).length),
})

answer(news.worksCenterData, (ask) => ok(worksYesterday(works(ask.user(), ask.number('news_type', -1)))))
answer(news.worksCenterChartsData, (ask) => {
  const own = works(ask.user(), ask.number('news_type', -1))
  return ok(daily(ask, (day) => worksOn(own, day)))
})

// Fans

/** How often others began to follow the author, and how often they stopped, at the times that `fits` accepts. */
function movement(me: User, fits: (time: string) => boolean) {
  // A spell without `until` is still running and counts only as a rise. One that begins and ends
  // within the accepted times counts on both sides, so the difference stays right.
  const spells = follows.spells(me.id)
  return {
    rose: spells.filter(({ from }) => fits(from)).length,
    lose: spells.filter(({ until }) => until && fits(until)).length,
  }
}

/**
 * The number of fans is rebuilt from the history: 12 starts and 2 stops up to that day give 10.
 * With a swing of 1.1, 10 * 0.4 * 1.1 is 4.4, which is rounded up to 5 active fans, so even a
 * single fan yields one.
 */
function fansOn(me: User, day: string) {
  const { rose, lose } = movement(me, (time) => dayOf(time) === day)
  const ever = movement(me, (time) => dayOf(time) <= day)
  const sum = ever.rose - ever.lose
  return { sum, rose_lose: rose - lose, rose, lose, active: Math.ceil(sum * 0.4 * swing(day, 2)) }
}

/**
 * Keeps the order of `names` and gives 0 to a title without users. Users whose group is not in
 * `names` are left out, so open-ended groups need their names collected from the same rows.
 */
const part = (rows: User[], group: (user: User) => string, names: readonly string[]) =>
  names.map((title) => ({ title, sum: rows.filter((user) => group(user) === title).length }))
const sexOf = (fan: User) => ['未知', '男', '女'][shownSex(fan) ?? 0]!
/**
 * The third part of an address such as "福建省-厦门市-思明区" is the district. Shorter or missing addresses
 * fall under 其他.
 */
const district = ({ addres }: User) => addres?.split('-')[2] ?? '其他'
/**
 * A birth year of 1995 gives 25 / 10, rounded down to band 2. Years before 1970 go to the first
 * band and late ones to the last. Without a birthday the NaN passes through both limits and
 * matches no band.
 */
function ageBand({ birthday }: User): string {
  const decade = Math.floor((Number(birthday?.slice(0, 4) || NaN) - 1970) / 10)
  return AGE_BANDS[Math.min(AGE_BANDS.length - 1, Math.max(0, decade))] ?? ''
}

/**
 * Describes the present fans, whatever days are asked for. 男 and 女 are listed even at 0, while 未知
 * appears only if some fan has it. Regions come largest first.
 */
function features(me: User) {
  const fans = fansOf(me)
  return {
    sex: part(fans, sexOf, [...new Set(['男', '女', ...fans.map(sexOf)])]),
    age: part(fans, ageBand, AGE_BANDS),
    region: part(fans, district, [...new Set(fans.map(district))]).toSorted((a, b) => b.sum - a.sum),
  }
}

/**
 * Only the curve `LLFX` depends on `flow`. The three other lists describe the author's fans, even
 * when the curve is about works.
 */
function chartLists(ask: Ask, me: User, flow: (day: string) => number) {
  const { sex, age, region } = features(me)
  return { LLFX: daily(ask, (day) => ({ sum: flow(day) })), XGFB: sex, NLFB: age, DYFB: region }
}

// The pages 全部数据 and 数据助理 read the same figures under different names.
answer([news.fansCenterData, assistant.getServerData.circleWord, assistant.getServerData.circleFriend], (ask) => {
  const me = ask.user()
  const figures = fansOn(me, yesterday())
  // The check for 0 avoids dividing by zero when nobody follows the author. Otherwise 5 active
  // fans out of 10 give "50%".
  const active_sum = `${figures.sum ? Math.round((figures.active / figures.sum) * 100) : 0}%`
  return ok({
    ...figures,
    active_sum,
    ZRJZFS: figures.rose_lose,
    ZRZFSS: figures.sum,
    ZRHYFSS: figures.active,
    ZRHYFSZB: active_sum,
    ...chartLists(ask, me, (day) => fansOn(me, day).sum),
  })
})
answer(news.fansCenterChartsData, (ask) => {
  const me = ask.user()
  return ok(daily(ask, (day) => fansOn(me, day)))
})
answer(news.fansCenterFeature, (ask) => ok(features(ask.user())))

/** The `news_type` for each number that the page 数据助理 sends. `src/api/dataAssistant.ts` explains the numbers. */
const assistantKinds: Record<string, number> = { 0: 2, 1: 0, 2: 1, 3: 3 }
answer(assistant.getServerData.opus, (ask) => {
  const me = ask.user()
  // The colon has to go before the lookup: ":1" becomes "1", which stands for kind 0.
  const own = works(me, entryOf(assistantKinds, ask.text('value').replace(':', '')))
  const { show, preview, fans_preview, like, comment } = worksYesterday(own)
  return ok({
    ZRZXL: show,
    ZRYDL: preview,
    FSYDL: fans_preview,
    ZRDZL: like,
    ZRPLL: comment,
    ...chartLists(ask, me, (day) => worksOn(own, day).preview),
  })
})

// Income

function incomeOf(me: User, day?: string): number {
  // Without a day everything earned counts. The prices are added up first, and `coinsOf` converts
  // the sum.
  const earned = earningsOf(me.id).filter(({ created_at }) => !day || dayOf(created_at) === day)
  return coinsOf(total(earned, ({ price }) => price))
}

answer(news.incomeCenterData, (ask) => {
  const me = ask.user()
  return ok({
    sum: incomeOf(me),
    yesterday: incomeOf(me, yesterday()),
    map_data: daily(ask, (day) => ({ price: incomeOf(me, day) })),
  })
})

// Mixes real totals with invented daily figures: `ZYDL` adds up actual reads, while `ZRYDL` comes
// from `worksOn`. `ZRZFSS` is yesterday's net change here and may be negative, whereas the answer
// for the fans page uses that key for the number of fans.
answer(mine.creationCenter, (ask) => {
  const me = ask.user()
  const own = works(me)
  return ok({
    ZYDL: total(own, ({ reads }) => reads),
    ZRYDL: worksOn(own, yesterday()).preview,
    ZFS: fansOf(me).length,
    ZRZFSS: fansOn(me, yesterday()).rose_lose,
    ZSY: incomeOf(me),
    ZRSY: incomeOf(me, yesterday()),
  })
})
answer(news.createCenterNewsCount, (ask) => {
  const me = ask.user()
  return ok(Object.fromEntries([0, 1, 2, 3].map((kind) => [kind, works(me, kind).length])))
})

// One work

function takings({ uuid }: Item, ...kinds: OrderKind[]): number {
  // Orders that are not paid bring nothing. An order belongs to the work through `ware.about`, and
  // its kind separates rewards from purchases.
  const orders = sales.filter(({ paid, ware }) => paid && ware.about === uuid && kinds.includes(ware.kind))
  return total(orders, ({ price }) => price)
}

answer(news.detailedNewData, (ask) => {
  const me = ask.user()
  const item = ownItem(ask, ask.text('news'))
  const card = showCard(item, me)
  const { show, fans_show, fans_preview } = reach(item.reads)
  const [rewarded, sold] = [takings(item, 'NEWS_REWARD'), takings(item, 'NEWS_BUY', 'VIDEO_BUY')]
  // Counts all changes in the author's following during the seven days from publication, whether
  // or not this work caused them. The end is exclusive. The times are compared as texts, so
  // `stamp` must write them in the format of the stored spells.
  const { rose, lose } = movement(me, (time) => time >= stamp(item.at) && time < stamp(item.at + 7 * DAY))
  // Figures about fans stay `PENDING` until the work is published and a full day old. The seven
  // days above may still be running by then, so the followers won and lost can change afterwards.
  const settled = (figure: number) => (isPublished(item) && Date.now() - item.at >= DAY ? figure : PENDING)
  return ok({
    data: {
      show_number: show,
      pv_number: item.reads,
      create_income: coinsOf(rewarded + sold),
      reward_money: coinsOf(rewarded),
      pay_money: coinsOf(sold),
      fans_show_number: settled(fans_show),
      fans_pv_number: settled(fans_preview),
      add_fans_number: settled(rose),
      sub_fans_number: settled(lose),
      JZFSS: settled(rose - lose),
      comment_number: commentsOn(item).length,
      like_number: card.like_number,
      share_number: card.share_number,
      collection_number: card.collection_number,
      reward_number: supportersOf(item).length,
      pay_number: buyersOf(item).length,
    },
  })
})
