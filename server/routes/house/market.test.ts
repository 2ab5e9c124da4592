import { expect, it } from 'vitest'
import * as news from '../../../src/api/news'
import { as } from '../../as'

it('compares this month’s price with last month’s and last year’s, for the chosen homes', async () => {
  const current = new Set<number>()
  for (const region of ['厦门市', '福州市'])
    for (const type of [0, 1]) {
      const prices = (await as(0)(news.roomAverageStatistics, { region, type } as never)).body.data as number[]
      const { data } = (await as(0)(news.roomStatistics, { region, type } as never)).body
      const now = prices.at(-1)!
      expect(prices).toHaveLength(13)
      expect(data.currentMothAveragePrice).toBe(now)
      expect(data.averagePriceRate).toBeCloseTo((now - prices.at(-2)!) / prices.at(-2)!, 9)
      expect(data.averagePriceRateYear).toBeCloseTo((now - prices[0]!) / prices[0]!, 9)
      current.add(now)
    }
  expect(current.size).toBe(4)
})
