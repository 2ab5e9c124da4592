/** Collecting and liking a listing or a project. The record changes at once, and goes back on a refusal. */
import { projectNewOperate, secondRoomOperate } from '@/api/room'
import { atOnce, change } from '@/composables/action'
import type { PropertyBar } from '@/model/property'
import { ShowSuccessToast, ShowToast, Viflogin } from '@/utils/common'
import { isOn, toNum } from '@/utils/flags'

export const marks = {
  collect: { flag: 'is_flow', count: 'collection_number' },
  like: { flag: 'is_like', count: 'like_count' },
} as const

export async function toggleMark(
  item: PropertyBar,
  action: keyof typeof marks,
  tell: (on: boolean) => void = () => ShowSuccessToast('操作成功'),
) {
  if (!Viflogin()) return
  const { flag, count } = marks[action]
  const on = !isOn(item[flag])
  const type = on ? action : (`un${action}` as const)
  const accepted = await atOnce(
    `${action} ${item.type} ${item.id}`,
    () => change(item, { [flag]: on, [count]: Math.max(0, toNum(item[count]) + (on ? 1 : -1)) }),
    () =>
      item.type === 'project' ? projectNewOperate({ id: item.uuid, type }) : secondRoomOperate({ id: item.id, type }),
  )
  if (accepted) tell(on)
  else if (accepted === false) ShowToast('数据有误')
}
