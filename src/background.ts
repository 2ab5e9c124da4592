/** What runs beside the pages. `appHooks.ts` loads it 1.5 s after the start. */
export { setHourlyCheck } from '@/composables/account/curfew'
export { copyInfoDispose } from '@/composables/account/invitation'
export { resumeChats } from '@/composables/chat/resume'
export { hearPushes } from '@/composables/pushes'
export { useSocket } from '@/store/socket'
