import { ref, watch, type Ref } from 'vue'
import { QUIET } from '@/api/client'
import { homeRecommend, userAppreciate, userPayment } from '@/api/news'
import { useLoad } from '@/composables/load'
import type { NewsItem } from '@/model/news'

/** Loads what stands below an article: its rewarders and buyers, and recommended items. Loading starts once the
 *  article is on the screen. At the same time `whole` becomes true, and the page adds the comments. */
export function useArticleExtras(uuid: string, item: Ref<NewsItem | undefined>) {
  const whole = ref(false)
  const recommend = useLoad(() => homeRecommend({ news: uuid, take: 3 }, QUIET), { lazy: true })
  const rewarders = useLoad(async () => (await userAppreciate({ uuid, limit: 8 }, QUIET)).data, { lazy: true })
  const buyers = useLoad(async () => (await userPayment({ uuid, limit: 8 }, QUIET)).data, { lazy: true })

  function load() {
    whole.value = true
    for (const extra of [recommend, rewarders, buyers]) void extra.reload()
  }
  watch(item, (shown) => shown && requestAnimationFrame(() => setTimeout(load)))

  return { whole, recommend: recommend.data, rewarders: rewarders.data, buyers: buyers.data }
}
