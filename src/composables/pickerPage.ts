import { push, usePage, type Target } from '@/platform/pages'

/** Opens a page that picks something and hands it the choice so far. Its answer arrives after it has gone back. */
export function openForResult<T>(target: Target, take: (data: T) => void, choice?: T): Promise<boolean> {
  const hear = ({ data }: { data: T }) => take(data)
  return push(target, {
    events: { onGetSelectedData: hear, acceptDataFromOpenedPage: hear },
    success: ({ channel }) => {
      if (choice !== undefined) channel.emit('acceptDataFromOpenerPage', { data: choice })
    },
  })
}

/** The other end of `openForResult`: goes back, then answers the page below. */
export function useHandBack(): (data?: object) => void {
  const { back, channel } = usePage()
  return (data = {}) => void back(1, { success: () => channel.emit('onGetSelectedData', { data }) })
}
