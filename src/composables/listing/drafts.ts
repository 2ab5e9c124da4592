/** The drafts of the entry form, which the server keeps. */
import type { Ref } from 'vue'
import { commonEditHouse, commonGetHouse, commonGetHouseList, commonSaveHouse } from '@/api/room'
import { lastVisitSent, useAct } from '@/composables/action'
import type { ListingForm } from '@/model/listingEntry'
import { modal } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { randomId } from '@/platform/system'

/** In the order of saving: the latest draft is the last. The server's list may have empty entries. */
export const readDrafts = async () => (await commonGetHouseList()).data.flatMap((draft) => (draft?.key ? [draft] : []))

export function useDrafts(values: Ref<ListingForm | undefined>) {
  const act = useAct()
  const page = usePage()
  const { back, inUse } = page

  function store() {
    const data = values.value!
    data.writing ??= randomId()
    return data.key ? commonEditHouse({ data, key: data.key }) : commonSaveHouse({ data })
  }

  /** With `keeps`, what the form holds is saved as a draft first. */
  const open = (key: string, keeps = false) =>
    act(
      async () => {
        if (keeps) await store()
        const { data } = await commonGetHouse({ key })
        values.value = { LRLX: '住宅', JYLX: '出售', ...data }
      },
      { busy: '导入中', done: keeps ? '之前填写的内容已存入草稿箱' : undefined },
    )

  async function offerLatest(isBegun: () => boolean) {
    // An earlier visit may still be saving the draft.
    await lastVisitSent(page)
    const latest = (await readDrafts().catch(() => [])).at(-1)
    if (!latest || !inUse() || isBegun()) return
    if ((await modal({ title: '草稿', content: '是否确认导入最新保存的房源数据？' })).confirm) await open(latest.key)
  }

  async function save() {
    if (await act(store, { busy: '保存中', done: '保存成功' })) await back(1, { success: ({ ops }) => ops.reload?.() })
  }

  return { open, offerLatest, save }
}
