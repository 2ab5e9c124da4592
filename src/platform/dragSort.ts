/** Reordering of lists by dragging. */
import { fetchCode } from './late'

/** How long a finger must rest on a row before it can drag the row, in ms. If the finger moves earlier, the page
 *  scrolls. On the row's handle, dragging starts at once. */
const HOLD = 250

/** Puts the dragged element back in its old place before it calls `dropped`: the caller renders the new order. */
export async function dragSort(list: HTMLElement, handle: string, dropped: (from: number, to: number) => void) {
  const { default: Sortable } = await fetchCode(() => import('sortablejs'))
  let next: Node | null = null
  const sortable = Sortable.create(list, {
    animation: 150,
    forceFallback: true,
    fallbackTolerance: 3,
    delayOnTouchOnly: true,
    filter: 'button',
    preventOnFilter: false,
    onChoose: ({ item }) => (next = item.nextSibling),
    onChange: () => navigator.vibrate?.(10),
    onEnd({ item, oldIndex = 0, newIndex = oldIndex }) {
      list.insertBefore(item, next)
      if (oldIndex !== newIndex) dropped(oldIndex, newIndex)
    },
  })
  const chooseDelay = ({ target }: Event) => sortable.option('delay', (target as Element).closest(handle) ? 0 : HOLD)
  list.addEventListener('pointerdown', chooseDelay, { capture: true })
  return () => sortable.destroy()
}
