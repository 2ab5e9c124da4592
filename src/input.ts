/** Corrections of taps and typing. They are small, and load before the first tap. */
export { tidyFields } from '@/composables/fields'
export { setUpFocus } from '@/platform/focus'
export { setUpKeys } from '@/platform/keys'
export { ignoreStrayTaps } from '@/platform/taps'
