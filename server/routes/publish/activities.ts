/** Creation activities. */
import * as news from '../../../src/api/news'
import { answer, type Ask } from '../../answers'
import { items } from '../../data/news'
import { isWanted, showCard } from '../../data/newsViews'
import { uuidOf } from '../../data/seed'
import { ok } from '../../lists'

const activities = ['我家的第一束光', '看房路上的小事', '旧房变新家', '写给十年后的小区', '一顿饭的厨房'].map(
  (title, at) => ({
    uuid: uuidOf('activity', at),
    title,
    /** The subject whose posts stand in it from the start. */
    word: ['傍晚', '看房', '改', '小区', '厨房'][at]!,
  }),
)
answer(news.activityList, () => ok(activities.map(({ uuid, title }) => ({ uuid, title }))))
answer(news.activityDetail, (ask: Ask) => {
  const activity = activities.find(({ uuid }) => uuid === ask.text('activity'))
  if (!activity) return ok([])
  const joined = items.filter(
    (item) =>
      isWanted(item, ask.me) &&
      (item.activity === activity.uuid ||
        (!item.activity && item.is_original === 1 && item.title.includes(activity.word))),
  )
  return ok(
    joined.slice(0, 40).map((item) => {
      const card = showCard(item, ask.me)
      return { ...card, username: card.writer.nickname }
    }),
  )
})
