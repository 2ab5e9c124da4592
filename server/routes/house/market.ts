/** The property market of a city or a district, month by month. */
import dayjs from 'dayjs'
import * as news from '../../../src/api/news'
import { projectStatus } from '../../../src/model/project'
import { answer, type Ask } from '../../answers'
import { estates } from '../../data/projects'
import { homeCommunities } from '../../samples/projectSamples'
import { ok } from '../../lists'

/** A pseudo-random number from 0 to 1, always the same for a text. */
const chance = (text: string) => {
  let value = 7
  for (const letter of text) value = (value * 31 + letter.codePointAt(0)!) % 9973
  return value / 9973
}

interface Market {
  region: string
  /** New homes, not second-hand ones. */
  fresh: boolean
}

/** The current average price of a m², in 万元. It is invented if no price is recorded. */
function priceIn({ region, fresh }: Market): number {
  const homes = fresh
    ? estates.filter((one) => one.fresh && one.status === projectStatus.published && one.LRLX === '住宅')
    : homeCommunities
  const prices = homes.filter(({ SSCQ = '', DJ }) => SSCQ.includes(region) && Number(DJ)).map(({ DJ }) => Number(DJ))
  const average = prices.reduce((sum, price) => sum + price, 0) / (prices.length || 1)
  return (average || 8_000 + chance(region) * 14_000 + (fresh ? 1_800 : 0)) / 10_000
}

/** Invented figures for one month. */
function monthOf(market: Market, month: dayjs.Dayjs) {
  const { region, fresh } = market
  const back = dayjs().startOf('month').diff(month, 'month')
  const mood = chance(month.format('MM-YYYY') + region + (fresh ? '新房' : ''))
  const size = (region.includes('-') ? 1 : 5) * (fresh ? 0.4 : 1)
  return {
    price: Number((priceIn(market) * (1 + back * 0.004 + (back && (mood - 0.5) * 0.02))).toFixed(3)),
    newHouseCount: Math.round((60 + mood * 90) * size),
    viewCount: Math.round((2_400 + mood * 3_100) * size),
    newUserCount: Math.round((140 + mood * 220) * size),
  }
}

const monthsOf = (ask: Ask) => {
  const last = dayjs(ask.text('end') || undefined).startOf('month')
  const first = dayjs(ask.text('start') || last.subtract(1, 'year')).startOf('month')
  return Array.from({ length: Math.min(60, last.diff(first, 'month') + 1) }, (_, at) => first.add(at, 'month'))
}
const marketOf = (ask: Ask): Market => ({ region: ask.text('region', '厦门市'), fresh: ask.number('type') === 1 })

answer(news.roomStatistics, (ask) => {
  const month = dayjs().startOf('month')
  const at = (back: number) => monthOf(marketOf(ask), month.subtract(back, 'month'))
  const { price, ...counts } = at(0)
  return ok({
    ...counts,
    currentMothAveragePrice: price,
    averagePriceRate: price / at(1).price - 1,
    averagePriceRateYear: price / at(12).price - 1,
  })
})
answer(news.roomAverageStatistics, (ask) => ok(monthsOf(ask).map((month) => monthOf(marketOf(ask), month).price)))
answer(news.roomLineStatistics, (ask) =>
  ok(
    monthsOf(ask).map((month) => {
      const { price: _, ...counts } = monthOf(marketOf(ask), month)
      return counts
    }),
  ),
)
