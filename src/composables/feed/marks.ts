/** Likes and collects of news items. */
import { homeCollectActive, homeLike } from '@/api/news'

const WINDOW = 500
let lastTap = -WINDOW
/** Likes and collects share one time window: within it, a second tap is ignored. */
export function tapWindow(): boolean {
  const now = performance.now()
  if (now - lastTap < WINDOW) return false
  lastTap = now
  return true
}

export const sendMark = {
  like: (uuid: string, on: boolean, unlike: 'unlike' | 'dislike' = 'unlike') =>
    homeLike({ new: uuid, type: on ? 'like' : unlike }),
  collect: (uuid: string, on: boolean) => homeCollectActive({ new: uuid, type: on ? 'collect' : 'uncollect' }),
}
