// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import { roomStatistics } from '@/api/news'
import { pageKey, type PageInstance } from '@/platform/pages'
import { useMarket } from './market'

vi.mock('@/api/news', () => ({
  roomStatistics: vi.fn(async () => ({ data: {} })),
  roomAverageStatistics: async () => ({ data: ['5.10', '5.25'] }),
  roomLineStatistics: async () => ({ data: [{ newHouseCount: 1, viewCount: 2, newUserCount: 3 }] }),
}))
vi.mock('@/api/public', () => ({ getProvince: async () => ({ data: [{ title: '福州市', id: 350100 }] }) }))
vi.mock('@/platform/places', () => ({ currentCity: async () => ({ name: '福州市', code: 350100 }) }))

function openMarket() {
  let market!: ReturnType<typeof useMarket>
  const app = createApp({ setup: () => ((market = useMarket()), () => null) })
  app.provide(pageKey, { hooks: {}, views: new Map(), lastViews: {} } as unknown as PageInstance)
  app.mount(document.createElement('div'))
  return market
}

it('draws the prices, and each count of supply and demand under its own name', async () => {
  const { charts } = openMarket()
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
})

it('starts with the city where the user is, and drops the district with its city', async () => {
  const { menus } = openMarket()
  const asked = (region: string) =>
    vi.waitFor(() => expect(roomStatistics).toHaveBeenLastCalledWith(expect.objectContaining({ region })))
  await asked('福州市')
  menus.value[1]!.choose({ name: '仓山区', value: 350104 })
  await asked('福州市-仓山区')
  menus.value[0]!.choose({ name: '厦门市', value: 350200 })
  await asked('厦门市')
})
