/** Reordering of lists by dragging. */
import { fetchCode } from './late'

/** In ms. Outside the handle a finger has to rest for this long before it drags, so that the page still scrolls. */
const HOLD = 250

/** Before `dropped` is called the elements return to their old places: the caller renders the new order. */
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
