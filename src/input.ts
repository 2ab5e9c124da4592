/** Listeners for taps, keys, focus and typed text in the whole app. This file is loaded separately, so that it doesn't
 *  delay the app's start. */
import { tidyFields } from '@/composables/fields'
import { setUpFocus } from '@/platform/focus'
import { setUpKeys } from '@/platform/keys'
import { ignoreStrayTaps } from '@/platform/taps'

/** `tap` is the last one from before this file had loaded. */
export function setUpInput(tap?: MouseEvent): void {
  setUpFocus(tap)
  setUpKeys()
  ignoreStrayTaps(tap)
  tidyFields()
}
