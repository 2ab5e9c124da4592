import { cancelFollow, userAttention } from '@/api/news'
import type { Id } from '@/model/answer'
import { bus } from '@/platform/bus'
import { optimisticUpdate } from '@/composables/action'
import { Viflogin } from '@/store/login'

interface Follow {
  author: Id
  on: boolean
  /** The item whose follow button was tapped. */
  newsId?: Id
  show?(): () => void
}

const WINDOW = 500
let last: { author?: Id; at: number } = { at: 0 }

/** Ignores a second tap on the same person within half a second. */
export async function follow({ author, on, newsId, show = () => () => {} }: Follow): Promise<boolean | undefined> {
  if (!Viflogin()) return undefined
  if (last.author === author && Date.now() - last.at < WINDOW) return undefined
  last = { author, at: Date.now() }
  const accepted = await optimisticUpdate(`follow ${author}`, show, () =>
    (on ? userAttention : cancelFollow)({ follow_id: author, news_id: newsId }),
  )
  if (accepted) bus.emit(on ? 'followSuccess' : 'followCancel', { uid: author })
  return accepted
}
