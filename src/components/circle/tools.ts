/** Strips that lead to a circle's columns, clock-in challenges and homework. */
import IconClock from '~icons/tabler/calendar-check'
import IconColumn from '~icons/tabler/list-details'
import IconHomework from '~icons/tabler/notebook'
import type { Id } from '@/model/answer'
import { push, type PagePath } from '@/platform/pages'
import type { Strip } from './CircleStrip.vue'

const opening = (path: PagePath, id: Id) => () => push({ path, query: { id } })

export const columnStrip = (id: Id, title?: string): Strip => ({
  icon: IconColumn,
  title: title || '点击设置有吸引力的专栏标题',
  run: opening('/pages/circle/specialSet', id),
})
export const clockStrip = (id: Id, title = '打卡挑战'): Strip => ({
  icon: IconClock,
  title,
  action: '去打卡',
  run: opening('/pages/circle/setUp/cadr', id),
})
export const homeworkStrip = (id: Id, title = '作业题目'): Strip => ({
  icon: IconHomework,
  title,
  action: '写作业',
  run: opening('/pages/circle/setUp/open', id),
})
