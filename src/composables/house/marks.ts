/** Collects and likes of a listing or a project, as optimistic updates. */
import { projectNewOperate, secondRoomOperate } from '@/api/room'
import { toggleFlag } from '@/composables/action'
import type { PropertyBar } from '@/model/property'
import { bus, useBus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'
import { sameId } from '@/utils/sameId'

export const marks = {
  collect: { flag: 'is_flow', count: 'collection_number' },
  like: { flag: 'is_like', count: 'like_count' },
} as const

export const useMarkUpdates = (shown: () => PropertyBar | undefined) =>
  useBus('propertyMarked', ({ type, id, ...marked }: Pick<PropertyBar, 'type' | 'id'> & Partial<PropertyBar>) => {
    const bar = shown()
    if (bar?.type === type && sameId(bar.id, id)) Object.assign(bar, marked)
  })

export async function toggleMark(item: PropertyBar, action: keyof typeof marks, tell?: (on: boolean) => void) {
  if (!Viflogin()) return
  const { say } = currentPage()!
  const accepted = await toggleFlag(`${action} ${item.type} ${item.id}`, [item], marks[action], (on) => {
    const type = on ? action : (`un${action}` as const)
    return item.type === 'project'
      ? projectNewOperate({ id: item.uuid, type })
      : secondRoomOperate({ id: item.id, type })
  })
  const { flag, count } = marks[action]
  if (accepted) bus.emit('propertyMarked', { type: item.type, id: item.id, [flag]: item[flag], [count]: item[count] })
  if (accepted && tell) tell(isOn(item[flag]))
  else if (accepted) say('操作成功', 'success')
  else if (accepted === false) ShowToast('数据有误')
}
