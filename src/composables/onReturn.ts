import { onHide, onShow } from '@/platform/pages'

/** Runs whenever the reader comes back to the page. */
export function onReturn(run: () => unknown): void {
  let left = false
  onHide(() => (left = true))
  onShow(() => left && void run())
}
