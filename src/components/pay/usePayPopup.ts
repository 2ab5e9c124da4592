/** The payment popup, loaded on first use. Guests are sent to the login instead. */
import { useLazyPopup } from '@/composables/lazyPopup'
import { Viflogin } from '@/store/login'

/** The component, to be rendered with the ref "payCom", and the function that opens it. */
export function usePayPopup() {
  const [PayCom, ready] = useLazyPopup<{ payment(): void }>('payCom', () => import('@/components/pay/PayPopup.vue'))
  async function pay() {
    if (Viflogin()) (await ready())?.payment()
  }
  return [PayCom, pay] as const
}
