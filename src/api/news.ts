/*
 * Declares the requests around news items: feeds, search, publishing, comments, reactions, an
 * author's collections and figures, homepages, rewards and the property market. A request is a
 * typed constant made from an address, whose names in braces are filled from the argument. Small
 * argument types are intersected into larger ones, so a change to `Paged` or `FeedArg` reaches
 * many requests. Several constants share an address and differ only in their types, above all
 * those on `ACTION`, where the `type` in the argument decides what happens to the item.
 */
import type { Answer, Done, Id, NestedPage, Paged, ResourcePage } from '@/model/answer'
import type {
  Activity,
  AgencyHomepage,
  CircleWork,
  Titled,
  FansFeature,
  FansFigures,
  Work,
  PersonalHomepage,
  RegionFigures,
  RegionMonth,
  RewardIncome,
  WorksFigures,
  WorkStatistics,
} from '@/model/creator'
import type { FeedItem } from '@/model/feed'
import type { Commodity, Order, OrderForm, PlacedOrder } from '@/model/money'
import type { HistoryEntry, LikedEntry, NewsDetail, NewsItem, NewsTag, Poll, Supporters, Topic } from '@/model/news'
import type { CommentEntry, NewsComment } from '@/model/newsComment'
import type { NewsDraft, Published } from '@/model/publish'
import type { MapAnswer } from '@/model/region'
import type { Report, ReportEntry } from '@/model/report'
import type { Behaviour, Heat } from '@/model/tracking'
import type { Person } from '@/model/user'
import type { FeedVideo } from '@/model/video'
import { settings } from '@/settings'
import type { ByUuid, Ids, Query } from './arguments'
import { create, type Bag, del, get, post } from './endpoint'

/** The uuid of the item. */
type ByNew = { new: string }
/**
 * `type` is a segment of the address, not a filter in the query: type 'a' and page 2 give
 * '/news/a/list?page=2'.
 */
type FeedArg = Paged & { type: string }
type LocalFeedArg = FeedArg & { address: string }
type SearchArg = Paged & { search: string }
type TopicArg = Paged & Ids<'topic_id'>
type BesideArg = { news: string; take: number }
/**
 * The payload has a `data` of its own, so the list lies deeper than in a plain `Answer<T[]>`.
 */
type Recommended<T> = Answer<{ data: { recommend: T[] } }>
/**
 * An entry is either one object or an array, so test it with `Array.isArray` before reading the
 * fields of an item.
 */
type MixedFeed = Recommended<FeedItem | FeedVideo[]>

type ListArg = Paged & ByUuid
/**
 * `limit` goes into the query as given: 5 becomes 'limit=5' and 'all' becomes 'limit=all'.
 */
type StripArg = ByUuid & { limit: number | 'all' }
/**
 * Each person is wrapped in a `user` property, so the list must be unwrapped before it can serve
 * as a `Person[]`.
 */
type People = Answer<{ user: Person }[]>

type ByAuthor = Paged & Ids<'uid'>
/**
 * `Partial` covers the page and the author's `uid` but not `collection_id`, so a collection can be
 * asked for without naming its author.
 */
type TagArg = Partial<ByAuthor> & Ids<'collection_id'>
/** `news_type` -1 asks for all kinds. */
type WorksArg = ByAuthor & { news_type: number }
/**
 * An agency is named by its uuid here and a person by `uid` in `WorksArg`, so the two arguments
 * can't be exchanged although both carry `news_type`.
 */
type AgencyWorksArg = ListArg & { news_type: number }
/** `agency_flag` 1 is a person, 2 an agency. */
type LinksArg = Paged & Ids<'id'> & { agency_flag: 1 | 2 }

/**
 * The type parameter limits the words a constant may put into `{type}` of `ACTION`, so `homeLike`
 * can't be called with 'collect'. For the item 'n1' and 'like' the address becomes
 * '/news/n1/like/action'.
 */
type Act<T extends string> = ByNew & { type: T }
type OnComment = Ids<'comment_id'>
type Text = { message: string }
/**
 * Needs both ids: the item's fills the address, and the comment's has no place there, so it
 * travels in the body.
 */
type PinArg = Act<'topcomment' | 'untopcomment'> & OnComment
/**
 * Both properties are parts of the address: comment 5 with 'unlike' gives
 * '/news/comment/5/unlike'.
 */
