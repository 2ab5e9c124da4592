import { expect, it } from 'vitest'
import type { WorkStatistics } from '@/model/creator'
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
