/** What a tap on a feed card does, the same in every feed. */
import { ref, type Ref } from 'vue'
import { change, toggle } from '@/composables/action'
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
import { tellItemChange, useItemChanges } from './itemChange'
import { sendMark, tapWindow } from './marks'
import { useOpenItem, type OpenOptions } from './openItem'
import { useShareItem, type ShareOptions } from './shareItem'
import { reportBehaviour } from './tracking'

const successTexts = {
  collect: '收藏成功',
  uncollect: '取消收藏成功',
  like: '点赞成功',
  unlike: '取消点赞成功',
  follow: '关注成功',
  unfollow: '已取消关注',
}
const failureTexts = {
  collect: '收藏失败请重试',
  uncollect: '取消收藏失败请重试',
  like: '点赞失败请重试',
  unlike: '取消点赞失败请重试',
  follow: '关注失败请重试',
  unfollow: '取消关注失败',
}
type Action = keyof typeof successTexts

export interface FeedOptions extends OpenOptions, ShareOptions {
  /** Records that went through `toFeedItem()`. */
  list: Ref<FeedItem[]>
  /** Whether the feed learns from likes, collects and shares. */
  reports?: boolean
  /** The report of a like carries the author's id in place of the reader's. */
  likeNamesAuthor?: boolean
  /** Follows made on other pages show here, too. */
  followEvents?: boolean
  /** Loads the list again after an action, instead of changing the item alone. */
  after?: { reload(): Promise<unknown> }
  texts?: Partial<Record<Action, string>>
  /** After the server's message for a failed like or collect, show one of the feed's own. A failed follow always
   *  does. */
  ownFailureText?: boolean
}

export interface FeedInteraction {
  /** The card's events, for `v-on`. */
  events(item: FeedItem): Record<string, () => void>
  /** Call it when the last requested share is done. */
  clickShare(): Promise<void>
  close: CloseMenu<FeedItem>
  /** Opening all options of one poll opens those of every poll in the list. */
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

  function settled(accepted: boolean | undefined, action: Action): accepted is true {
    if (accepted) {
      say(options.texts?.[action] ?? successTexts[action])
      void options.after?.reload()
    } else if (accepted === false && (options.ownFailureText || action.endsWith('follow')))
      ShowToast(failureTexts[action])
    return accepted === true
  }

  async function mark(item: FeedItem, kind: keyof typeof marks) {
    const { uuid } = item
    if (!uuid || !tapWindow() || !Viflogin()) return
    const { codes, ...places } = marks[kind]
    const on = !isOn(item[places.flag])
    const accepted = await toggle(`${kind} ${uuid}`, [item], places, () => sendMark[kind](uuid, on))
    if (accepted) tellItemChange({ uuid, [kind]: on })
    const author = kind === 'like' && options.likeNamesAuthor ? authorOf(item) : undefined
    if (settled(accepted, on ? kind : `un${kind}`)) learn(item, codes[Number(on)]!, author)
  }

  function markFollowed(author: Id, on: boolean) {
    const back = list.value
      .filter((item) => item.user && String(authorOf(item)) === String(author))
      .map(({ user }) => change(user!, { is_subscribe: on }))
    return () => back.forEach((putBack) => putBack())
  }

  async function subscribe(item: FeedItem) {
    const author = authorOf(item)
    if (!author) return
    const on = !isOn(item.user?.is_subscribe)
    const accepted = await follow({ author, on, newsId: item.newsId, show: () => markFollowed(author, on) })
    settled(accepted, on ? 'follow' : 'unfollow')
  }

  if (options.followEvents) {
    const hear = (on: boolean) => (followed?: { uid?: Id }) => {
      // An event that names nobody is about the author of the last opened item.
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
