/** Listeners for taps, keys, focus and typed text in the whole app. They load right after the start. */
export { tidyFields } from '@/composables/fields'
export { setUpFocus } from '@/platform/focus'
export { setUpKeys } from '@/platform/keys'
export { ignoreStrayTaps } from '@/platform/taps'
