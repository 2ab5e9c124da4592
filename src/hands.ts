/** What makes taps and typing right: small, and needed before the first of them. */
export { tidyFields } from '@/composables/fields'
export { followFocus } from '@/platform/focus'
export { ignoreStrayTaps } from '@/platform/taps'
