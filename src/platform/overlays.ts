/** What lies over the page on top: the system's back closes it before it closes the page. */
import { onScopeDispose, watch, type Ref } from 'vue'

const open: (() => void)[] = []

/** Returns the call that takes the overlay off the list again. */
export function overlayOpened(close: () => void): () => void {
  open.push(close)
  return () => {
    const at = open.lastIndexOf(close)
    if (at >= 0) open.splice(at, 1)
  }
}

/** Lets the system's back close a popup of the calling page. */
export function useBackClose(show: Ref<boolean>): void {
  let closed = () => {}
  const close = () => void (show.value = false)
  watch(
    show,
    (now) => {
      closed()
      closed = now ? overlayOpened(close) : () => {}
    },
    { immediate: true },
  )
  onScopeDispose(() => closed())
}

export function closeTopOverlay(): boolean {
  const close = open.pop()
  close?.()
  return close !== undefined
}
