/** The pay sheet, fetched when it is needed first. A guest is led to the login instead. */
import { useLazyPopup } from '@/composables/lazyPopup'
import { Viflogin } from '@/store/login'

/** The sheet, which bears the ref "payCom", and what opens it. */
export function usePayPopup() {
  const [PayCom, ready] = useLazyPopup<{ payment(): void }>('payCom', () => import('@/components/pay/PayPopup.vue'))
  async function pay() {
    if (Viflogin()) (await ready())?.payment()
  }
  return [PayCom, pay] as const
}
