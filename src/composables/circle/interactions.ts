/** What the reader has opened, collected, commented on, liked and reported in circles. Each list has a tab. */
import { computed, reactive, ref, watch } from 'vue'
import * as api from '@/api/circle'
import { useAct } from '@/composables/action'
import { usePagedList } from '@/composables/pagedList'
import type { CirclePage, Id, Paged } from '@/model/answer'
import type { CircleArticleEntry, CircleReportEntry } from '@/model/circle'
import { ShowToast } from '@/platform/dialogs'
import { onReturn } from '@/platform/pages'

type Interaction = CircleArticleEntry | CircleReportEntry

interface Kind {
  title: string
  read(page: Paged): Promise<CirclePage<Interaction>>
  /** The operation that removes records, the text of its button, and the field whose ids the operation takes. */
  removal?: [send: typeof api.circleBrowseDelete, button: string, id: 'id' | 'article_id']
}

const kinds = {
  history: { title: '历史', read: api.circleBrowseList, removal: [api.circleBrowseDelete, '删除', 'article_id'] },
  collect: { title: '收藏', read: api.circleCollectList, removal: [api.circleCollectDelete, '取消收藏', 'id'] },
  comment: { title: '评论', read: api.circleCommentList, removal: [api.circleCommentDelete, '删除', 'id'] },
  like: { title: '点赞', read: api.circleLikeList, removal: [api.circleLikeDelete, '取消点赞', 'id'] },
  report: { title: '举报', read: api.circleReportList },
} satisfies Record<string, Kind>
type Tab = keyof typeof kinds

export const interactionTabs = Object.entries(kinds).map(([tab, { title }]) => [tab as Tab, title] as const)

export function useInteractions() {
  const act = useAct()
  const tab = ref<Tab>('history')
  const kind = computed((): Kind => kinds[tab.value])
  const list = usePagedList(({ page }) => kind.value.read({ page }), { key: ({ id }) => id })

  const managing = ref(false)
  const checked = reactive(new Set<Id>())
  watch(managing, () => checked.clear())
  const allChecked = computed(() => checked.size > 0 && list.rows.value.every(({ id }) => checked.has(id)))

  function restart() {
    managing.value = false
    void list.reload({ clear: true })
  }
  watch(tab, restart, { immediate: true })
  // On a post's own page the reader may have taken back a like or a collect.
  onReturn(list.reloadAll)

  return {
    tab,
    list,
    managing,
    checked,
    allChecked,
    button: computed(() => `${kind.value.removal?.[1]}${checked.size ? `(${checked.size})` : ''}`),
    manage: () =>
      kind.value.removal ? (managing.value = !managing.value) : ShowToast('举报内容不可编辑，请耐心等待人员处理'),
    checkAll: () => (allChecked.value ? checked.clear() : list.rows.value.forEach(({ id }) => checked.add(id))),
    async remove() {
      const [send, , name] = kind.value.removal!
      const ids = list.rows.value.filter(({ id }) => checked.has(id)).map((entry) => entry[name])
      if (await act(() => send({ ids }), { busy: '加载中', done: '移除成功' })) restart()
    },
  }
}