type CommentLike = Ids<'comment'> & { type: 'like' | 'unlike' }
type Comments = Answer<NewsComment[]>
type VoteArg = Ids<'vote_id'> & { option_id: number }
/**
 * Only two fields of the `Poll` come back, so merge them into the poll already held; replacing it
 * would lose the rest.
 */
type Voted = Answer<Pick<Poll, 'is_vote' | 'option'>>
/**
 * `news_id` is optional, so a follow can also be sent from a place where no item is involved.
 */
type FollowArg = Ids<'follow_id'> & { news_id?: Id }

type Days = { s_date: string; e_date: string }
type Kind = { news_type?: number }
/**
 * The totals have `like` and `comment` on top of `WorksFigures`, while the entries for the charts
 * are declared with `WorksFigures` alone.
 */
type WorksTotals = WorksFigures & { like: number; comment: number }
/**
 * `active_sum` is text. Convert it before comparing or adding, since as strings '9' is greater
 * than '10'.
 */
type FansTotals = FansFigures & { active_sum: string }
/** The region of market figures, such as "厦门市" or "厦门市-思明区". `type` 1: new homes; 0: second-hand homes. */
type Market = { region: string; type?: Id }
/** Months as "YYYY-MM". */
type Months = { start: string; end: string }

type Point = { lng: Id; lat: Id }
type RewardArg = ByNew & { price: Id; user: Id }
type PaymentArg = Pick<OrderForm, 'commodity' | 'pay_type' | 'specifications_id' | 'with_news'>

// Feeds
export const homePage = get.params<FeedArg, Answer<NewsItem[]> & { search?: string[] }>('/news/{type}/list?page={page}')
export const homePageLocal = get.params<LocalFeedArg, Answer<NewsItem[]>>(
  '/news/{type}/list?page={page}&address={address}',
)
export const problemQA = get.path<FeedArg, Answer<NewsItem[]>>('/news/{type}/list?page={page}')
export const homeVideoList = get.params<Paged, Recommended<FeedVideo>>('/api/news/video_news?page={page}')
/**
 * Sends the same request as `homeVideoList` with the same types, so a change to the address or the
 * answer belongs in both.
 */
export const homePage1 = get.params<Paged, Recommended<FeedVideo>>('/api/news/video_news?page={page}')
// An entry that is itself a list is a row of videos.
export const homeRecommendNewsList = get.object<Paged & Ids<'uid'>, MixedFeed>('/api/news/recommend')
export const recommendTopList = get.params<Query, Answer<NewsItem[]>>('/news/recommend/top')
export const homeHotsList = get.params<Paged, NestedPage<FeedItem>>('/api/news/micro_news?page={page}')
export const homesDepthList = get.params<Paged, NestedPage<FeedItem>>('/api/news/article_news?page={page}')
export const homeQuestionList = get.params<Paged, NestedPage<FeedItem>>('/api/news/discuss_and_house_news?page={page}')
/**
 * Answers with the bare array, not wrapped in `Answer` as the items of `recommendTopList` are.
 */
export const homeRecommend = get.params<BesideArg, NewsItem[]>('/news/recommend?news={news}&take={take}')

// Search and topics
export const searchRecommend = get.params<SearchArg, Answer<NewsItem[]>>('/news/query?search={search}&page={page}')
export const searchTopList = get.path<void, Answer<{ title: string }[]>>('/news/search/recommend')
export const searchFindList = get.object<Bag, Answer<{ find: { center: string }[] }>>('/home/search-home')
export const topNewsList = get.params<Query<TopicArg>, Answer<Work[]>>('/communal/news/index')
export const newsTopicList = get.params<Query<{ title?: string }>, Answer<Topic[]>>('/news-lists-topic/get')
export const newsTopicPageList = get.params<Query<Paged>, Answer<Topic[]>>('/news-lists-topic/list')
export const activityList = get.path<void, Answer<Activity[]>>('/news/creative/activity')
export const activityDetail = get.path<Ids<'id'>, Answer<NewsItem[]>>('news/list?activity={id}')

// One item, and who liked, shared and paid
export const particulars = get.params<ByNew, NewsDetail>('/news/{new}')
/**
 * Loads the same item as `particulars` but adds `promote` to the query. Both return the detail
 * without a wrapper, whereas `particulars3` uses another path and returns a video nested under
 * `data`.
 */
