/** What taps on the cards of a feed do, such as to open an item, like it or follow its author. */
import { ref, type Ref } from 'vue'
import { changeFields } from '@/composables/action'
import type { Id } from '@/model/answer'
import { authorOf, type FeedItem } from '@/model/feed'
import { behaviour, type Behaviour } from '@/model/tracking'
import { useBus } from '@/platform/bus'
import { ShowToast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'
import { useCloseMenu, type CloseMenu } from './closeMenu'
import { follow } from './follow'
import { useItemChanges } from './itemChange'
import { markItem, isFirstTap, type MarkKind } from './marks'
import { useOpenItem, type OpenOptions } from './openItem'
import { useShareItem, type ShareOptions } from './shareItem'
import { reportBehaviour } from './tracking'

type Action = 'like' | 'unlike' | 'collect' | 'uncollect' | 'follow' | 'unfollow'
interface Outcome {
  done: string
  failed?: string
}
const followed: Outcome = { done: '关注成功', failed: '关注失败请重试' }
const unfollowed: Outcome = { done: '已取消关注', failed: '取消关注失败' }

export interface FeedOptions extends OpenOptions, ShareOptions {
  /** Records that went through `toFeedItem()`. */
  list: Ref<FeedItem[]>
  /** Whether likes, collects and shares are also sent by `reportBehaviour`. True by default. */
  reports?: boolean
  /** Whether `reportBehaviour` sends the author's id with a like, in place of the reader's. */
  likeNamesAuthor?: boolean
  /** Follows made on other pages show here, too. */
  followEvents?: boolean
  /** A list to load again after an action such as a like. */
  after?: { reload(): Promise<unknown> }
  texts?: Partial<Record<Action, string>>
  /** Whether a failed like or collect also shows the app's own message, such as "点赞失败请重试". */
  ownFailureText?: boolean
}

export interface FeedInteraction {
  /** The card's events, for `v-on`. */
  events(item: FeedItem): Record<string, () => void>
  /** Call it when the last requested share is done. */
  clickShare(): Promise<void>
  close: CloseMenu<FeedItem>
  /** Whether polls show all their options: one flag for all polls of the list. */
  showAllOption: Ref<boolean>
}

const marks = {
  like: { flag: 'is_like', count: 'like_number', codes: [behaviour.unlike, behaviour.like] },
  collect: { flag: 'is_follow', count: 'collection_number', codes: [behaviour.uncollect, behaviour.collect] },
} as const

export function useFeedInteraction(options: FeedOptions): FeedInteraction {
  const { list, reports = true } = options
  const { say } = usePage()
  const close = useCloseMenu(list)
  useItemChanges(() => list.value)
  const { open, openAuthor, lastAuthor } = useOpenItem(options)

  const learn = (item: FeedItem, code: Behaviour, author?: Id) => reports && reportBehaviour(item.id, code, author)
  const { forward, clickShare } = useShareItem(list, options, (item) => {
    learn(item, behaviour.share)
    void options.after?.reload()
  })

  function settle(accepted: boolean | undefined, action: Action, { done, failed }: Outcome) {
    if (accepted) {
      say(options.texts?.[action] ?? done)
      void options.after?.reload()
    } else if (accepted === false && failed) ShowToast(failed)
  }

  async function mark(item: FeedItem, kind: MarkKind) {
    const { uuid } = item
    if (!uuid || !isFirstTap() || !Viflogin()) return
    const { codes, ...places } = marks[kind]
    const { on, accepted, done, failed } = await markItem(kind, uuid, [item], places)
    const author = kind === 'like' && options.likeNamesAuthor ? authorOf(item) : undefined
    settle(accepted, on ? kind : `un${kind}`, { done, failed: options.ownFailureText ? failed : undefined })
    if (accepted) learn(item, codes[Number(on)]!, author)
  }

  function markFollowed(author: Id, on: boolean) {
    const back = list.value
      .filter((item) => item.user && String(authorOf(item)) === String(author))
      .map(({ user }) => changeFields(user!, { is_subscribe: on }))
    return () => back.forEach((putBack) => putBack())
  }

  async function subscribe(item: FeedItem) {
    const author = authorOf(item)
    if (!author) return
    const on = !isOn(item.user?.is_subscribe)
    const accepted = await follow({ author, on, newsId: item.newsId, show: () => markFollowed(author, on) })
    settle(accepted, on ? 'follow' : 'unfollow', on ? followed : unfollowed)
  }

  if (options.followEvents) {
    const hear = (on: boolean) => (followed?: { uid?: Id }) => {
      const author = followed?.uid ?? lastAuthor()
      if (author) markFollowed(author, on)
    }
    useBus('followSuccess', hear(true))
    useBus('followCancel', hear(false))
  }

  return {
    events: (item) => ({
      handleContent: () => open(item),
      handleAvatar: () => openAuthor(item),
      handleSubscribe: () => void subscribe(item),
      handleForward: () => forward(item),
      handleCollect: () => void mark(item, 'collect'),
      handleLike: () => void mark(item, 'like'),
      handleClose: () => close.ask(item),
    }),
    clickShare,
    close,
    showAllOption: ref(false),
  }
}
