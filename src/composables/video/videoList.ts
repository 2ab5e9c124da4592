/** The videos of one page: the opened one, then those of its source, fetched as the viewer nears the end. */
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import { changes } from '@/composables/action'
import { onBlocked } from '@/composables/feed/blockAuthor'
import { useLoad } from '@/composables/load'
import { number, text, useQuery } from '@/composables/query'
import type { Video } from '@/model/video'
import { useStore } from '@/store'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'
import { readVideo, type NextVideos } from './sources'

/** More are fetched when no more than these follow the current one. */
const RESERVE = 2

/** With `endless` the source repeats itself, the opened video too, and no end is announced. */
export function useVideoList(next: NextVideos, { endless = false } = {}) {
  const { id, newsId } = useQuery({ id: text, newsId: number })
  const store = useStore()

  /** A video that comes again is the same record. */
  const known = new Map<string, Video>()
  function keep(video: Video): Video {
    if (!known.has(video.uuid)) known.set(video.uuid, shallowReactive(video))
    return known.get(video.uuid)!
  }

  /** Why the opened video is not to be had. */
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

  // What the viewer has before him stays.
  onBlocked((isTheirs) => {
    const isNext = (video: Video) => videos.value.indexOf(video) > index.value
    following.value = following.value.filter((video) => !isNext(video) || !isTheirs({ user: video.writer }))
  })

  const ended = ref(false)
  let asking = false
  async function fill() {
    if (asking || ended.value || videos.value.length - 1 - index.value > RESERVE) return
    asking = true
    // The client has said what went wrong; the next swipe asks again.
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

  /** Those that the server may answer differently by now. */
  const outdated = new Set<Video>()
  async function catchUp(video?: Video) {
    if (!video || !outdated.has(video)) return
    const { shown } = changes
    const fresh = await readVideo(video.uuid, newsId && video.id).catch(() => undefined)
    if (!fresh) return
    if (shown !== changes.shown) return catchUp(video)
    outdated.delete(video)
    Object.assign(video, fresh)
  }
  watch(current, catchUp)
  /** Has every video read again: the current one now, the others when they are reached. */
  function renew() {
    for (const video of known.values()) outdated.add(video)
    void catchUp(current.value)
  }
  // A guest who logs in comes back to likes, follows and purchases of his own.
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
    records: () => [...known.values()],
    /** Reads a video again. Never rejects: after a failure it is read when it is needed next. */
    refresh: (video: Video) => (outdated.add(video), catchUp(video)),
  }
}

export type VideoList = ReturnType<typeof useVideoList>
