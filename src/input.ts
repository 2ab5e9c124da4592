/** Listeners for taps, keys, focus and typed text in the whole app. This file is loaded separately, so that it doesn't
 *  delay the app's start. */
export { tidyFields } from '@/composables/fields'
export { setUpFocus } from '@/platform/focus'
export { setUpKeys } from '@/platform/keys'
export { ignoreStrayTaps } from '@/platform/taps'
