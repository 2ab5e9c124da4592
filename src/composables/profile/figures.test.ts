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
