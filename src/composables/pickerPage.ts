import { onMounted } from 'vue'
import { pageRecord, push, usePage, type PagePath, type Target } from '@/platform/pages'

const eventsOf = <T>(take: (data: T) => void) => {
  const hear = ({ data }: { data: T }) => take(data)
  return { onGetSelectedData: hear, acceptDataFromOpenedPage: hear }
}

/** Opens a page whose answer arrives after it has gone back. */
export const openForResult = <T>(target: Target, take: (data: T) => void): Promise<boolean> =>
  push(target, { events: eventsOf(take) })

/** The same for a form that hands over the choice so far. When the phone drops the tab meanwhile, the form that is opened
 *  anew on the way back takes the answer. */
export function usePicker<T>(target: Extract<Target, string>, take: (data: T) => void) {
  const { above } = usePage()
  if (above && above.record === pageRecord(target))
    onMounted(() => Object.entries(eventsOf(take)).forEach(([name, hear]) => above.answers.on(name, hear)))
  return (data?: T) => openForResult({ path: target as PagePath, query: { data } }, take)
}

/** The other end of `openForResult`: goes back, then answers the page below. */
export function useHandBack(): (data?: object) => Promise<void> {
  const { back, channel } = usePage()
  return async (data = {}) => {
    const tell = () => channel.emit('onGetSelectedData', { data })
    // What was sent here shows on the page below, also when its user has gone back there before the answer.
    if (!(await back(1, { success: tell }))) tell()
  }
}
