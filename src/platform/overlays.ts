/** What the system's back closes instead of the page, such as popups and viewers. */
import { inject, onScopeDispose, shallowReactive, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import type { PageInstance } from './page'

export const pageKey: InjectionKey<PageInstance> = Symbol('page')

interface Overlay {
  close(): void
  /** An overlay without a page lies above all pages. */
  page?: PageInstance
}
export const openOverlays: Overlay[] = shallowReactive([])

export function addOverlay(close: () => void, page?: PageInstance): () => void {
  const overlay = { close, page }
  openOverlays.push(overlay)
  if (page) page.moves++
  return () => {
    const at = openOverlays.indexOf(overlay)
    if (at >= 0) openOverlays.splice(at, 1)
  }
}

/** Lets the system's back set `show` to false instead of closing the page. */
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

/** Lets the phone's back button or back gesture close the popup. Returns the page's element, to which the popup must be
 *  teleported: in the document's body it would also cover pages that are opened later. */
export function usePlaceOverPage(show: Ref<boolean>) {
  useBackClose(show)
  const page = inject(pageKey, undefined)
  // Set only once: moving the popup would create it anew.
  const place = shallowRef<Element>()
  watch(show, (now) => now && (place.value ??= page?.body?.parentElement ?? undefined), { immediate: true })
  return place
}

export function closeTopOverlay(top: PageInstance): boolean {
  const at = openOverlays.findLastIndex(({ page }) => !page || page === top)
  const [overlay] = at < 0 ? [] : openOverlays.splice(at, 1)
  overlay?.close()
  return overlay !== undefined
}
