import { push, type Target } from '@/platform/pages'

/** Opens a page that picks something and hands it the choice so far. Its answer arrives after it has gone back. */
export const openForResult = <T>(target: Target, take: (data: T) => void, choice?: T): Promise<boolean> =>
  push(target, {
    events: { onGetSelectedData: ({ data }: { data: T }) => take(data) },
    success: ({ channel }) => {
      if (choice !== undefined) channel.emit('acceptDataFromOpenerPage', { data: choice })
    },
  })
