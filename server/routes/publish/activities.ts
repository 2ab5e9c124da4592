/** Creation activities. */
import * as news from '../../../src/api/news'
import { contentKind } from '../../../src/model/publish'
import { answer, type Ask } from '../../answers'
import { items, type Item } from '../../data/news'
import { showCard } from '../../data/newsViews'
import { isWanted } from '../../data/newsRights'
import { uuidOf } from '../../data/seed'
import { ok } from '../../lists'

const activities = ['我家的第一束光', '看房路上的小事', '旧房变新家', '写给十年后的小区', '一顿饭的厨房'].map(
  (title, at) => ({
    uuid: uuidOf('activity', at),
    title,
    /** Original items that name no activity are found by this word. */
    word: ['傍晚', '看房', '改', '小区', '厨房'][at]!,
  }),
)
answer(news.activityList, () => ok(activities.map(({ uuid, title }) => ({ uuid, title }))))
answer(news.activityDetail, (ask: Ask) => {
  const activity = activities.find(({ uuid }) => uuid === ask.text('activity'))
  if (!activity) return ok([])
  // Many sample texts begin with the same words. Only the first of these takes part in the activity.
  const openings = new Set<string>()
  const isFitting = ({ title, body, is_original }: Item) => {
    const opening = (title || body).slice(0, 3)
    if (is_original !== contentKind.original || !(title + body).includes(activity.word) || openings.has(opening))
      return false
    openings.add(opening)
    return true
  }
  const joined = items.filter(
    (item) => isWanted(item, ask.me) && (item.activity ? item.activity === activity.uuid : isFitting(item)),
  )
  return ok(
    joined.slice(0, 40).map((item) => {
      const card = showCard(item, ask.me)
      return { ...card, username: card.writer.nickname }
    }),
  )
})
