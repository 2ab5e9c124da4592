import type { Ref } from 'vue'
import { useShareSheet } from '@/components/share/useShareSheet'
import { useFeedInteraction, type FeedOptions } from '@/composables/feed/feedInteraction'
import { sharedOf } from '@/composables/feed/shareItem'
import type { FeedItem } from '@/model/feed'

/** Returns `feed`, the handlers for taps on a list of feed entries, and `Share`, the share sheet that they open. The
 *  template must give `Share` the ref "sheet". */
export function useCards(list: Readonly<Ref<FeedItem[]>>, options: Omit<FeedOptions, 'list'>) {
  const [Share, share] = useShareSheet({ guests: true })
  const feed = useFeedInteraction({
    list,
    share: {
      via: 'own',
      // The server may send only the preview of an item's text.
      open: (request) =>
        void share({ ...sharedOf(request), title: request.priveiw || request.shareId.priveiw, promote: undefined }),
    },
    guestsShare: true,
    reports: false,
    ...options,
  })
  return { feed, Share }
}
