import { computed, ref, shallowRef } from 'vue'
import { toastFor } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'

const STEP = 3

/** A list that shows up to three more rows at each step, however many rows the server's pages have. */
export function useReveal<T>(
  load: (page: number) => Promise<{ data?: T[] }>,
  keep: (row: T) => boolean = () => true,
  failureText = '获取失败',
) {
  const rows = shallowRef<T[]>([])
  const count = ref(0)
  const status = ref<'loadmore' | 'loading' | 'nomore'>('loadmore')
  const failed = ref(false)
  let page = 1

  async function more() {
    if (status.value !== 'loadmore') return
    status.value = 'loading'
    failed.value = false
    let ended = false
    try {
      while (!ended && rows.value.length < count.value + STEP) {
        const { data = [] } = await load(page)
        page++
        ended = !data.length
        rows.value = [...rows.value, ...data.filter(keep)]
      }
    } catch (reason) {
      failed.value = true
      ShowToast(toastFor(failureText, reason))
    }
    count.value = Math.min(count.value + STEP, rows.value.length)
    status.value = ended ? 'nomore' : 'loadmore'
  }

  return { shown: computed(() => rows.value.slice(0, count.value)), status, failed, more }
}
