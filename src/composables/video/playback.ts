/** Plays and pauses the current video of a page. */
import { computed, ref, watch } from 'vue'
import { FREE_OPENING, isUnpaid, type Video } from '@/model/video'
import { useBus } from '@/platform/bus'
import { modal } from '@/platform/dialogs'
import { onHide, onShow, usePage } from '@/platform/pages'
import { Viflogin } from '@/store/login'
import type { VideoList } from './videoList'

export function usePlayback({ index, current, renew, catchUp, distrust }: VideoList, { resumes = false } = {}) {
  const { push } = usePage()
  const paused = ref(false)
  const shown = ref(true)
  let position = 0
  let asking = false

  const atWall = () => !!current.value && isUnpaid(current.value) && position >= FREE_OPENING

  async function offer(video: Video) {
    await catchUp(video)
    if (video !== current.value || !shown.value) return
    if (!isUnpaid(video)) return void (paused.value = false)
    if (!Viflogin()) return
    const { confirm } = await modal({ title: `${Number(video.charge_price)}Quorvi币观看完整视频` })
    if (!confirm) return
    await push({ path: '/pages/video/videoPay', query: { uuid: video.id, writerId: video.writer.id, uid: video.uuid } })
  }

  /** Plays the current video. After the free preview of an unpaid video, it offers the purchase instead. */
  function play() {
    paused.value = atWall()
    if (!paused.value || asking) return
    asking = true
    void offer(current.value!).finally(() => (asking = false))
  }

  watch(index, () => {
    position = 0
    paused.value = !shown.value
  })
  onHide(() => {
    shown.value = false
    paused.value = true
  })
  onShow(() => {
    shown.value = true
    if (resumes && !atWall()) paused.value = false
  })

  // A payment may succeed although its answer is lost. So after each attempt the next tap loads the video again before
  // it asks for money.
  useBus('data-pay', () => current.value && distrust(current.value))
  useBus('paySuccessCallback', async () => {
    const video = current.value
    const wasUnpaid = video && isUnpaid(video)
    await renew()
    if (wasUnpaid && video === current.value && !isUnpaid(video)) paused.value = false
  })

  return {
    playing: computed(() => shown.value && !paused.value),
    play,
    pause: () => void (paused.value = true),
    toggle: () => (paused.value ? play() : void (paused.value = true)),
    reached(seconds: number) {
      position = seconds
      if (!paused.value && atWall()) play()
    },
    /** To be called when the viewer jumps to a position. */
    sought(seconds: number) {
      position = seconds
      play()
    },
  }
}
