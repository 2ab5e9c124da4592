/** The feeds, and what they learn from their readers. */
import * as lookup from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import { newsType } from '../../../src/model/news'
import { heat } from '../../../src/model/tracking'
import { lightRow } from '../../../src/utils/lightRow'
import { answer, refuse, type Ask } from '../../answers'
import { done, ok, paged } from '../../lists'
import { hotWords } from '../../data/choices'
import { findPost } from '../../data/circlePosts'
import { isVisible } from '../../data/circleRights'
import { excerpt } from '../../data/circleViews'
import { latestItems, recommendedPage, questionsPage, hiddenRecords } from '../../data/feeds'
import { itemOf, items, hiddenItems } from '../../data/news'
import { showCard, showFeedCard, showItem } from '../../data/newsViews'
import { isWanted, mayRead } from '../../data/newsRights'
import { mayRead as mayReadRoom } from '../../data/roomRights'
import { findRoom } from '../../data/rooms'
import { pinnedItems } from '../../samples/newsSamples'
import { report } from '../report/reports'

// `showCard` would leave out fields that the app needs here, such as a video's topics.
answer([news.homeVideoList, news.homePage1], (ask) =>
  ok({ data: { recommend: latestItems(ask, newsType.video).map((item) => lightRow(showItem(item, ask.me))) } }),
)
// Strips of videos are lists among the items.
answer(news.homeRecommendNewsList, (ask) => ok({ data: { recommend: recommendedPage(ask) as never } }))
answer(news.homeHotsList, (ask) =>
  ok({ data: latestItems(ask, newsType.micro, newsType.vote).map((item) => lightRow(showFeedCard(item, ask.me))) }),
)
// This feed names the cards by the codes of `news_type`.
answer(news.homesDepthList, (ask) =>
  ok({
    data: latestItems(ask, newsType.article, newsType.vote).map((item) => ({
      ...lightRow(showCard(item, ask.me)),
      newsType: item.news_type,
    })),
  }),
)
answer(news.homeQuestionList, (ask) => ok({ data: questionsPage(ask) }))

answer(news.recommendTopList, (ask) =>
  ok(pinnedItems.filter((item) => isWanted(item, ask.me)).map((item) => lightRow(showCard(item, ask.me)))),
)

const { article, video, micro, question, vote } = newsType
const kinds = new Map<string, number[]>(
  Object.entries({
    video: [video],
    qa: [question],
    recommend: [article, micro, vote],
    settle_down: [article, video, micro, question],
    hots: [article, micro],
  }),
)
answer([news.homePage, news.homeHots, news.homePageLocal, news.homeProperty, news.problemQA], (ask) => {
  const type = ask.text('type')
  const rows = items.filter((item) => kinds.get(type)?.includes(item.news_type) && isWanted(item, ask.me))
  if (type === 'hots') rows.sort((a, b) => b.heat - a.heat)
  const show = type === 'video' ? showItem : showCard
  return { ...paged(ask, rows, (item) => lightRow(show(item, ask.me))), search: hotWords }
})

answer(news.homeRecommend, (ask) => {
  const named = itemOf(ask.text('news'))
  const beside = mayRead(named, ask.me) ? named : undefined
  const near = items.filter(
    (item) =>
      item !== beside &&
      item.news_type === newsType.article &&
      item.topics[0] === beside?.topics[0] &&
      isWanted(item, ask.me),
  )
  return near.slice(0, ask.number('take', 3)).map((item) => lightRow(showCard(item, ask.me)))
})

// What a reader doesn't want to see

function hide(ask: Ask) {
  const me = ask.user()
  const key = ask.text('news_id') || ask.text('new')
  const item = itemOf(key)
  const other = findRoom(key)?.id ?? Number(key)
  if (item) hiddenItems.set(me, item.id, true)
  else if (other) hiddenRecords.set(me, other, true)
  else refuse(422, '请选择内容')
  return done
}
answer(lookup.infoUninterested, hide)
answer(news.uninterested, hide)
function titleFor({ me }: Ask, key: string): string | undefined {
  const [room, post] = [findRoom(key), findPost(key)]
  if (room && mayReadRoom(room, me)) return room.name
  return post && isVisible(post, me) ? excerpt(post, me) : undefined
}
answer(lookup.infoReport, (ask) => {
  ask.user()
  const key = ask.text('news_id')
  const [item, title] = [itemOf(key), titleFor(ask, key)]
  if (!item && !title) refuse(404, '内容不存在或已删除')
  report(ask, { item, title, reason: ask.text('report_desc') })
  return hide(ask)
})

// What the feed learns from

const heats: Record<number, number> = {
  [heat.open]: 1,
  [heat.comment]: 3,
  [heat.chat]: 2,
  [heat.follow]: 5,
  [heat.unfollow]: -5,
}
answer(news.actionHots, (ask) => {
  const item = itemOf(ask.text('news_id'))
  if (item) item.heat = Math.max(0, item.heat + (heats[ask.number('action')] ?? 0))
  return done
})
answer(news.actionNews, () => done)
answer(news.actionRead, (ask) => {
  const item = itemOf(ask.text('news_id'))
  if (item) item.reads++
  return done
})