export const particulars2 = get.params<ByNew & { promote: string }, NewsDetail>('/news/{new}?promote={promote}')
export const particulars3 = get.params<Ids<'newsId'>, Answer<{ data: FeedVideo }>>('/api/news/detail?news_id={newsId}')
/**
 * The address ends in 'count', but the answer is a page of people, not a number.
 */
export const newsLikeList = get.path<ListArg, People>('/news/{uuid}/like/count?page={page}')
export const newsShareList = get.path<ListArg, People>('/news/{uuid}/share/count?page={page}')
export const userAppreciate = get.params<StripArg, Supporters>('news/{uuid}/reward/list?limit={limit}')
export const userPayment = get.params<StripArg, Supporters>('news/{uuid}/buy/list?limit={limit}')

// Publishing and the drafts
export const homeCreate = post.body<NewsDraft, Published>('/news/create')
/**
 * Sends the same draft as `homeCreate`; only `new`, which picks the item in the address, sets an
 * edit apart from a new item.
 */
export const homeCompile = post.body<NewsDraft & ByNew, Published>('/news/{new}/edit')
/** `type`: the item's uuid. `draft`: delete the item only if it is still a draft. `after` works only with `draft`:
 *  delete the draft only if this is still its `writing`. Otherwise the draft was changed elsewhere, and stays. */
export const delectNews = del.body<{ type: string; draft?: true; after?: string }, Done>('/news/{type}')
/**
 * Names the item by `news_id`, while `delectNews` takes its uuid in `type`, so the arguments can't
 * be swapped.
 */
export const delectNewsList = post.body<Ids<'news_id'>, Done>('/api/news/delete_my_news')
/**
 * `meta` and its `total` may each be absent, so a count needs a fallback even when the list has
 * entries.
 */
export const draftsList = post.body<Paged, Answer<NewsItem[]> & { meta?: { total?: number } }>(
  '/news/draft_box?page={page}',
)
export const checkCanPay = get.object<{ news_type: number }, Answer<boolean>>('/user/check/pay')
export const createrPay = post.body<Ids<'news_lists_id'> & { charge_price: number }, Done>('/communal/news/paid')
export const newsDoTop = post.body<Ids<'news_id'> & { action: 0 | 1 }, Done>('/api/news/top_news')

// The author's collections
export const newsTagAll = get.params<Query, Answer<NewsTag[]>>('/news/tag/all')
/**
 * `type` admits the single value 1, so the compiler refuses to create any other kind here.
 */
export const newsTagCreate = create.body<{ name: string; type: 1 }, Done>('/news/tag/create')
export const newsTagEdit = post.body<{ name: string; id: Id }, Done>('/news/tag/update-collection')
export const newsTagLineCreate = post.body<Ids<'user_tag_id' | 'related_id'>, Done>('/news/tag/relation/create')
// `id` is the item's, not the collection's.
export const newsTagLineDelete = post.body<Ids<'id'>, Done>('/news/tag/delete-collection')
export const tagNewsList = get.params<Query<TagArg>, NestedPage<Work>>('/api/news/my_collection')

// The author's own items
export const createCenter = get.params<Query<WorksArg & { status?: number }>, NestedPage<Work>>('/api/news/my_news')
export const scheduledNews = get.params<Query, NestedPage<Work>>('/api/news/my_scheduled_news')

// Actions on an item
const ACTION = '/news/{new}/{type}/action'
export const homeLike = post.body<Act<'like' | 'unlike' | 'dislike'>, Done>(ACTION)
export const homeCollectActive = post.body<Act<'collect' | 'uncollect'>, Done>(ACTION)
export const homeShare = post.body<Act<'share'>, Done>(ACTION)
// `option_id` is the option's position, from 0.
export const newVote = post.body<VoteArg, Voted>('communal/news/vote')
export const writeComment = create.body<Act<'comment'> & Text, Done>(ACTION)
/**
 * `comment_id` names the comment that is answered, and `new` still has to name the item, because
 * `ACTION` is built from it.
 */
export const replyComment = create.body<Act<'reply'> & OnComment & Text, Done>(ACTION)
export const deleteComment = post.body<Act<'uncomment'> & OnComment & { newStrId: string }, Done>(ACTION)
export const TopComment = post.body<PinArg, Done>(ACTION)

