/** Shows a component, such as a chooser or a viewer, above all pages and waits for its answer. */
import { markRaw, shallowReactive, type Component } from 'vue'
import { closeTopDialog } from './dialogs'
import { cancelled } from './failure'
import { fetchCode } from './late'
import { addOverlay } from './overlays'
import { currentPage } from './pages'

interface View {
  id: number
  component: Component
  props: object
  settle(answer: unknown): void
  cancel(): void
}

export const openScreens = shallowReactive<View[]>([])
let count = 0

/** Fetches code that a tap needs. Rejects as cancelled if the user has left the page meanwhile. */
export async function codeFor<M>(load: () => Promise<M>, page = currentPage()): Promise<M> {
  const code = await fetchCode(load).finally(page?.showBusy())
  if (page && !page.inUse()) throw cancelled('chooser')
  return code
}

/** Resolves with the answer that the component emits as `settle`. Rejects as cancelled when it emits `cancel`, or
 *  when the user goes back. */
export async function present<A>(load: () => Promise<{ default: Component }>, props: object = {}): Promise<A> {
  const component = markRaw((await codeFor(load)).default)
  return new Promise<A>((resolve, reject) => {
    const id = ++count
    const close = () => {
      closed()
      const at = openScreens.findIndex((view) => view.id === id)
      if (at >= 0) openScreens.splice(at, 1)
    }
    const cancel = () => {
      close()
      reject(cancelled('chooser'))
    }
    const closed = addOverlay(cancel)
    openScreens.push({
      id,
      component,
      props,
      cancel,
      settle(answer) {
        close()
        resolve(answer as A)
      },
    })
  })
}

/** Closes all choosers and viewers, and the topmost dialog. Call this before a page opens without a tap on the current
 *  one, for example from a push message or the address bar: otherwise they would cover the new page. */
export function closeAllScreens(): void {
  closeTopDialog()
  for (const view of Array.from(openScreens)) view.cancel()
}

/** Returns the answer that a test has set in advance, as in `window.quorviAnswers = { pay: 'success' }`. */
export const presetAnswer = (kind: string): unknown =>
  (globalThis as { quorviAnswers?: Record<string, unknown> }).quorviAnswers?.[kind]
