import { QUIET } from '@/api/client'
import { secondRoomOperate } from '@/api/room'
import { useLazyPopup } from '@/composables/lazyPopup'
import type { PropertyBar } from '@/model/property'
import { sharedProperty } from '@/model/share'
import { ShowToast } from '@/platform/dialogs'
import type HouseShare from './HouseShare.vue'

/** Returns the share sheet of a listing or a project, and the function that opens it. The template must give the sheet
 *  the ref "share". */
export function usePropertyShare() {
  const [Sheet, ready] = useLazyPopup<InstanceType<typeof HouseShare>>('share', () => import('./HouseShare.vue'))

  async function open({ type, id, uuid, name: title, cover }: PropertyBar) {
    // Counts the share.
    if (type !== 'project') secondRoomOperate({ id, type: 'zhuanfa' }, QUIET).catch(() => ShowToast('数据有误'))
    const sheet = await ready()
    sheet?.clickShare({ shareLabel: sharedProperty[type], id: uuid, title, cover })
  }

  return [Sheet, open] as const
}