// Comments
export const homeComment = get.params<ByNew, Comments>('/news/{new}/comments')
// `page` is the id of the comment whose replies are asked for.
export const homeComment2 = get.params<ByNew & { page: Id }, Comments>('/news/{new}/comments?parent_id={page}')
export const likeComment = post.body<CommentLike, Done>('/news/comment/{comment}/{type}')
export const delectComment = del.body<Ids<'comment'>, Done>('/news/comment/{comment}')

// Authors, blocks and reports
export const userAttention = post.body<FollowArg, Done>('/user/follow')
export const cancelFollow = post.body<FollowArg, Done>('/user/cancelfollow')
/** Returns the id of the blocked author, unless the author is anonymous. */
export const userBlock = post.body<ByNew, Done & { block_uid?: Id }>('/news/{new}/block/attitude')
export const uninterested = post.body<ByNew, Done>('/news/{new}/uninterested/attitude')
export const homeReport = create.body<ByNew & Report, Done>('/news/{new}/report?release=0')

// Reports of what the reader does
export const actionNews = post.body<Ids<'uid' | 'news_id'> & { action: Behaviour }, Done>('/api/news/action_news')
export const actionHots = post.body<Ids<'uid' | 'news_id'> & { action: Heat }, Done>('/api/sync-hots-mongo')
/**
 * Reports through a GET with the id in the query, while `actionNews` and `actionHots` post a body
 * that also names the reader's action.
 */
export const actionRead = get.params<Ids<'news_id'>, Done>('/api/news/ready_number?news_id={news_id}')

// The user's own lists
export const browseFavoritesList = {
  collect: get.built<Paged, Answer<NewsItem[]>>('/news/collect'),
  of_comment: post.built<Paged, Answer<CommentEntry[]>>('/news/of_comment'),
  of_like: post.built<Paged, Answer<LikedEntry[]>>('/news/of_like'),
  of_view: post.built<Paged, Answer<HistoryEntry[]>>('/news/of_view'),
  of_report: post.built<Paged, Answer<ReportEntry[]>>('/news/of_report'),
  pay: get.built<Paged, Answer<NewsItem[]>>('/communal/news/bought'),
}
/**
 * Lists reports already made. The constant of the same name in `lookup.ts` files a new one, so
 * mind which module the import names.
 */
export const userReport = post.body<Bag, Answer<ReportEntry[]>>('/news/of_report')
export const newsHistoryDelete = post.body<{ ids: Id[] }, Done>('/news/of_view_delete')
/**
 * The ids must be strings here, whereas `newsHistoryDelete` accepts `Id` values.
 */
export const newsCollectDelete = post.body<{ ids: string[] }, Done>('/news/unsubscribe')

// The author's figures
export const worksCenterData = get.params<Query<Kind>, Answer<WorksTotals>>('/data/works')
export const worksCenterChartsData = get.params<Query<Days & Kind>, Answer<Titled<WorksFigures>[]>>('/data/traffic')
export const fansCenterData = get.params<Query<Days>, Answer<FansTotals>>('/data/fans')
export const fansCenterChartsData = get.params<Query<Days>, Answer<Titled<FansFigures>[]>>('/data/fans-trend')
export const fansCenterFeature = get.params<Query<Days>, Answer<FansFeature>>('/data/fansFeature')
export const incomeCenterData = get.params<Query<Days>, Answer<RewardIncome>>('/data/admire-income')
/**
 * The statistics sit under a second `data` inside the payload.
 */
export const detailedNewData = get.object<Ids<'news'>, Answer<{ data: WorkStatistics }>>('/data/work')

// Homepages
export const getPersonalHomeInfo = get.object<Ids<'uid'>, Answer<PersonalHomepage>>('/user/new/info')
export const getPersonalHomeNewsList = get.object<WorksArg, NestedPage<FeedItem>>('/api/news/my_news')
export const getPersonalHomeLinkList = get.object<LinksArg, ResourcePage<NewsItem>>('/user/new/news_list')
export const getMechanismHomeInfo = get.object<ByUuid, Answer<AgencyHomepage>>('/my/agency/info')
/**
 * An agency's items come as a `ResourcePage`, a person's from `getPersonalHomeNewsList` as a
 * `NestedPage`, so a homepage that serves both must read the two page shapes separately.
 */
export const getMechanismHomeNewsList = get.object<AgencyWorksArg, ResourcePage<NewsItem>>('/my/agency/news')

