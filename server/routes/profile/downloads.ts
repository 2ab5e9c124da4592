/** "我的下载": records of files, with links to the pages that they came from. */
import * as download from '../../../src/api/download'
import { fileType, type Download } from '../../../src/model/download'
import { newsType } from '../../../src/model/news'
import { answer, refuse, type Ask } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { findPost, posts } from '../../data/circlePosts'
import { findClub } from '../../data/circles'
import { downloads, keepDownload, type SavedFile } from '../../data/downloads'
import { itemOf, pageOfItem } from '../../data/news'
import { showCard } from '../../data/newsViews'
import { isPaidFor, mayRead } from '../../data/newsRights'
import type { User } from '../../data/people'
import { mayRead as mayReadEstate } from '../../data/projectRights'
import { findEstate } from '../../data/projects'
import { mayRead as mayReadRoom } from '../../data/roomRights'
import { findRoom } from '../../data/rooms'
import { same } from '../../data/seed'
import { each, oneOf, text } from '../../fields'
import { done, paged } from '../../lists'
import '../../samples/profileSamples'

/** Returns the page of the circle post that contains the file. `with_circles` is the id of this post or of its circle.
 *  If it is the circle's id, the post is found by the file's address. */
function pageInCircle({ with_circles: key, files_url }: SavedFile): string | undefined {
  // The key may be a post's id. Then no circle is found here, and the post is looked up by its own
  // id below.
  const club = findClub(key)
  // The saved address can carry a prefix that the post's own path lacks, so only the end is
  // compared: `/oss/a.jpg` matches a stored `a.jpg`.
  const holder = posts.find(
    (post) => post.club === club?.id && [...post.images, ...post.attachments].some((file) => files_url.endsWith(file)),
  )
  const post = holder ?? findPost(key)
  return post ? `/pages/circle/details?id=${post.id}` : club && `/pages/circle/punch?id=${club.id}`
}

/**
 * Tries the origins in a fixed order, and the first that fits wins. `download.list` spreads the
 * result over the saved row, so an empty object leaves the row as it was saved.
 */
function source(saved: SavedFile, me: User): Partial<Download> {
  if (saved.with_circles) return { url: pageInCircle(saved) }
  // For the files of a circle post, `FilesList.vue` sends the post's id in `with_news`, the field for news items.
  if (findPost(saved.with_news)) return { url: pageInCircle({ ...saved, with_circles: saved.with_news }) }
  const community = findEstate(saved.with_room)
  // The right is checked at listing time. A user who has lost access gets no title or cover from
  // here, and the search goes on with rooms and then news.
  if (community && mayReadEstate(community, me))
    return {
      title: community.LPMC,
      cover: community.LPFM,
      url: `/pages/houseDetail/secondHouse/index?id=${community.id}`,
    }
  const room = findRoom(saved.with_room)
  if (room && mayReadRoom(room, me))
    return { title: room.name, cover: room.cover, url: `/pages/houseDetail/roomDetail/index?id=${room.uuid}` }
  const item = itemOf(saved.with_news)
  if (!mayRead(item, me)) return {}
  const { title, writer, popularity, cover } = showCard(item, me)
  return { title, nickname: writer.nickname, popularity, cover: cover[0], url: pageOfItem(item) }
}

answer(download.add, (ask) => {
  const me = ask.user()
  const sent = ask.fields({
    files_type: oneOf(...Object.values(fileType)),
    ...each(text, 'files_url', 'with_news', 'with_circles', 'with_room'),
  })
  // `undefined` for a missing kind becomes a document here, and the defaulted value has to follow
  // the spread in `keepDownload` to take effect.
  const { files_type = fileType.document, files_url } = sent
  if (!files_url) refuse(422, '请选择要下载的文件')
  const item = itemOf(sent.with_news)
  // Payment is checked before the author's setting for videos, so an unpaid video gets the message
  // about buying.
  if (item && !isPaidFor(item, me)) refuse(403, '购买后才能下载')
  if (item?.news_type === newsType.video && !item.is_download) refuse(403, '作者未开放该视频的下载')
  keepDownload({ ...sent, by: me.id, files_type, files_url })
  return done
})

const ownDownloads = (me: User) => ownOf(me, downloads)
/**
 * Searches only the caller's own records, so another user's id gets the same 404 as an unknown
 * one. It returns the stored object itself, which the handlers below change or remove.
 */
const ownDownload = (ask: Ask) =>
  ownDownloads(ask.user()).find(({ id }) => same(id, ask.text('id'))) ?? refuse(404, '下载记录不存在')

answer(download.list, (ask) => {
  const me = ask.user()
  const type = ask.number('files_type')
  // Kind 0 lists all kinds.
  const rows = ownDownloads(me).filter(({ files_type }) => !type || files_type === type)
  // Pinned records hold the time of pinning in `sort`, so the last pinned comes first. The sort is
  // stable, so records with an equal `sort` keep the order of `ownDownloads`.
  return paged(
    ask,
    rows.toSorted((a, b) => b.sort - a.sort),
    (saved) => ({ ...saved, ...source(saved, me) }),
  )
})
answer(download.del, (ask) => {
  // `indexOf` compares by identity. A copy would give -1, and `splice` would then remove the last
  // record.
  downloads.splice(downloads.indexOf(ownDownload(ask)), 1)
  return done
})
answer(download.topUp, (ask) => {
  ownDownload(ask).sort = Date.now()
  return done
})
answer(download.topDown, (ask) => {
  ownDownload(ask).sort = 0
  return done
})
