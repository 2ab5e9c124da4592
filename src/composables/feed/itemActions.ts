/** What a reader does with the items that a page shows in full: like, collect, share, follow the author. */
import { homeShare } from '@/api/news'
import { isOwnId } from '@/composables/account/self'
import type { Id } from '@/model/answer'
import type { NewsItem } from '@/model/news'
import { heat } from '@/model/tracking'
import { useBus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { isOn, toNum } from '@/utils/flags'
import { follow } from './follow'
import { useMarkChanges } from './itemChange'
import { markItem, isFirstTap, type MarkKind, type Unlike } from './marks'
import { changeFields } from '@/composables/action'
import { sameId } from '@/utils/sameId'
import { reportHeat } from './tracking'

const marks = {
  like: { flag: 'is_like', count: 'like_count' },
  collect: { flag: 'is_flow', count: 'collection_number' },
} as const

interface Options {
  /** The page's items. The same item or author may be among them more than once. */
  items(): (NewsItem | undefined)[]
  /** Whether liking or collecting an item also changes the counts on the page. */
  counting?: boolean
  uncollected?: string
  unlike?: Unlike
  /** Whether following the author raises the item's popularity figure `hots`, and unfollowing lowers it. */
  heats?: boolean
  /** Loads the items again after a follow, because the reader may now be allowed to comment. */
  reload?(): unknown
}

export function useItemActions({ items, counting, uncollected = '取消收藏', unlike, heats, reload }: Options) {
  function changeAll(fits: (item: NewsItem) => boolean, values: (item: NewsItem) => Partial<NewsItem>) {
    const back = items().flatMap((item) => (item && fits(item) ? changeFields(item, values(item)) : []))
    return () => back.forEach((putBack) => putBack())
  }

  useMarkChanges(items, {
    like: ['is_like', counting ? 'like_count' : undefined],
    collect: ['is_flow', counting ? 'collection_number' : undefined],
  })
  const showFollow = (author: Id | undefined, on: boolean) =>
    changeAll(
      ({ writer }) => sameId(writer?.id, author),
      () => ({ is_subscribe: on }),
    )
  useBus('followSuccess', ({ uid }: { uid?: Id }) => void showFollow(uid, true))
  useBus('followCancel', ({ uid }: { uid?: Id }) => void showFollow(uid, false))

  async function mark(item: NewsItem, kind: MarkKind) {
    const { uuid } = item
    const { say } = currentPage()!
    const { flag, count } = marks[kind]
    const [first = item, ...copies] = items().filter((one): one is NewsItem => one?.uuid === uuid)
    const shown = { flag, count: counting ? count : undefined, unlike }
    const { on, accepted, done, failed } = await markItem(kind, uuid, [first, ...copies], shown)
    if (accepted) say(kind === 'collect' && !on ? uncollected : done)
    else if (accepted === false) ShowToast(failed)
  }
  const tapped = (kind: MarkKind) => (item: NewsItem) => {
    if (isFirstTap() && Viflogin()) void mark(item, kind)
  }

  const isOwn = ({ writer }: NewsItem) => isOwnId(writer?.id)

  return {
    like: tapped('like'),
    collect: tapped('collect'),

    canFollow: (item: NewsItem) => Boolean(item.writer?.id) && !isOn(item.anonymous) && !isOwn(item),

    async subscribe(item: NewsItem, opener: { uid?: Id; newsId?: Id } = {}) {
      const author = item.writer.id
      if (isOwn(item)) return ShowToast('不可以关注自己')
      const on = !isOn(item.is_subscribe)
      const { say } = currentPage()!
      const accepted = await follow({
        author,
        on,
        newsId: heats ? item.id : undefined,
        show: () => showFollow(author, on),
      })
      if (!accepted) return
      say(on ? '关注成功' : '已取消关注')
      if (item.comment_user === 0) reload?.()
      if (heats) reportHeat(opener.newsId ?? item.id, opener.uid ?? author, on ? heat.follow : heat.unfollow)
    },

    /** For the share sheet. `comment`, in spite of its name, stands for collecting the item. */
    async shared(what: 'share' | 'comment', uuid: string) {
      const item = items().find((one) => one?.uuid === uuid)
      if (what === 'comment') return item && mark(item, 'collect')
      await homeShare({ new: uuid, type: 'share' }).then(
        () =>
          changeAll(
            (one) => one.uuid === uuid,
            (one) => ({ is_share: true, share_count: toNum(one.share_count) + 1 }),
          ),
        () => {}, // the share is done, only counting it has failed
      )
    },
  }
}
