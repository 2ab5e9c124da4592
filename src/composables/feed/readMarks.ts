import { reactive } from 'vue'
import type { FeedItem } from '@/model/feed'
import type { FeedInteraction } from './feedInteraction'

/** Notes which items the reader opens from a list, so that the list can show them as read. */
export function useReadMarks(feed: FeedInteraction) {
  const opened = reactive(new Set<number>())
  return {
    isRead: ({ id }: FeedItem) => opened.has(id),
    feed: {
      ...feed,
      events(item: FeedItem) {
        const events = feed.events(item)
        return {
          ...events,
          handleContent() {
            opened.add(item.id)
            events.handleContent!()
          },
        }
      },
    } satisfies FeedInteraction,
  }
}
