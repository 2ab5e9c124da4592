/** What a user has viewed, liked, collected, bought and downloaded. */
import * as commodity from '../../../src/api/commodity'
import * as download from '../../../src/api/download'
import * as news from '../../../src/api/news'
import type { Download } from '../../../src/model/download'
import { answer, refuse, type Ask } from '../../answers'
import { comments, commentsOn, type Comment } from '../../data/comments'
import { elapsed } from '../../data/elapsed'
import type { Mark } from '../../data/reactions'
import { fenOf, sellAt, wareFor, whenPaid, type OrderKind, type Sale } from '../../data/money'
import { collections, itemOf, items, likes, purchases, rewards, visits, type Item } from '../../data/news'
import { isPaidFor, mayRead, showCard, speakerOn } from '../../data/newsViews'
import { userOf, type User } from '../../data/people'
import { findEstate } from '../../data/projects'
import { findRoom } from '../../data/rooms'
import { same, sequence, stamp } from '../../data/seed'
import { listOf } from '../../json'
import { done, paged } from '../../lists'
import { itemFor } from '../feed/news'

/** The items behind marks; what was deleted since is left out. */
const marked = (ask: Ask, marks: Mark[]): { mark: Mark; item: Item }[] =>
  marks.flatMap((mark) => {
    const item = itemOf(mark.on)
    return mayRead(item, ask.me) ? [{ mark, item }] : []
  })

answer(news.browseFavoritesList.collect, (ask) =>
  paged(ask, marked(ask, collections.of(ask.user())), ({ item }) => showCard(item, ask.me)),
)
answer(news.browseFavoritesList.of_view, (ask) =>
  paged(ask, marked(ask, visits.of(ask.user())), ({ mark, item }) => ({
    id: mark.id,
    view_at: mark.at,
    news: showCard(item, ask.me),
  })),
)
answer(news.browseFavoritesList.of_like, (ask) =>
  paged(ask, marked(ask, likes.of(ask.user())), ({ mark, item }) => ({
    created_at: mark.at,
    news: showCard(item, ask.me),
  })),
)
answer(news.browseFavoritesList.pay, (ask) => {
  const me = ask.user()
  const paid = [...purchases.of(me), ...rewards.of(me)].toSorted((a, b) => b.at.localeCompare(a.at))
  const once = paid.filter(({ on }, at) => paid.findIndex((one) => one.on === on) === at)
  return paged(ask, marked(ask, once), ({ item }) => showCard(item, me))
})

const entry = (ask: Ask, { id, on, by, text, at, parent }: Comment) => {
  const item = itemOf(on)
  const answered = comments.get(parent ?? 0)?.by ?? item?.by
  return {
    id,
    comment_content: text,
    created_at: elapsed(at),
    news: item && showCard(item, ask.me),
    writer: speakerOn(item, by, ask.me),
    comment_parent_user: answered === undefined ? undefined : speakerOn(item, answered, ask.me),
  }
}
const latestFirst = <T extends { at: number }>(rows: T[]) => rows.toSorted((a, b) => b.at - a.at)

answer(news.browseFavoritesList.of_comment, (ask) => {
  const me = ask.user()
  return paged(ask, latestFirst([...comments.values()].filter(({ by }) => by === me.id)), (one) => entry(ask, one))
})
answer(news.commentTypeList, (ask) => {
  const me = ask.user()
  const own = items.filter(({ by }) => by === me.id)
  const received = own.flatMap(commentsOn).filter(({ by }) => by !== me.id)
  return paged({ ...ask, limit: 100 }, latestFirst(received), (one) => entry(ask, one))
})

answer(news.newsHistoryDelete, (ask) => {
  visits.drop(ask.user(), ({ id }) => listOf(ask.arg.ids).some((one) => same(one, id)))
  return done
})
answer(news.newsCollectDelete, (ask) => {
  const items = listOf(ask.arg.ids).map((key) => itemOf(key)?.id)
  collections.drop(ask.user(), ({ on }) => items.includes(on))
  return done
})

