import { watch } from 'vue'
import { circleArticleInfo } from '@/api/circle'
import { useLoad } from '@/composables/load'
import type { Id } from '@/model/answer'
import { readCircle, readConfig, unlessEmpty } from './circle'

/** One post, and once it is known its circle and the circle's settings. */
export function usePostDetails(id: Id) {
  const load = useLoad(() => id && circleArticleInfo({ circles_article_id: id }).then(unlessEmpty), {
    everyShow: true,
  })
  const post = load.data
  const circle = useLoad(() => post.value && readCircle(post.value.circle_id), { lazy: true })
  const config = useLoad(() => post.value && readConfig(post.value.circle_id), { lazy: true })
  watch(post, () => [circle, config].forEach((one) => void one.reload()))
  return { load, post, circle: circle.data, config: config.data }
}
