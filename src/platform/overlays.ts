/** What lies over the page on top: the system's back closes it before it closes the page. */
import { inject, onScopeDispose, shallowReactive, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import type { PageInstance } from './page'

export const pageKey: InjectionKey<PageInstance> = Symbol('page')

interface Overlay {
  close(): void
  /** Absent: it lies above all pages. */
  page?: PageInstance
}
export const openOverlays: Overlay[] = shallowReactive([])

/** Returns the call that takes the overlay off the list again. */
export function overlayOpened(close: () => void, page?: PageInstance): () => void {
  const overlay = { close, page }
  openOverlays.push(overlay)
  if (page) page.turns++
  return () => {
    const at = openOverlays.indexOf(overlay)
    if (at >= 0) openOverlays.splice(at, 1)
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

/** The same for a popup that lies over its whole page: the rows of a long list would cut it off, and in the document
 *  it would also lie over further pages. Returns its place. */
export function usePlaceOverPage(show: Ref<boolean>) {
  useBackClose(show)
  const page = inject(pageKey, undefined)
  // It stays where it first opened: moved, it would start anew.
  const place = shallowRef<Element>()
  watch(show, (now) => now && (place.value ??= page?.body?.parentElement ?? undefined), { immediate: true })
  return place
}

/** A popup left open on a page below waits there. */
export function closeTopOverlay(top: PageInstance): boolean {
  const at = openOverlays.findLastIndex(({ page }) => !page || page === top)
  const [overlay] = at < 0 ? [] : openOverlays.splice(at, 1)
  overlay?.close()
  return overlay !== undefined
}
