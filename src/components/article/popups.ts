/** The popups of reading pages, fetched when they are needed first. */
import { useLazyPopup } from '@/composables/lazyPopup'

type ShareSheet = InstanceType<(typeof import('@/components/share/index.vue'))['default']>

export const useShareSheet = () => useLazyPopup<ShareSheet>('sheet', () => import('@/components/share/index.vue'))
export const usePayPopup = () => useLazyPopup<{ payment(): void }>('payCom', () => import('@/components/pay/index.vue'))