// Rewards and paid items

answer(news.rewardPost, (ask) => {
  ask.user()
  const item = itemFor(ask, ask.text('new'))
  const ware = wareFor({
    kind: 'NEWS_REWARD',
    name: `赞赏《${item.title || '微文'}》`,
    about: item.uuid,
    seller: item.by,
  })
  return { ...done, data: { commodity: ware.id } }
})

const purchaseOf = (item: Item): OrderKind => (item.news_type === 1 ? 'VIDEO_BUY' : 'NEWS_BUY')
answer(commodity.getNewsCommodityOrder, (ask) => {
  const me = ask.user()
  const item = itemFor(ask, ask.text('id'))
  if (isPaidFor(item, me)) refuse(422, '你已购买过该内容', { msg: '你已购买过该内容' })
  const kind = purchaseOf(item)
  const ware = wareFor({ kind, name: item.title, about: item.uuid, seller: item.by, price: fenOf(item.price) })
  return { ...done, data: { id: ware.id, price: item.price } }
})

const note = (marks: typeof likes) => (sale: Sale) => {
  const item = itemOf(sale.about)
  if (item) marks.set({ id: sale.by }, item.id, true)
}
whenPaid(['NEWS_REWARD'], note(rewards))
sellAt(['NEWS_BUY', 'VIDEO_BUY'], (by, about) => {
  const item = itemOf(about)
  return mayRead(item, userOf(by)) ? fenOf(item.price) : undefined
})
whenPaid(['NEWS_BUY', 'VIDEO_BUY'], note(purchases))

// Downloads

interface Saved extends Download {
  by: number
}
const nextDownload = sequence(27_001)
const downloads: Saved[] = []

/** Where a file came from, as the list shows and opens it. */
function source(ask: Ask): Partial<Download> {
  const item = itemOf(ask.text('with_news'))
  const room = findRoom(ask.text('with_room'))
  const community = findEstate(ask.text('with_room'))
  if (community)
    return {
      title: community.LPMC,
      cover: community.LPFM,
      url: `/pages/houseDetail/secondHouse/index?id=${community.id}`,
    }
  if (room) return { title: room.name, cover: room.cover, url: `/pages/houseDetail/roomDetail/index?id=${room.uuid}` }
  if (!item) return {}
  const page =
    item.news_type === 1 ? '/pages/video/listLook/index/index?id=' : '/pages/home/informationDetails/index?uuid='
  const { title, writer, popularity, cover } = showCard(item, ask.me)
  return { title, nickname: writer.nickname, popularity, cover: cover[0], url: page + item.uuid }
}

answer(download.add, (ask) => {
  const me = ask.user()
  const files_url = ask.text('files_url') || refuse(422, '请选择要下载的文件')
  const item = itemOf(ask.text('with_news'))
  if (item && !isPaidFor(item, me)) refuse(403, '购买后才能下载')
  downloads.unshift({
    id: nextDownload(),
    by: me.id,
    files_type: ask.number('files_type', 3) as Download['files_type'],
    files_url,
    with_news: ask.text('with_news'),
    with_circles: ask.text('with_circles'),
    with_room: ask.text('with_room'),
    ...source(ask),
    sort: 0,
    created_at: stamp(),
  })
  return done
})
const ownDownloads = (me: User) => downloads.filter(({ by }) => by === me.id)
const ownDownload = (ask: Ask) =>
  ownDownloads(ask.user()).find(({ id }) => same(id, ask.arg.id)) ?? refuse(404, '下载记录不存在')

answer(download.list, (ask) => {
  const type = ask.number('files_type')
  const rows = ownDownloads(ask.user()).filter(({ files_type }) => !type || files_type === type)
  return paged(
    ask,
    rows.toSorted((a, b) => (b.sort ?? 0) - (a.sort ?? 0)),
    ({ by: _, ...row }) => row,
  )
})
answer(download.del, (ask) => {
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
