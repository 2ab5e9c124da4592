/** The share and the pay sheet, fetched when they are needed first. A guest is led to the login instead. */
import { useLazyPopup } from '@/composables/lazyPopup'
import { Viflogin } from '@/utils/common'

type ShareSheet = InstanceType<(typeof import('@/components/share/index.vue'))['default']>

/** The sheet, which bears the ref "sheet", and what opens it. */
export function useShareSheet() {
  const [Share, ready] = useLazyPopup<ShareSheet>('sheet', () => import('@/components/share/index.vue'))
  async function share(...what: Parameters<ShareSheet['clickShare']>) {
    if (Viflogin()) (await ready()).clickShare(...what)
  }
  return [Share, share] as const
}

/** The sheet, which bears the ref "payCom", and what opens it. */
export function usePayPopup() {
  const [PayCom, ready] = useLazyPopup<{ payment(): void }>('payCom', () => import('@/components/pay/index.vue'))
  async function pay() {
    if (Viflogin()) (await ready()).payment()
  }
  return [PayCom, pay] as const
}
