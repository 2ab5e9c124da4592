/** Popups, viewers and choosers that are open. The system's back closes the topmost of them before it closes a page. */
import { inject, onScopeDispose, shallowReactive, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import type { PageInstance } from './page'

export const pageKey: InjectionKey<PageInstance> = Symbol('page')

interface Overlay {
  close(): void
  /** The page that the overlay belongs to. An overlay without one lies above all pages. */
  page?: PageInstance
}
export const openOverlays: Overlay[] = shallowReactive([])

/** Returns the function that removes the overlay. */
export function addOverlay(close: () => void, page?: PageInstance): () => void {
  const overlay = { close, page }
  openOverlays.push(overlay)
  if (page) page.moves++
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
      closed = now ? addOverlay(close, page) : () => {}
    },
    { immediate: true },
  )
  onScopeDispose(() => closed())
}

/** Lets the system's back close a popup that covers its whole page. Returns the page's element to which the popup must
 *  be teleported. Within a row of a list the popup would be cut off, and in the document's body it would also cover
 *  pages opened later. */
export function usePlaceOverPage(show: Ref<boolean>) {
  useBackClose(show)
  const page = inject(pageKey, undefined)
  // Set only once: moving the popup would create it anew.
  const place = shallowRef<Element>()
  watch(show, (now) => now && (place.value ??= page?.body?.parentElement ?? undefined), { immediate: true })
  return place
}

/** Closes the topmost overlay that belongs to the page on top or to the whole app. Popups on the pages below stay
 *  open. */
export function closeTopOverlay(top: PageInstance): boolean {
  const at = openOverlays.findLastIndex(({ page }) => !page || page === top)
  const [overlay] = at < 0 ? [] : openOverlays.splice(at, 1)
  overlay?.close()
  return overlay !== undefined
}
