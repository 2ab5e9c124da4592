import { onMounted } from 'vue'
import { markAsEdited } from '@/platform/entered'
import { pageRecord, push, usePage, type PagePath, type Target } from '@/platform/pages'

const eventsOf = <T>(take: (data: T) => void) => {
  const hear = ({ data }: { data: T }) => take(data)
  return { onGetSelectedData: hear, acceptDataFromOpenedPage: hear }
}

/** Opens a page that returns a result, which `take` gets. */
export const openForResult = <T>(target: Target, take: (data: T) => void): Promise<boolean> =>
  push(target, { events: eventsOf(take) })

/** Returns a function that opens the picker page `target` and passes it `data`, such as the current choice. `take` gets
 *  what the user picks there, even if the app is reloaded in between. */
export function usePicker<T>(target: Extract<Target, string>, take: (data: T) => void) {
  const page = usePage()
  const { above } = page
  const choose = (data: T) => {
    markAsEdited(page)
    take(data)
  }
  if (above && above.record === pageRecord(target))
    onMounted(() => Object.entries(eventsOf(choose)).forEach(([name, hear]) => above.channel.on(name, hear)))
  return (data?: T) => openForResult({ path: target as PagePath, query: { data } }, choose)
}

/** Returns a function that closes this page, and then passes a result to the page below. */
export function useReturnResult(): (data?: object) => Promise<void> {
  const { back, channel } = usePage()
  return async (data = {}) => {
    const tell = () => channel.emit('onGetSelectedData', { data })
    // The page below gets the result even if the user has already closed this page.
    if (!(await back(1, { success: tell }))) tell()
  }
}
