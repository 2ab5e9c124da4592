/** Loads and opens the share sheet `ShareMenu`. Guests are sent to the login, unless `guests` is true. */
import { useLazyPopup } from '@/composables/lazyPopup'
import type { Shared } from '@/model/share'
import { Viflogin } from '@/store/login'

type ShareSheet = InstanceType<(typeof import('@/components/share/ShareMenu.vue'))['default']>

/** Returns the share sheet, and the function that opens it. The template must give the sheet the ref "sheet". */
export function useShareSheet({ guests = false } = {}) {
  const [Share, ready] = useLazyPopup<ShareSheet>('sheet', () => import('@/components/share/ShareMenu.vue'))
  async function share(what: Shared) {
    if (guests || Viflogin()) (await ready())?.clickShare(what)
  }
  return [Share, share] as const
}
