/** What both pages 数据助理 show. */
import { computed, ref, watch } from 'vue'
import { getServerData } from '@/api/dataAssistant'
import { useLoad } from '@/composables/load'
import { AGE_BANDS, type AssistantField, type AssistantFigures } from '@/model/creator'
import { barsOf, sharesOf, trendOf } from './charts'
import type { Figure } from './figures'

export type AssistantTab = keyof typeof getServerData
type Kind = Parameters<typeof getServerData.opus>[0]

const labels: Record<'works' | 'fans', [label: string, field: AssistantField][]> = {
  works: [
    ['昨日展现量', 'ZRZXL'],
    ['昨日阅读量/播放量', 'ZRYDL'],
    ['圈友阅读量/播放量', 'FSYDL'],
    ['昨日点赞量', 'ZRDZL'],
    ['昨日评论量', 'ZRPLL'],
  ],
  fans: [
    ['昨日净增粉丝', 'ZRJZFS'],
    ['昨日总粉丝数', 'ZRZFSS'],
    ['昨日活跃粉丝数', 'ZRHYFSS'],
    ['昨日活跃粉丝占比', 'ZRHYFSZB'],
  ],
}

function figuresOf(tab: AssistantTab, data: AssistantFigures): Figure[] {
  return labels[tab === 'opus' ? 'works' : 'fans'].map(([label, field]) => ({
    label: tab === 'circleFriend' ? label.replace('粉丝', '圈友') : label,
    value: data[field],
  }))
}

const nobodyOf = (titles: string[]) => titles.map((title) => ({ title, sum: 0 }))

export const chartsOf = ({ LLFX, XGFB, NLFB, DYFB }: AssistantFigures, days = 30) =>
  [
    { title: '流量趋势', type: 'line', data: trendOf((LLFX ?? []).slice(-days), { sum: '流量' }) },
    { title: '性别分布', type: 'pie', data: sharesOf(XGFB?.length ? XGFB : nobodyOf(['男', '女'])) },
    { title: '年龄分布', type: 'column', data: barsOf(NLFB?.length ? NLFB : nobodyOf(AGE_BANDS), '年龄区间') },
    { title: '地域分布', type: 'bar', data: barsOf(DYFB ?? [], '人数') },
  ] as const

export function useAssistant() {
  const tab = ref<AssistantTab>('opus')
  const kind = ref<NonNullable<Kind>>('')
  const load = useLoad(
    async (): Promise<AssistantFigures> =>
      (await (tab.value === 'opus' ? getServerData.opus(kind.value) : getServerData[tab.value]())).data ?? {},
    { empty: () => false },
  )
  watch([tab, kind], () => load.reload({ clear: true }))
  return { tab, kind, load, figures: computed(() => figuresOf(tab.value, load.data.value ?? {})) }
}
