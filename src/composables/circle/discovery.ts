/** The lists of the tab 圈子. */
import { computed, reactive, shallowRef } from 'vue'
import { circleFollowList, circleFoundThemeList, circleList } from '@/api/circle'
import { usePagedList, type PagedList } from '@/composables/pagedList'
import type { Circle, CircleArticle } from '@/model/circle'
import { useStore } from '@/store'
import { ShowToast } from '@/platform/dialogs'

export const readThemes = async () => (await circleFollowList()).data.toSorted((a, b) => (a.sort ?? 0) - (b.sort ?? 0))

/** The server picks each batch and may repeat posts: a batch without new ones ends the list. */
export function useFeatured(): PagedList<CircleArticle> {
  const list: PagedList<CircleArticle> = usePagedList(
    async ({ page }) => {
      const batch = (await circleFoundThemeList()).data.list
      const shown = new Set(page > 1 ? list.rows.value.map(({ id }) => id) : [])
      return batch.filter(({ id }) => !shown.has(id))
    },
    { key: ({ id }) => id, light: true },
  )
  return list
}

const WEALTH = '圈子财富榜'
export const RANKING_FAILED = '加载错误，请稍后再试！'

export const readRanking = async (title: string, page?: number) =>
  (await circleList({ ...(title === WEALTH ? { accumulated_income: 1 } : { number_articles: 1 }), page })).data

export function useBoards() {
  const store = useStore()
  const all = reactive([WEALTH, '圈子活跃榜'].map((title) => ({ title, conList: [] as Circle[] })))
  const boards = computed(() => (store.inReview ? all.slice(0, 1) : all))
  const failure = shallowRef<unknown>()
  async function reload() {
    failure.value = undefined
    try {
      await Promise.all(boards.value.map(async (board) => (board.conList = (await readRanking(board.title)).list)))
    } catch (reason) {
      failure.value = reason
      ShowToast(RANKING_FAILED)
    }
  }
  void reload()
  return { boards, failure, reload }
}
