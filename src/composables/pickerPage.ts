import { onMounted } from 'vue'
import { pageRecord, push, usePage, type Target } from '@/platform/pages'

const eventsOf = <T>(take: (data: T) => void) => {
  const hear = ({ data }: { data: T }) => take(data)
  return { onGetSelectedData: hear, acceptDataFromOpenedPage: hear }
}

/** Opens a page that picks something and hands it the choice so far. Its answer arrives after it has gone back. */
export const openForResult = <T>(target: Target, take: (data: T) => void, choice?: T): Promise<boolean> =>
  push(target, {
    events: eventsOf(take),
    success: ({ channel }) => {
      if (choice !== undefined) channel.emit('acceptDataFromOpenerPage', { data: choice })
    },
  })

/** The same for what is typed in a form. When the phone drops the tab meanwhile, the form that is opened anew on the way
 *  back takes the answer. */
export function usePicker<T>(target: Extract<Target, string>, take: (data: T) => void) {
  const { above } = usePage()
  if (above && above.record === pageRecord(target))
    onMounted(() => Object.entries(eventsOf(take)).forEach(([name, hear]) => above.answers.on(name, hear)))
  return (choice?: T) => openForResult(target, take, choice)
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
