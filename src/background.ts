/** What runs beside the pages. It loads after the first screen. */
export { setHourlyCheck } from '@/composables/account/curfew'
export { copyInfoDispose } from '@/composables/account/invitation'
export { resumeChats } from '@/composables/chat/resume'
export { hearPushes } from '@/composables/pushes'
export { useSocket } from '@/store/socket'
