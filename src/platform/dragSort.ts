/** Reordering by dragging. The library is fetched with the first list. */
import { fetchCode } from './late'

const HOLD = 250

/**
 * Lets the children of `list` be dragged: by their `handle` or with a mouse at once, elsewhere by a finger that rests
 * first, so that the page still scrolls. They are put back before `dropped` hears of it: their owner draws the new order.
 */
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
