// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { pageKey, type PageInstance } from '@/platform/pages'
import { useMarket } from './market'

vi.mock('@/api/news', () => ({
  roomStatistics: async () => ({ data: {} }),
  roomAverageStatistics: async () => ({ data: ['5.10', '5.25'] }),
  roomLineStatistics: async () => ({ data: [{ newHouseCount: 1, viewCount: 2, newUserCount: 3 }] }),
}))
vi.mock('@/api/public', () => ({ getProvince: async () => ({ data: [] }) }))
vi.mock('@/platform/places', () => ({ currentCity: async () => ({}) }))

it('draws the prices, and each count of supply and demand under its own name', async () => {
  let charts: ReturnType<typeof useMarket>['charts']
  const app = createApp({ setup: () => (({ charts } = useMarket()), () => null) })
  app.provide(pageKey, { hooks: {}, views: new Map(), lastViews: {} } as unknown as PageInstance)
  app.mount(document.createElement('div'))
  const series = () => Object.values(charts).map(({ data }) => data.value?.series)
  await vi.waitFor(() =>
    expect(series()).toEqual([
      [{ name: '房源均价', data: ['5.10', '5.25'] }],
      [
        { name: '新增房源', data: [1] },
        { name: '新增阅读数', data: [2] },
        { name: '新增客人数', data: [3] },
      ],
    ]),
  )
  app.unmount()
})
