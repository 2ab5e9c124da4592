/** What a home is worth by its community's average price. The differences between the months are made up. */
import type { Valuation } from '../../src/model/valuation'
import type { Estate } from './projectTypes'

const round = (value: number) => Number(value.toFixed(2))

export function valuate(estate: Estate, rooms: number, area: number): Valuation {
  // Small homes cost a little more a m².
  const unit = (Number(estate.DJ) / 10_000) * (1 + (3 - Math.min(5, Math.max(1, rooms))) * 0.015)
  const year_data = Array.from({ length: 12 }, (_, month) => round(unit * (1 + Math.sin(month * 0.8 + estate.id) / 40)))
  const month = new Date().getMonth()
  const [now, last] = [year_data[month]!, year_data.at(month - 1)!]
  return {
    projectInfo: { LPMC: estate.LPMC },
    area_price_array: {
      price: round(now * area),
      lastPrice: round(last * area),
      lastAveragePrice: last,
      total_num: 6 + (estate.id % 17),
    },
    year_data,
  }
}
