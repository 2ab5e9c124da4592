/** The videos of one page: the opened one, then those that `next` returns. */
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { acceptedChanges } from '@/composables/action'
import { onDropped } from '@/composables/feed/blockAuthor'
import { useLoad } from '@/composables/load'
import { number, text, useQuery } from '@/composables/query'
import type { Video } from '@/model/video'
import { useStore } from '@/store'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'
import { readVideo, type NextVideos } from './sources'

/** More videos are fetched when only this many follow the current one. */
const RESERVE = 2

/** `endless`: for a source that repeats its videos, such as `repeatedVideos`. */
export function useVideoList(next: NextVideos, { endless = false } = {}) {
  const { id, newsId } = useQuery({ id: text, newsId: number })
  const store = useStore()

  /** Each video has one record, also when the source repeats it. */
  const records = new Map<string, Video>()
  function keep(video: Video): Video {
    if (!records.has(video.uuid)) records.set(video.uuid, shallowReactive(video))
    return records.get(video.uuid)!
  }

  /** Why the opened video can't be shown. */
  const reason = ref('')
  const opened = useLoad(async () => {
    const video = await readVideo(id, newsId).catch((failure) => {
      reason.value = failureText(failure)
      throw failure
    })
    return video?.file ? keep(video) : undefined
  })

  const following = shallowRef<Video[]>([])
  const videos = computed(() => {
    const first = opened.data.value
    return first ? [first, ...following.value.filter((video) => endless || video !== first)] : []
  })
  const index = ref(0)
  const current = computed(() => videos.value[index.value])

  // Only videos after the current one are removed. Removing earlier videos would make `index` wrong.
  onDropped((isDropped) => {
    const isNext = (video: Video) => videos.value.indexOf(video) > index.value
    following.value = following.value.filter((video) => !isNext(video) || !isDropped({ user: video.writer }))
  })

  const ended = ref(false)
  let asking = false
  async function fill() {
    if (asking || ended.value || videos.value.length - 1 - index.value > RESERVE) return
    asking = true
    // After a failure the next swipe retries.
    const came = await next().catch(() => undefined)
    asking = false
    if (came?.length) following.value = [...following.value, ...came.map(keep)]
    else if (came) ended.value = true
  }
  watch([index, () => videos.value.length], fill, { immediate: true })

  const stopWaiting = watch(
    () => ended.value && !endless && index.value === videos.value.length - 1,
    () => (ShowToast('没有更多了'), stopWaiting()),
  )

  const outdated = new Set<Video>()
  async function catchUp(video?: Video) {
    if (!video || !outdated.has(video)) return
    const { count } = acceptedChanges
    const fresh = await readVideo(video.uuid, newsId && video.id).catch(() => undefined)
    if (!fresh) return
    if (count !== acceptedChanges.count) return catchUp(video)
    outdated.delete(video)
    Object.assign(video, fresh)
  }
  watch(current, catchUp)
  /** Loads every video again: the current one now, the others when the viewer reaches them. */
  function renew() {
    for (const video of records.values()) outdated.add(video)
    return catchUp(current.value)
  }
  // Videos hold the user's own likes, follows and purchases, so they load again when the user changes.
  watch(() => store.user.userinfo?.id, renew)

  return {
    opened,
    reason,
    videos,
    index,
    current,
    fill,
    catchUp,
    renew,
    /** The next `catchUp` loads the video again. */
    distrust: (video: Video) => void outdated.add(video),
    records: () => [...records.values()],
    refresh: (video: Video) => (outdated.add(video), catchUp(video)),
  }
}

export type VideoList = ReturnType<typeof useVideoList>
