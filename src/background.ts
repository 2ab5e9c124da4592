/** Tasks that run beside the pages, such as the chat connection. `appHooks.ts` loads this file 1.5 s after the start,
 *  so that it doesn't delay the first screen. */
export { setHourlyCheck } from '@/composables/account/curfew'
export { copyInfoDispose } from '@/composables/account/invitation'
export { resumeChats } from '@/composables/chat/resume'
export { hearPushes } from '@/composables/pushes'
export { useSocket } from '@/store/socket'
