/** Every reader gets an item's link card, so it is made here, from the shown fields of what it names. */
import type { Bag } from '../../../src/api/endpoint'
import { circleLink, roomLink, videoLink } from '../../../src/model/linkCard'
import { newsType, type OuterChain } from '../../../src/model/news'
import { findClub } from '../../data/circles'
import { clubCard } from '../../data/circleViews'
import { itemOf } from '../../data/news'
import { mayRead } from '../../data/newsRights'
import { findRoom, rowOf } from '../../data/rooms'
import { recordOf } from '../../json'
import type { Viewer } from '../../samples/cast'

/** On the shelf, taken off it, sold: the listings whose page anyone may open. */
const PUBLIC = [5, 6, 7]

/** Nothing when what was sent names nothing that may be linked. */
export function linkCard(sent: Bag, me: Viewer): OuterChain | undefined {
  const { type, id, url } = sent
  if (type === 'room') {
    const room = findRoom(id ?? recordOf(sent.roomInfo).uuid)
    return room && PUBLIC.includes(rowOf(room).status) ? roomLink(room) : undefined
  }
  if (type === 'circle') {
    const club = findClub(id ?? recordOf(sent.circleInfo).id)
    return club && circleLink(clubCard(club, me))
  }
  if (type === 'video') {
    const video = itemOf(id ?? recordOf(sent.videoInfo).uuid)
    return mayRead(video, me) && !video.draft && video.news_type === newsType.video ? videoLink(video) : undefined
  }
  const isWeb = typeof url === 'string' && /^https?:\/\//i.test(url) && URL.canParse(url)
  return (type === 'jd' || type === 'taobao') && isWeb ? { type, url } : undefined
}
