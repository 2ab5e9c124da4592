/** What a tap on a feed card does, the same in every feed. */
import { ref, type Ref } from 'vue'
import { homeCollectActive, homeLike, homeShare } from '@/api/news'
import type { Flag, Id } from '@/model/answer'
import { authorOf, type FeedItem } from '@/model/feed'
import { newsType } from '@/model/news'
import { shareLayout, type Shared, type ShareLayout } from '@/model/share'
import { bus, useBus } from '@/platform/bus'
import { pageRecord, push } from '@/platform/pages'
import { isLoggedIn, ShowToast, Viflogin } from '@/utils/common'
import { isOn, toNum } from '@/utils/flags'
import { bodyText } from '@/model/bodyText'
import { behaviour, type Behaviour } from '@/model/tracking'
import { useCloseMenu, type CloseMenu } from './closeMenu'
import { follow } from './follow'
import { tellItemChange, useItemChanges } from './itemChange'
import { atOnce, change } from '@/composables/action'
import { cut } from '@/utils/written'
import { reportBehaviour, reportHeat, reportRead } from './tracking'

export interface ShareRequest {
  shareLabel: ShareLayout
  uuid: string
  is_flow: Flag
  /** The item's text. */
  priveiw: string
  contentShare: string
  cover?: string
  shareId: FeedItem
  shareIndex: number
  promote?: string
  pageType?: string
}

/** What the share sheet takes of a feed's request. */
export function sharedOf(request: ShareRequest): Shared {
  const { shareLabel: label, uuid, is_flow, priveiw: title, contentShare: content, cover, promote, shareId } = request
  return { label, uuid, kind: shareId?.news_type, is_flow, title, content, cover, promote }
}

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

export interface FeedOptions {
  /** Records that went through `toFeedItem()`. */
  list: Ref<FeedItem[]>
  /** `home`: the home page opens its share sheet and calls `clickShare()` of the list that `pageType` names. */
  share?:
    | { via: 'home'; pageType: 'recommendPop' | 'hotPop' | 'localhousePop' | 'im' }
    | { via: 'own'; open(request: ShareRequest): void }
  /** A guest may share, too; that is not counted. */
  guestsShare?: boolean
  /** Follows the author's name in the share's text. */
  shareText?: string
  /** When a share counts: once it is done, or as soon as the sheet opens. */
  countShare?: 'done' | 'open'
  /** Whether the feed learns from likes, collects and shares. */
  reports?: boolean
  /** The report of a like carries the author's id in place of the reader's. */
  likeNamesAuthor?: boolean
  /** Shows whom the reader follows on other pages. */
  followEvents?: boolean
  /** Further query members of the pages that open. */
  pass?: { video?: ('newsId' | 'hots')[]; article?: 'hots'[] }
  avatarNeedsLogin?: boolean
  /** A tap on an avatar does nothing. */
  stillAvatars?: boolean
  /** Loads the list again after an action, instead of changing the item alone. */
  after?: { reload(): Promise<unknown> }
  texts?: Partial<Record<Action, string>>
  /** Says that a like or collect failed after the server has said why; a failed follow always does. */
  ownFailureText?: boolean
}

export interface FeedInteraction {
  /** The card's events, for `v-on`. */
  events(item: FeedItem): Record<string, () => void>
  /** The share that was asked for last is done. */
  clickShare(): Promise<void>
  close: CloseMenu<FeedItem>
  /** Opening all options of one poll opens those of every poll in the list. */
  showAllOption: Ref<boolean>
}

const WINDOW = 500
let lastTap = -WINDOW
/** Likes and collects share one window: a tap within it is dropped. */
export function tapWindow(): boolean {
  const now = performance.now()
  if (now - lastTap < WINDOW) return false
  lastTap = now
  return true
}

const toggles = {
  like: {
    flag: 'is_like',
    count: 'like_number',
    send: (uuid: string, on: boolean) => homeLike({ new: uuid, type: on ? 'like' : 'unlike' }),
    codes: [behaviour.unlike, behaviour.like],
  },
  collect: {
    flag: 'is_follow',
    count: 'collection_number',
    send: (uuid: string, on: boolean) => homeCollectActive({ new: uuid, type: on ? 'collect' : 'uncollect' }),
    codes: [behaviour.uncollect, behaviour.collect],
  },
} as const

/** What most taps open is fetched once the first cards are there, so that the first tap is as quick as the others. */
const fetchArticlePage = () =>
  void pageRecord('pages/home/informationDetails/index')
    ?.load()
    .catch(() => {})

