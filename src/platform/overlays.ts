/** What lies over the page on top: the system's back closes it before it closes the page. */
import { inject, onScopeDispose, watch, type InjectionKey, type Ref } from 'vue'
import type { PageInstance } from './page'

export const pageKey: InjectionKey<PageInstance> = Symbol('page')

interface Overlay {
  close(): void
  /** Absent: it lies above all pages. */
  page?: PageInstance
}
const open: Overlay[] = []

/** Returns the call that takes the overlay off the list again. */
export function overlayOpened(close: () => void, page?: PageInstance): () => void {
  const overlay = { close, page }
  open.push(overlay)
  return () => {
    const at = open.indexOf(overlay)
    if (at >= 0) open.splice(at, 1)
  }
}

/** Lets the system's back close a popup of the calling page. */
export function useBackClose(show: Ref<boolean>): void {
  const page = inject(pageKey, undefined)
  let closed = () => {}
  const close = () => void (show.value = false)
  watch(
    show,
    (now) => {
      closed()
      closed = now ? overlayOpened(close, page) : () => {}
    },
    { immediate: true },
  )
  onScopeDispose(() => closed())
}

/** A popup left open on a page below waits there. */
export function closeTopOverlay(top: PageInstance): boolean {
  const at = open.findLastIndex(({ page }) => !page || page === top)
  const [overlay] = at < 0 ? [] : open.splice(at, 1)
  overlay?.close()
  return overlay !== undefined
}
