/** What goes on beside the pages, fetched after what the first screen needs. */
export { setHourlyCheck } from '@/composables/account/curfew'
export { copyInfoDispose } from '@/composables/account/invitation'
export { resumeChats } from '@/composables/chat/resume'
export { hearPushes } from '@/composables/pushes'
export { useSocket } from '@/store/socket'
