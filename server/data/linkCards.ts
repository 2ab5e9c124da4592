/** The link card below a news item. It is built each time the item is shown, since the linked record may have changed
 *  or been deleted. */
import type { Bag } from '../../src/api/endpoint'
import { circleLink, roomLink, videoLink } from '../../src/model/linkCard'
import { newsType, type Link, type OuterChain } from '../../src/model/news'
import { recordOf } from '../json'
import type { Viewer } from './people'
import { findClub } from './circles'
import { clubCard } from './circleViews'
import { itemOf } from './news'
import { mayRead } from './newsRights'
import { mayRead as mayReadRoom } from './roomRights'
import { findRoom } from './rooms'
import { same } from './seed'

export function linkCard({ type, id, url }: Link, me: Viewer): OuterChain | undefined {
  if (type === 'room') {
    const room = findRoom(id)
    // Only a listing that everybody may open has a card.
    return room && mayReadRoom(room, undefined) ? roomLink(room) : undefined
  }
  if (type === 'circle') {
    const club = findClub(id)
    return club && circleLink(clubCard(club, me))
  }
  if (type === 'video') {
    const video = itemOf(id)
    return mayRead(video, me) && !video.draft && video.news_type === newsType.video ? videoLink(video) : undefined
  }
  const isWeb = typeof url === 'string' && url.length <= 4000 && /^https?:\/\//i.test(url) && URL.canParse(url)
  return (type === 'jd' || type === 'taobao') && isWeb ? { type, url } : undefined
}

/** Returns the link to store, or undefined if it isn't valid. An unchanged link stays, even if the record that it leads
 *  to is gone. */
export function linkIn(sent: Bag, me: Viewer, old?: Link): Link | undefined {
  const { type, url } = sent as Link
  const { uuid, id = uuid } = recordOf(sent[`${type}Info`])
  const named = { type, id: sent.id ?? id, url } as Link
  if (old && old.type === type && same(old.id, named.id) && old.url === url) return old
  const card = linkCard(named, me)
  return card && { type, id: card.id, url: card.url }
}