export function useFeedInteraction(options: FeedOptions): FeedInteraction {
  setTimeout(fetchArticlePage, 3000)
  const { list, share, pass = {}, reports = true } = options
  const close = useCloseMenu(list)
  useItemChanges(() => list.value)
  /** The author of what was opened last: a follow that names nobody is theirs. */
  let remembered: Id | undefined
  let shared: FeedItem | undefined

  const learn = (item: FeedItem, code: Behaviour, author?: Id) => reports && reportBehaviour(item.id, code, author)

  function settled(accepted: boolean | undefined, action: Action): accepted is true {
    if (accepted) {
      ShowToast(options.texts?.[action] ?? successTexts[action])
      void options.after?.reload()
    } else if (accepted === false && (options.ownFailureText || action.endsWith('follow')))
      ShowToast(failureTexts[action])
    return accepted === true
  }

  async function toggle(item: FeedItem, kind: keyof typeof toggles) {
    const { uuid } = item
    if (!uuid || !tapWindow() || !Viflogin()) return
    const { flag, count, send, codes } = toggles[kind]
    const on = !isOn(item[flag])
    const values = { [flag]: on, [count]: Math.max(0, toNum(item[count]) + (on ? 1 : -1)) }
    const accepted = await atOnce(
      `${kind} ${uuid}`,
      () => change(item, values),
      () => send(uuid, on),
    )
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
    if (!author || !Viflogin()) return
    const on = !isOn(item.user?.is_subscribe)
    const accepted = await follow({ author, on, newsId: item.newsId, show: () => markFollowed(author, on) })
    settled(accepted, on ? 'follow' : 'unfollow')
  }

  if (options.followEvents) {
    const hear = (on: boolean) => (followed?: { uid?: Id }) => {
      const author = followed?.uid ?? remembered
      if (author) markFollowed(author, on)
    }
    useBus('followSuccess', hear(true))
    useBus('followCancel', hear(false))
  }

  function open(item: FeedItem) {
    const { id, uuid, hots } = item
    if (!uuid) return
    remembered = authorOf(item)
    const more = (names: readonly ('newsId' | 'hots')[] = []) =>
      Object.fromEntries(names.map((name) => [name, name === 'newsId' ? id : hots]))
    if (item.news_type === newsType.question) return void push({ path: '/pages/topic/topic', query: { uuid } })
    if (item.news_type === newsType.answer)
      return void push({ path: '/pages/home/informationDetails/qaDetails', query: { uuid } })
    reportRead(id)
    if (item.news_type === newsType.video)
      return void push({ path: '/pages/video/listLook/index/index', query: { id: uuid, ...more(pass.video) } })
    reportHeat(id, remembered)
    const promote = (isOn(item.promotes) && item.promote) || 'promote'
    const query = { uuid, promote, uid: remembered, newsId: id, ...more(pass.article) }
    void push({ path: '/pages/home/informationDetails/index', query })
  }

  function openAuthor(item: FeedItem) {
    const author = authorOf(item)
    if (!author || options.stillAvatars || (options.avatarNeedsLogin && !Viflogin())) return
    remembered = author
    void push({ path: '/pages/mi/information/ownHomepage', query: { id: author } })
  }

  async function clickShare() {
    const sharing = shared
    if (!sharing?.uuid || !isLoggedIn()) return
    try {
      await homeShare({ new: sharing.uuid, type: 'share' })
    } catch {
      return
    }
    const item = list.value.find(({ uuid }) => uuid === sharing.uuid)
    if (item) change(item, { share_number: toNum(item.share_number) + 1, is_share: true })
    learn(sharing, behaviour.share)
    void options.after?.reload()
  }

  function forward(item: FeedItem) {
    if (!item.uuid || !share || !(options.guestsShare || Viflogin())) return
    shared = item
    const request: ShareRequest = {
      shareLabel: shareLayout.targets,
      uuid: item.uuid,
      is_flow: item.is_follow,
      priveiw: cut(bodyText(item.news_type, item.detail?.content), 100),
      contentShare: (item.user?.nickname ?? '') + (options.shareText ?? '发布了一条微文，邀请你查看'),
      cover: item.cover?.[0],
      shareId: item,
      shareIndex: list.value.indexOf(item),
      promote: item.promote,
    }
    if (share.via === 'own') share.open(request)
    else bus.emit('homePageShare', { ...request, pageType: share.pageType })
    if (options.countShare === 'open') void clickShare()
  }

  return {
    events: (item) => ({
      handleContent: () => open(item),
      handleAvatar: () => openAuthor(item),
      handleSubscribe: () => void subscribe(item),
      handleForward: () => forward(item),
      handleCollect: () => void toggle(item, 'collect'),
      handleLike: () => void toggle(item, 'like'),
      handleClose: () => close.ask(item),
    }),
    clickShare,
    close,
    showAllOption: ref(false),
  }
}
