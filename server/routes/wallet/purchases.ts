/** The content, circle memberships and promotions that a user has paid for. */
import * as shop from '../../../src/api/shopOrder'
import type { OrderedContent } from '../../../src/model/money'
import { newsType } from '../../../src/model/news'
import { isMembership, isPromotion, type OrderKind } from '../../../src/tables/money'
import { answer } from '../../answers'
import { findPost, likesOf, postCollections, postsOf, postVisits, remarksFor, threadsOn } from '../../data/circlePosts'
import { isVisible, mayRead as mayReadPost } from '../../data/circleRights'
import { findClub } from '../../data/circles'
import { elapsed } from '../../data/elapsed'
import { showOption } from '../../data/wares'
import { salesOf, type Sale } from '../../data/orders'
import { coinsOf } from '../../../src/utils/money'
import { cut } from '../../../src/utils/written'
import { itemOf } from '../../data/news'
import { showCard } from '../../data/newsViews'
import { mayRead } from '../../data/newsRights'
import { userOf, type User } from '../../data/people'
import { mayRead as mayReadEstate } from '../../data/projectRights'
import { estateCommentsOn, findEstate } from '../../data/projects'
import { showEstate } from '../../data/projectViews'
import { mayRead as mayReadRoom } from '../../data/roomRights'
import { findRoom, roomVisits } from '../../data/rooms'
import { roomCard } from '../../data/roomViews'
import { entryOf } from '../../json'
import { plainList } from '../../lists'

type Describe = (about: string, me: User) => OrderedContent | undefined

const origin = (by: number, at: string) => ({
  write: { nickname: userOf(by)?.nickname ?? '' },
  created_at_str: elapsed(Date.parse(at)),
})

const newsItem: Describe = (about, me) => {
  const item = itemOf(about)
  if (!mayRead(item, me)) return undefined
  const card = showCard(item, me)
  const { uuid, cover, popularity, comment_number, like_count, collection_number } = card
  return {
    uuid,
    cover,
    popularity,
    comment_number,
    like_count,
    collection_number,
    title: card.title || card.priveiw || '',
    is_video: item.news_type === newsType.video,
    write: { nickname: card.writer.nickname },
    created_at_str: card.created_at,
    visits: item.reads,
  }
}

const circle: Describe = (about, me) => {
  const club = findClub(about)
  if (!club) return undefined
  const { title, avatar, heat, owner, created_at } = club
  const comment_number = postsOf(club).flatMap((post) => remarksFor(post, me)).length
  return { uuid: about, title, cover: [avatar], popularity: heat, comment_number, ...origin(owner, created_at) }
}

const circlePost: Describe = (about, me) => {
  const post = findPost(about)
  if (!post || !isVisible(post, me) || !mayReadPost(post, me)) return undefined
  return {
    uuid: about,
    title: cut(post.content, 60),
    cover: post.images.slice(0, 1),
    popularity: post.heat,
    comment_number: threadsOn(post, me).length,
    visits: postVisits.count(post.id),
    like_count: likesOf(post),
    collection_number: postCollections.count(post.id),
    ...origin(post.by, post.created_at),
    ...(post.anonymous && { write: undefined }),
  }
}

const property: Describe = (about, me) => {
  const [room, estate] = [findRoom(about), findEstate(about)]
  const record = room ?? estate
  if (!record || (room ? !mayReadRoom(room, me) : !mayReadEstate(estate!, me))) return undefined
  const { hots, like_count, collection_number } = room ? roomCard(room, me) : showEstate(estate!, me)
  const cover = room ? room.cover : estate!.LPFM
  return {
    uuid: record.uuid,
    title: room?.name ?? estate?.LPMC ?? '',
    cover: cover ? [cover] : [],
    popularity: hots,
    comment_number: estateCommentsOn(record.uuid, me).length,
    // `roomVisits` has few visits to the sample listings, and none to projects. The likes and collections of the sample
    // records stand for the missing visits.
    visits: roomVisits.count(record.id) + (record.like_count ?? 0) + (record.collection_number ?? 0),
    like_count,
    collection_number,
    ...origin(record.with_user, record.created_at),
  }
}

const describers: Partial<Record<OrderKind, Describe>> = {
  CIRCLE_JOIN: circle,
  CIRCLE_PAY: circle,
  QW_TRAFFIC_PAY: circlePost,
  HOUSE_TRAFFIC_PAY: property,
}

const contentOf = ({ ware, about }: Sale, me: User): OrderedContent =>
  (describers[ware.kind] ?? newsItem)(about, me) ?? { uuid: '', title: `${ware.name}（已删除）`, cover: [] }

const lists: Record<shop.ShopKind, (kind: OrderKind) => boolean> = {
  all: (kind) => lists.news(kind) || lists.video(kind) || isMembership(kind) || isPromotion(kind),
  news: (kind) => kind === 'NEWS_BUY',
  video: (kind) => kind === 'VIDEO_BUY',
  circle: isMembership,
}

answer(shop.getShop, (ask) => {
  const me = ask.user()
  const isListed = entryOf(lists, ask.text('order_type'))
  const bought = salesOf(me).filter(({ paid, ware }) => paid && isListed?.(ware.kind))
  return plainList(ask, bought, (sale) => {
    const { id, ware, option, channel, pay_time, price } = sale
    return {
      id,
      order_from: ware.kind,
      pay_type: channel,
      created_at: pay_time,
      order_total_price: coinsOf(price),
      specification: option && showOption(option),
      news_list: contentOf(sale, me),
    }
  })
})
