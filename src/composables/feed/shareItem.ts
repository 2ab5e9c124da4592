/** Shares an item of a feed, and counts it. */
import type { Ref } from 'vue'
import { homeShare } from '@/api/news'
import { changeFields } from '@/composables/action'
import type { Flag } from '@/model/answer'
import { publicPart } from '@/model/bodyText'
import type { FeedItem } from '@/model/feed'
import { newsType } from '@/model/news'
import { shareLayout, type Shared, type ShareLayout } from '@/model/share'
import { bus } from '@/platform/bus'
import { isLoggedIn, Viflogin } from '@/store/login'
import { toNum } from '@/utils/flags'
import { cut } from '@/utils/written'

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

export function sharedOf(request: ShareRequest): Shared {
  const { shareLabel: label, uuid, is_flow, priveiw: title, contentShare: content, cover, promote, shareId } = request
  return { label, uuid, kind: shareId?.news_type, is_flow, title, content, cover, promote }
}

export interface ShareOptions {
  /** What the share button does: `home` opens the home page's share sheet, and `own` calls `open`. Without this option
   *  the button does nothing. */
  share?:
    | { via: 'home'; pageType: 'recommendPop' | 'hotPop' | 'localhousePop' | 'im' }
    | { via: 'own'; open(request: ShareRequest): void }
  /** A guest may share, too; that is not counted. */
  guestsShare?: boolean
  /** The words after the author's name in the shared text. */
  shareText?: string
  /** Counts a share as soon as the share sheet opens. Otherwise it counts when `clickShare` is called. */
  countsAtOnce?: boolean
}

export function useShareItem(list: Ref<FeedItem[]>, options: ShareOptions, counted: (item: FeedItem) => void) {
  const { share, guestsShare, shareText, countsAtOnce } = options
  let shared: FeedItem | undefined

  async function clickShare() {
    const sharing = shared
    if (!sharing?.uuid || !isLoggedIn()) return
    try {
      await homeShare({ new: sharing.uuid, type: 'share' })
    } catch {
      return
    }
    const item = list.value.find(({ uuid }) => uuid === sharing.uuid)
    if (item) changeFields(item, { share_number: toNum(item.share_number) + 1, is_share: true })
    counted(sharing)
  }

  function forward(item: FeedItem) {
    if (!item.uuid || !share || !(guestsShare || Viflogin())) return
    shared = item
    const { text, cover } = publicPart(item)
    const kind = item.news_type === newsType.video ? '视频' : '微文'
    const request: ShareRequest = {
      shareLabel: shareLayout.targets,
      uuid: item.uuid,
      is_flow: item.is_follow,
      priveiw: cut(text, 100),
      contentShare: (item.user?.nickname ?? '') + (shareText ?? `发布了一条${kind}，邀请你查看`),
      cover,
      shareId: item,
      shareIndex: list.value.indexOf(item),
      promote: item.promote,
    }
    if (share.via === 'own') share.open(request)
    else bus.emit('homePageShare', { ...request, pageType: share.pageType })
    if (countsAtOnce) void clickShare()
  }

  return { forward, clickShare }
}
