/** Reports to the server what readers do. Nothing waits for these calls, and failures are ignored. */
import { actionHots, actionNews, actionRead } from '@/api/news'
import { QUIET } from '@/api/client'
import type { Id } from '@/model/answer'
import { heat, type Behaviour, type Heat } from '@/model/tracking'
import { storedSession } from '@/store/session'

/** With `author`, the report names the item's author in place of the user. */
export function reportBehaviour(news_id: Id | undefined, action: Behaviour, author?: Id): void {
  const uid = author ?? storedSession()?.userinfo.id
  if (news_id && uid) actionNews({ uid, news_id, action }, QUIET).catch(() => {})
}

/** Reports an action that raises or lowers the item's heat: the figure `hots`, which shows how popular it is. `uid` is
 *  the item's author. */
export function reportHeat(news_id: Id | undefined, uid: Id | undefined, action: Heat = heat.open): void {
  if (news_id) actionHots({ uid: uid ?? 0, news_id, action }, QUIET).catch(() => {})
}

export function reportRead(news_id: Id | undefined): void {
  if (news_id) actionRead({ news_id }, QUIET).catch(() => {})
}
