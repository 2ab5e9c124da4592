/** Reports, and each reporter's own list of them. */
import * as lookup from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import { answer, refuse, type Ask } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { itemOf, type Item } from '../../data/news'
import { showCard } from '../../data/newsViews'
import { mayRead } from '../../data/newsRights'
import { userOf } from '../../data/people'
import { fileReport, reports } from '../../data/reports'
import { done, paged } from '../../lists'
import { itemFor } from '../feed/access'

interface About {
  item?: Item
  user?: number
  title?: string
  /** The reason, if the report comes without the fields of the report form. */
  reason?: string
}

export function report(ask: Ask, { item, user, title, reason }: About): void {
  const me = ask.user()
  const report_reason1 = reason ?? ask.text('report_reason1')
  if (!report_reason1) refuse(422, '请选择举报理由')
  fileReport({
    by: me.id,
    item: item?.id,
    user,
    title,
    report_reason1,
    report_reason2: ask.text('report_reason2'),
    report_desc: reason ? '' : ask.text('report_desc'),
  })
}

answer(news.homeReport, (ask) => {
  ask.user()
  report(ask, { item: itemFor(ask, ask.text('new')) })
  return done
})

answer(lookup.userReport, (ask) => {
  ask.user()
  const user = userOf(ask.text('by_uid')) ?? refuse(422, '请选择要举报的用户')
  report(ask, { user: user.id })
  return done
})

answer([news.userReport, news.browseFavoritesList.of_report], (ask) => {
  const me = ask.user()
  const own = ownOf(me, reports)
  const whole = ask.arg.page === undefined ? { ...ask, limit: own.length || 1 } : ask
  return paged(whole, own, ({ by: _, user, item, ...entry }) => {
    const about = itemOf(item)
    return { ...entry, nickname: userOf(user)?.nickname, news: mayRead(about, me) ? showCard(about, me) : undefined }
  })
})