// Rewards and orders
export const rewardPost = create.body<RewardArg, Answer<{ commodity: Id }>>('/news/{new}/reward')
/**
 * `Pick` exposes the payment state alone. `getOrder` in `payment.ts` asks the same address and
 * declares the whole order.
 */
export const queryOrder = get.params<Ids<'order'>, Answer<Pick<Order, 'pay_statu'>>>('/order/{order}/check')

// The property market of a region
export const roomStatistics = get.object<Market, Answer<RegionFigures>>('/room/room/statistics')
export const roomLineStatistics = get.object<Market & Months, Answer<RegionMonth[]>>('/room/room/line/statistics')
/**
 * The averages are plain numbers without a month, unlike the `RegionMonth` entries of
 * `roomLineStatistics` for the same argument.
 */
export const roomAverageStatistics = get.object<Market & Months, Answer<number[]>>('/room/room/average/statistics')

// Other areas
export const projectApply = create.body<Ids<'room_id' | 'active_id'>, Done>('/room/new/project/apply')

// Part of the interface, called by no page
export const drafts = post.body('/news/draft_box')
export const userLike = post.body<Bag, Answer<LikedEntry[]>>('/news/of_like')
export const vote = post.body<Act<'vote'> & { vote: string }, Done>(ACTION)
export const worksCenterCircleList = get.params<Query<ByAuthor>, NestedPage<CircleWork>>(
  '/user/creator/works/circle-works',
)
export const homeFixed = get.params<{ type: string }>('/news/{type}/fixed')
export const homeHots = get.params<FeedArg, Answer<NewsItem[]>>('/news/{type}/list?page={page}')
export const homeProperty = get.params<{ type: string }>('/news/{type}/list')
export const homeRecommendNews = get.params('/news/home/recommend/list')
/**
 * Has the same address and types as `topNewsList`.
 */
export const topicNewsList = get.params<Query<TopicArg>, Answer<Work[]>>('/communal/news/index')
export const newsTagDelete = post.body('/news/tag/delete')
export const createCenterNewsCount = get.object('/user/creator/works/newstype-count')
/**
 * Takes the author's id, like `userBlockNews` in `lookup.ts`. `userBlock` takes the item instead
 * and may learn the author's id from the answer.
 */
export const blockComment = post.body<Ids<'block_uid'>, Done>('/news/block/user')
export const commentTypeList = get.path<{ type: string }, Answer<CommentEntry[]>>('/comment/{type}/list')
/**
 * Reaches the same address as `blackUserCancel` in `mine.ts`, but the placeholder is called
 * `user`, so the id must be passed under that name.
 */
export const relieveBlock = post.body<Ids<'user'>, Done>('/news/{user}/unblock/attitude')
export const extensionCom = get.params<Query, Commodity[]>('/order/commodity')
/**
 * Posts to the address that `placeOrder` in `payment.ts` uses, but sends the argument whole,
 * whereas `placeOrder` takes `commodity` out of the body.
 */
export const unifiedPayment = create.body<PaymentArg, Answer<PlacedOrder>>('/order/{commodity}/make')
/** Asks the map service where a point lies. */
export const positionL = get.path<Point, MapAnswer>(() => {
  // Runs each time the request is prepared, so a key that changes after loading still takes
  // effect. The key brings its own '&': without one the query starts at 'location=' and holds no
  // empty 'key='. Encoding keeps a '&' inside the key from splitting the query.
  const key = settings.mapKey ? `key=${encodeURIComponent(settings.mapKey)}&` : ''
  // `{lng}` and `{lat}` have no dollar sign, so they stay as text here and are filled from the
  // `Point` afterwards. Longitude comes first: 118.1 and 24.5 give 'location=118.1,24.5'.
  return `${settings.mapHost}/v3/geocode/regeo?${key}location={lng},{lat}`
})
export const homeCollect = get.params<Query, Answer<NewsItem[]>>('/news/collect')
export const userComment = post.body<Bag, Answer<CommentEntry[]>>('/news/of_comment')
export const userHistory = post.body<Bag, Answer<HistoryEntry[]>>('/news/of_view')
export const delectNewsOf_view = del.body<Ids<'id'>, Done>('/news/of_view/{id}')
export const homePayment = post.body('/wechat/order')
export const homeAlipay = post.body('/alipay/order')
