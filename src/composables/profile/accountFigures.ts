/** The figures on the three tabs of the page 全部数据: works, fans and income. */
import type { Dayjs } from 'dayjs'
import { ref, watch, type Ref } from 'vue'
import * as api from '@/api/news'
import { useLoad } from '@/composables/load'
import { onShow } from '@/platform/pages'
import { failureText } from '@/utils/answers'
import { clock } from '@/utils/clock'
import { ShowToast } from '@/platform/dialogs'
import { barsOf, sharesOf, trendOf } from './charts'
import { SHOWN_TIP, type Figure } from './figures'

export interface DayRange {
  s_date: string
  e_date: string
}

export const asDay = (day: Dayjs) => day.format('YYYY-MM-DD')
const lastDays = (count: number): DayRange => ({
  s_date: asDay(clock().subtract(count, 'day')),
  e_date: asDay(clock()),
})

/** The entries of the range menu. The last one opens the calendar. */
export const ranges = [{ text: '近7天', days: 7 }, { text: '近30天', days: 30 }, { text: '自定义时间' }]

/** Loads a part of the figures. A toast reports a failure, because after a failed reload the page still shows the old
 *  figures. */
const usePart = <T>(fetch: () => Promise<T>) =>
  useLoad(
    () =>
      fetch().catch((failure) => {
        if (failureText(failure)) ShowToast(failureText(failure))
        throw failure
      }),
    { lazy: true },
  )

function useWorks(days: Ref<DayRange>, kind: Ref<number>) {
  const ofKind = () => (kind.value < 0 ? {} : { news_type: kind.value })
  const core = usePart(async () => {
    const { data } = await api.worksCenterData({ params: ofKind() })
    const figures: Figure[] = [
      { label: '昨日展现量', value: data?.show, tip: SHOWN_TIP },
      { label: '昨日阅读(播放)量', value: data?.preview },
      { label: '粉丝展现量', value: data?.fans_show },
      { label: '昨日点赞量', value: data?.like },
      { label: '粉丝阅读(播放)量', value: data?.fans_preview },
      { label: '昨日评论量', value: data?.comment },
    ]
    return { figures }
  })
  const trend = usePart(async () => {
    const { data } = await api.worksCenterChartsData({ params: { ...ofKind(), ...days.value } })
    const lines = { fans_show: '粉丝展现量', fans_preview: '粉丝阅读(播放)量', show: '展现量', preview: '阅读(播放)量' }
    return { chart: trendOf(data ?? [], lines) }
  })
  return { core, trend, trendTitle: '流量趋势' }
}

function useFans(days: Ref<DayRange>) {
  const core = usePart(async () => {
    const { data } = await api.fansCenterData({ params: days.value })
    const figures: Figure[] = [
      { label: '昨日粉丝变化数', value: data?.rose_lose, note: `涨粉 ${data?.rose ?? 0} | 掉粉${data?.lose ?? 0}` },
      { label: '昨日总粉丝数', value: data?.sum },
      { label: '昨日活跃粉丝数', value: data?.active },
      { label: '昨日活跃粉丝占比', value: data?.active_sum },
    ]
    return { figures }
  })
  const features = usePart(async () => {
    const { sex = [], age = [], region = [] } = (await api.fansCenterFeature({ params: days.value })).data ?? {}
    const places = region.map((entry, at) => (at ? entry : { ...entry, title: entry.title.split('-')[0]! }))
    return [
      { title: '性别分布', type: 'ring', data: sharesOf(sex) },
      { title: '年龄分布', type: 'column', data: barsOf(age, '年龄') },
      { title: '地域分布', type: 'bar', data: barsOf(places, '地区') },
    ] as const
  })
  const trend = usePart(async () => {
    const { data } = await api.fansCenterChartsData({ params: days.value })
    void features.reload()
    const lines = { sum: '总粉丝数', rose_lose: '粉丝变化数', rose: '涨粉数', lose: '掉粉数', active: '活跃粉丝数' }
    return { chart: trendOf(data ?? [], lines) }
  })
  return { core, trend, trendTitle: '流量趋势', features }
}

function useIncome(days: Ref<DayRange>) {
  const both = usePart(async () => {
    const { data } = await api.incomeCenterData({ params: days.value })
    const tip = '包含赞赏及付费收益'
    const figures: Figure[] = [
      { label: '昨日收益', value: data?.yesterday, tip },
      { label: '累计收益', value: data?.sum, tip },
    ]
    return { figures, chart: trendOf(data?.map_data ?? [], { price: '收益' }) }
  })
  return { core: both, trend: both, trendTitle: '收益趋势' }
}

type Tab = ReturnType<typeof useWorks> & Partial<ReturnType<typeof useFans>>

export function useAccountFigures(firstTab: number) {
  const tab = ref(firstTab)
  /** The kind of works that are counted; -1 for all. */
  const kind = ref(-1)
  const range = ref(0)
  const days = ref(lastDays(7))
  const tabs: Tab[] = [useWorks(days, kind), useFans(days), useIncome(days)]

  function loadWhole(chosen: DayRange) {
    days.value = chosen
    const { core, trend } = tabs[tab.value]!
    for (const part of new Set([core, trend])) void part.reload()
  }
  function restart() {
    range.value = 0
    loadWhole(lastDays(7))
  }
  onShow(restart)
  watch([tab, kind], restart)

  function chooseRange(entry: number) {
    range.value = entry
    const count = ranges[entry]?.days
    if (!count) return
    days.value = lastDays(count)
    void tabs[tab.value]!.trend.reload()
  }

  return { tab, tabs, kind, range, days, chooseRange, loadWhole }
}
