/** The share sheet, fetched when it is needed first. A guest is led to the login instead, unless `guests` may share. */
import { useLazyPopup } from '@/composables/lazyPopup'
import type { Shared } from '@/model/share'
import { Viflogin } from '@/store/login'

type ShareSheet = InstanceType<(typeof import('@/components/share/ShareMenu.vue'))['default']>

/** The sheet, which bears the ref "sheet", and what opens it. */
export function useShareSheet({ guests = false } = {}) {
  const [Share, ready] = useLazyPopup<ShareSheet>('sheet', () => import('@/components/share/ShareMenu.vue'))
  async function share(what: Shared) {
    if (guests || Viflogin()) (await ready())?.clickShare(what)
  }
  return [Share, share] as const
}
