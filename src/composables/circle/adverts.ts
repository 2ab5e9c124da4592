import { ref } from 'vue'
import { advertAction, getAdvertList } from '@/api/advert'
import { QUIET } from '@/api/client'
import type { Advert } from '@/model/advert'
import { push } from '@/platform/pages'

const fitsFeed = ({ GGLX, GGSC_CGDT_DAN }: Advert) => GGLX === '信息流广告' && GGSC_CGDT_DAN

export function useCircleAdverts() {
  const adverts = ref<Advert[]>([])
  let page = 1

  /** Loads the next adverts that fit the feed. */
  async function getAdvert(): Promise<void> {
    const { data = [] } = (await getAdvertList({ params: { page } }, QUIET).catch(() => undefined)) ?? {}
    if (!data.length) return
    page++
    const fitting = data.filter(fitsFeed)
    adverts.value.push(...fitting.map((advert) => ({ ...advert, is_delete: false })))
    if (!fitting.length) await getAdvert()
  }

  function advertDetails({ id, LDYLJ: url }: Advert) {
    void advertAction({ id, action: 'click' }, QUIET).catch(() => {})
    if (url) void push({ path: '/pages/webview/webview', query: { url } })
  }

  return { adverts, getAdvert, advertDetails, deleteAdvert: (advert: Advert) => void (advert.is_delete = true) }
}
