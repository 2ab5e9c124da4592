/** Listeners that correct taps, keys and typed text in the whole app. They load first, to be there before the first
 *  tap. */
export { tidyFields } from '@/composables/fields'
export { setUpFocus } from '@/platform/focus'
export { setUpKeys } from '@/platform/keys'
export { ignoreStrayTaps } from '@/platform/taps'
