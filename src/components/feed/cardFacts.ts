/** Facts of a feed item for its card, such as its counts. */
import { authorOf, type FeedItem } from '@/model/feed'
import { useStore } from '@/store'
import { isOn } from '@/utils/flags'

type Count = number | string

export interface FooterFacts {
  forward?: Count
  isForward?: boolean
  collect?: Count
  isCollect?: boolean
  like?: Count
  isLike?: boolean
  heat?: Count
  name?: string
  comment?: Count
  time?: string
  isClose?: boolean
}

export function cardFacts(item: FeedItem) {
  const { user } = item
  const author = authorOf(item)
  return {
    avatar: user?.avatar,
    subscribe: isOn(user?.is_subscribe),
    isSelfUser: author !== undefined && String(author) !== String(useStore().user.userinfo?.id),
    comment: item.comment_number,
    forward: item.share_number,
    isForward: isOn(item.is_share),
    collect: item.collection_number,
    isCollect: isOn(item.is_follow),
    like: item.like_number,
    isLike: isOn(item.is_like),
    heat: item.hots,
  }
}
