import { computed, ref, watch, type Ref } from 'vue'
import type { PagedList } from '@/composables/pagedList'
import type { Id } from '@/model/answer'
import { usePage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import type { Trace, TraceTab } from './traces'

/** The edit mode of "浏览收藏": choosing rows and removing them. */
export function useTraceEditing(list: PagedList<Trace>, tab: Readonly<Ref<TraceTab>>) {
  const { say } = usePage()
  const editing = ref(false)
  const all = ref(false)
  const removing = ref(false)
  const ticked = ref(new Set<Id>())
  const keys = computed(() => list.rows.value.map(({ key }) => key))
  const selection = computed(() => keys.value.filter((key) => ticked.value.has(key)))
  // A row that leaves the list also leaves the selection, and isn't selected if it comes back later.
  watch(keys, () => (ticked.value = new Set(selection.value)))

  function setEditing(on: boolean) {
    editing.value = on
    all.value = false
    ticked.value.clear()
  }
  watch(tab, () => setEditing(false))

  async function remove() {
    if (removing.value) return
    const from = tab.value
    removing.value = true
    const asked = selection.value
    const left = await from.removal!.send(asked)
    if (left.length < asked.length && from === tab.value) await list.reloadAll()
    removing.value = false
    if (left.length) return
    say('移除成功')
    if (from === tab.value) setEditing(false)
  }

  return {
    editing,
    all,
    removing,
    ticked,
    selection,
    remove,
    switchEditing: () => (tab.value.locked ? ShowToast(tab.value.locked) : setEditing(!editing.value)),
    tick: (key: Id) => void (ticked.value.delete(key) || ticked.value.add(key)),
    tickAll() {
      all.value = !all.value
      ticked.value = new Set(all.value ? keys.value : [])
    },
  }
}
