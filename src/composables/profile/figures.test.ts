import { expect, it } from 'vitest'
import type { WorkStatistics } from '@/model/creator'
import { chartsOf } from './assistant'
import { trendOf } from './charts'
import { workCards } from './figures'

const shown = (work: WorkStatistics, label: string) =>
  workCards(work)
    .flatMap(({ groups }) => groups.flat())
    .find((figure) => figure.label === label)!.value

it.each<[WorkStatistics, string, string | number]>([
  [{ pv_number: 3, show_number: 9 }, '点击率', '33.33%'],
  [{ pv_number: 3, show_number: 9, DJL: '待更新' }, '点击率', '待更新'],
  [{ pv_number: 8, comment_number: 1, like_number: 1, share_number: 1, collection_number: 1 }, '互动率', '50%'],
  [{ pv_number: 0, like_number: 4 }, '互动率', '0%'],
  [{ add_fans_number: 2, sub_fans_number: 5 }, '净增粉丝数', -3],
  [{ add_fans_number: 2, sub_fans_number: '待更新' }, '净增粉丝数', '待更新'],
  [{ pv_number: 10, add_fans_number: '待更新' }, '阅读转粉率', '待更新'],
])('derives from %o its %s', (work, label, value) => expect(shown(work, label)).toBe(value))

it('shows each figure of a work under its own label', () => {
  const labels = '展现量 阅读量 粉丝展现量 粉丝阅读量 增粉数 掉粉数 评论量 点赞量 转发量 收藏量 赞赏量 付费量'.split(
    ' ',
  )
  const names = 'show pv fans_show fans_pv add_fans sub_fans comment like share collection reward pay'.split(' ')
  const work: WorkStatistics = Object.fromEntries(names.map((name, at) => [`${name}_number`, at]))
  expect(labels.map((label) => shown(work, label))).toEqual(names.map((_, at) => at))
})

it('draws each line from its own figures, and the latest days of a shorter span', () => {
  const days = [1, 2, 3].map((day) => ({ title: `2027-05-0${day}`, rose: day, lose: day * 10, sum: day * 100 }))
  expect(trendOf(days, { lose: '掉粉数', rose: '涨粉数' })).toEqual({
    categories: ['05-01', '05-02', '05-03'],
    series: [
      { name: '掉粉数', data: [10, 20, 30] },
      { name: '涨粉数', data: [1, 2, 3] },
    ],
  })
  const groups = { XGFB: 1, NLFB: 2, DYFB: 3 }
  const lists = Object.entries(groups).map(([field, sum]) => [field, [{ title: field, sum }]])
  const [trend, ...others] = chartsOf({ LLFX: days, ...Object.fromEntries(lists) }, 2)
  expect(trend.data.categories).toEqual(['05-02', '05-03'])
  expect(others.map(({ title, data }) => [title, JSON.stringify(data).match(/[A-Z]{4}/)?.[0]])).toEqual([
    ['性别分布', 'XGFB'],
    ['年龄分布', 'NLFB'],
    ['地域分布', 'DYFB'],
  ])
})
