/** The actions of the controls over a video. */
import { ref, shallowRef } from 'vue'
import { userAppreciate, userPayment } from '@/api/news'
import { useItemActions } from '@/composables/feed/itemActions'
import { openPerson, openSupporters } from '@/composables/feed/itemPages'
import { useAct } from '@/composables/action'
import type { VideoList } from '@/composables/video/videoList'
import { promotionType } from '@/model/promotion'
import type { Video } from '@/model/video'
import { ShowToast, toast } from '@/platform/dialogs'
import { push, stayChecker } from '@/platform/pages'
import { useStore } from '@/store'
import { Viflogin } from '@/store/login'

export type SheetKind = 'comments' | 'share' | 'more' | 'payers'

interface Options {
  /** The page was opened by a shared link. */
  linked?: boolean
  brief?: boolean
}

export function useVideoActions(list: VideoList, { linked, brief }: Options) {
  const act = useAct()
  const store = useStore()
  const item = useItemActions({
    items: list.records,
    counting: true,
    uncollected: '取消收藏成功',
    unlike: 'dislike',
    reload: list.renew,
  })

  /** `opening` gives each opening a fresh component. */
  const sheet = shallowRef<{ kind: SheetKind; video: Video; opening: number }>()
  const sheetShown = ref(false)
  function open(kind: SheetKind, video: Video) {
    sheet.value = { kind, video, opening: (sheet.value?.opening ?? 0) + 1 }
    sheetShown.value = true
  }

  /** Asks the server whether anybody has rewarded or bought the video, and passes the answer to `then`, unless the
   *  viewer has left the video meanwhile. */
  const withPeople = (read: typeof userPayment, video: Video, then: (some: boolean) => unknown) =>
    act(
      async () => {
        const stays = stayChecker()
        const answer = await read({ uuid: video.uuid, limit: 'all' }).catch(() => undefined)
        if (stays() && list.current.value === video) await then(Boolean(answer?.data?.data?.length))
      },
      { of: video.uuid },
    )
  const offerReward = ({ uuid, writer }: Video) =>
    push({ path: '/pages/video/reward', query: { uuid, writerId: writer.id } })

  return {
    sheet,
    sheetShown,
    unfolded: ref(false),
    like: item.like,
    collect: item.collect,
    follow: item.subscribe,
    canFollow: (video: Video) => Boolean(brief || store.user.userinfo) && item.canFollow(video),
    countShare: ({ uuid }: Video) => Viflogin() && item.shared('share', uuid),
    author: ({ writer }: Video) => Viflogin() && openPerson(writer.id),
    // Guests may look at the prices, too.
    promote: ({ uuid }: Video) =>
      !store.inReview &&
      push({ path: '/pages/home/informationDetails/promotionPage', query: { id: uuid, type: promotionType.news } }),
    more: (video: Video) => open('more', video),
    share: (video: Video) => (linked ? ShowToast('请前往QuorviAPP进行操作') : open('share', video)),
    comment(video: Video) {
      if (!Viflogin()) return
      if (!brief) void toast({ title: '加载中...', icon: 'none', position: 'bottom', duration: 300 })
      open('comments', video)
    },
    reward: (video: Video) =>
      brief
        ? offerReward(video)
        : withPeople(userAppreciate, video, (some) =>
            some ? openSupporters('赞赏详情', video, video.writer.id) : offerReward(video),
          ),
    payers: (video: Video) =>
      linked
        ? open('payers', video)
        : withPeople(userPayment, video, (some) => some && openSupporters('付费详情', video)),
  }
}

export type VideoActions = ReturnType<typeof useVideoActions>
