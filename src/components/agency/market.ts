/** The housing market of a city or a district: menus, figures, and two charts over thirteen months. */
import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { roomAverageStatistics, roomLineStatistics, roomStatistics } from '@/api/news'
import { getProvince } from '@/api/public'
import type { ChartData } from '@/components/chart/chartData'
import { useLoad, type Load } from '@/composables/load'
import { useRestoredState } from '@/composables/view'
import type { Id } from '@/model/answer'
import { trimTrailingZeros } from '@/model/houseFacts'
import { currentCity } from '@/platform/places'
import { clock } from '@/utils/clock'

export interface MarketOption {
  name: string
  value: Id
}

export interface MarketMenu {
  name: string
  options: readonly MarketOption[]
  chosen?: MarketOption
  emptyText?: string
  choose(option: MarketOption): void
}

const firstCity = { name: '厦门市', value: 350200 }
const kinds = [
  { name: '二手房', value: 0 },
  { name: '新房', value: 1 },
]
const demand = { 新增房源: 'newHouseCount', 新增阅读数: 'viewCount', 新增客人数: 'newUserCount' } as const

const regionsOf = async (params: { level: 2 } | { id: Id }): Promise<MarketOption[]> =>
  (await getProvince({ params })).data.map(({ title, id }) => ({ name: title, value: id }))

export function useMarket() {
  const chosen = shallowReactive<{ city: MarketOption; district?: MarketOption; kind?: MarketOption }>({
    city: firstCity,
  })
  useRestoredState('market', chosen)
  const setCity = (city: MarketOption) => Object.assign(chosen, { city, district: undefined })

  const cities = useLoad(() => regionsOf({ level: 2 }), { lazy: true })
  const listed = cities.reload()
  const districts = useLoad(() => regionsOf({ id: chosen.city.value }), { failureText: '该城市未开通服务' })
  watch(
    () => chosen.city.value,
    () => districts.reload({ clear: true }),
  )

  const unlisted = shallowRef<MarketOption[]>([])
  async function locate() {
    const { name, code } = await currentCity()
    await listed
    if (!name) return
    const listedCity = cities.data.value?.find((city) => city.name === name)
    if (!listedCity) unlisted.value = [{ name, value: code }]
    if (chosen.city === firstCity && !chosen.district) setCity(listedCity ?? unlisted.value[0]!)
  }
  locate().catch(() => {})

  const empty = ({ state }: Load<unknown>, text?: string) => (state.value === 'loading' ? '加载中' : text)
  const menus = computed((): MarketMenu[] => [
    {
      name: '城市',
      options: [...(cities.data.value ?? []), ...unlisted.value],
      chosen: chosen.city,
      emptyText: empty(cities),
      choose: setCity,
    },
    {
      name: '城区',
      options: districts.data.value ?? [],
      chosen: chosen.district,
      emptyText: empty(districts, '未查询到相关城市下城区'),
      choose: (district) => (chosen.district = district),
    },
    { name: '房源类型', options: kinds, chosen: chosen.kind, choose: (kind) => (chosen.kind = kind) },
  ])

  const months = Array.from({ length: 13 }, (_, at) => clock().subtract(12 - at, 'month'))
  const categories = months.map((month) => month.format('YY/MM'))
  const period = { start: months[0]!.format('YYYY-MM'), end: months[12]!.format('YYYY-MM') }
  const market = () => ({
    region: [chosen.city.name, chosen.district?.name].filter(Boolean).join('-'),
    type: chosen.kind?.value,
  })

  const figures = useLoad(async () => (await roomStatistics(market())).data)
  const prices = useLoad<ChartData>(async () => {
    const { data } = await roomAverageStatistics({ ...market(), ...period })
    return { categories, series: [{ name: '房源均价', data: data.map((price) => trimTrailingZeros(Number(price))) }] }
  })
  const supply = useLoad<ChartData>(async () => {
    const { data } = await roomLineStatistics({ ...market(), ...period })
    return {
      categories,
      series: Object.entries(demand).map(([name, count]) => ({ name, data: data.map((month) => month[count]) })),
    }
  })
  watch(
    () => JSON.stringify(market()),
    () => Promise.all([figures, prices, supply].map((load) => load.reload({ clear: true }))),
  )

  return { menus, figures, charts: { 均价指数: prices, 供需指数: supply } }
}

/** A change as a percentage, without the "%". It is never negative, since an arrow shows the direction. */
export const formatRatio = (fraction = 0): string => trimTrailingZeros(Math.abs(fraction) * 100)
